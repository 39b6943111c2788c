// How each texture format reaches GL.

#include "gl2/graphics/textures/TextureGL2.h"

#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "graphics/PictureLimit.h"

#include "core/diagnostics/Trace.h"
#include "core/math/RoundUp.h"

#include <GLES2/gl2ext.h>

namespace morvik::tilano {
namespace {

// No GL pixel type is 0, so the type field can carry this mark.
constexpr GLenum kCompressed = 0;

// What an upload asks of the GL, and the words for the trace when that is missing.
struct Requirement {
    const char* what = nullptr;       // null: every GL has it
    const char* extension = nullptr;  // null: no extension gives it
};

struct Upload {
    TextureFormat format;
    GLenum glFormat;
    GLenum type;  // or kCompressed
    Requirement needs;
};

constexpr char kAtcExtension[] = "GL_AMD_compressed_ATC_texture";
constexpr Requirement kEtc1{"ETC1 compressed", "GL_OES_compressed_ETC1_RGB8_texture"};
// With the blank, so that the extension for its second version does not match.
constexpr Requirement kPvrtc{"PVRTC compressed", "GL_IMG_texture_compression_pvrtc "};

// A format without a row cannot be uploaded; ETC1WithAlpha has none, as UploadPixels splits it
// into two formats that do. A row that names a need but no extension is refused on every device,
// except Depth32.
constexpr Upload kUploads[] = {
    {TextureFormat::RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5},
    {TextureFormat::RGBA5551, GL_RGBA, GL_UNSIGNED_SHORT_5_5_5_1},
    {TextureFormat::RGBA4444, GL_RGBA, GL_UNSIGNED_SHORT_4_4_4_4},
    {TextureFormat::RGB888, GL_RGB, GL_UNSIGNED_BYTE},
    {TextureFormat::RGBX8888, GL_RGBA, GL_UNSIGNED_BYTE},
    {TextureFormat::RGBA8888, GL_RGBA, GL_UNSIGNED_BYTE},
    {TextureFormat::RGBA8888Alternate, GL_RGBA, GL_UNSIGNED_BYTE},
    {TextureFormat::BGR888, GL_RGB, GL_UNSIGNED_BYTE, {"24bpp BGR"}},
    {TextureFormat::BGRA8888, GL_BGRA_EXT, GL_UNSIGNED_BYTE, {"32bpp BGRA", "GL_EXT_texture_format_BGRA8888"}},
    {TextureFormat::Alpha8, GL_ALPHA, GL_UNSIGNED_BYTE},
    {TextureFormat::Luminance, GL_LUMINANCE, GL_UNSIGNED_BYTE},
    {TextureFormat::LuminanceFloat, GL_LUMINANCE, GL_FLOAT},

    {TextureFormat::Depth16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT},
    {TextureFormat::Depth16NonLinear,
     GL_DEPTH_COMPONENT,
     GL_UNSIGNED_SHORT,
     {"NV non-linear depth", "GL_NV_depth_nonlinear"}},
    {TextureFormat::Depth24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, {"24bpp depth"}},
    {TextureFormat::Depth32, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, {"32bpp depth"}},
    {TextureFormat::Depth24Stencil8,
     GL_DEPTH_STENCIL_OES,
     GL_UNSIGNED_INT_24_8_OES,
     {"packed depth/stencil", "GL_OES_packed_depth_stencil"}},

    {TextureFormat::ATC_RGB, GL_ATC_RGB_AMD, kCompressed, {"ATITC RGB compressed", kAtcExtension}},
    {TextureFormat::ATC_RGBA, GL_ATC_RGBA_EXPLICIT_ALPHA_AMD, kCompressed, {"ATITC RGBA compressed", kAtcExtension}},
    {TextureFormat::ETC1, GL_ETC1_RGB8_OES, kCompressed, kEtc1},
    {TextureFormat::ETC1AlphaHalf, GL_ETC1_RGB8_OES, kCompressed, kEtc1},
    {TextureFormat::PVRTC_RGB2, GL_COMPRESSED_RGB_PVRTC_2BPPV1_IMG, kCompressed, kPvrtc},
    {TextureFormat::PVRTC_RGB4, GL_COMPRESSED_RGB_PVRTC_4BPPV1_IMG, kCompressed, kPvrtc},
    {TextureFormat::PVRTC_RGBA2, GL_COMPRESSED_RGBA_PVRTC_2BPPV1_IMG, kCompressed, kPvrtc},
    {TextureFormat::PVRTC_RGBA4, GL_COMPRESSED_RGBA_PVRTC_4BPPV1_IMG, kCompressed, kPvrtc},
};

// Where one image lies in a texture's pixels.
struct ByteRange {
    uint64_t offset;
    uint64_t size;
};

const Upload* FindUpload(TextureFormat format) {
    const Upload* found = std::ranges::find(kUploads, format, &Upload::format);
    return found == std::end(kUploads) ? nullptr : found;
}

bool HasDepthTextures() {
    const GraphicsDeviceGL2* device = GraphicsDeviceGL2::GetGraphicsDevice();
    return device && device->SupportsDepthTexture();
}

// A named extension decides alone, and without a device it counts as missing. A need without an
// extension is met only for Depth32, by a device with depth textures. A row without needs always
// passes.
bool IsSupported(const Upload& upload) {
    if (upload.needs.extension) {
        const GraphicsDeviceGL2* device = GraphicsDeviceGL2::GetGraphicsDevice();
        return device && device->IsExtensionSupported(upload.needs.extension);
    }
    return !upload.needs.what || (upload.format == TextureFormat::Depth32 && HasDepthTextures());
}

// OpenGL ES 2 wants the internal format to equal the pixel format, so glFormat is the usual
// answer. The sized depth formats are the exceptions: one where depth textures are missing, the
// other for the NV extension.
GLenum InternalFormatOf(const Upload& upload) {
    if (upload.format == TextureFormat::Depth16 && !HasDepthTextures()) {
        return GL_DEPTH_COMPONENT16;
    }
    return upload.format == TextureFormat::Depth16NonLinear ? GL_DEPTH_COMPONENT16_NONLINEAR_NV : upload.glFormat;
}

// The bytes that GL will read for the level, whatever size the level claims.
ByteRange RangeOf(const Upload& upload, const MipLevel& level) {
    const uint64_t width = level.width;
    const uint64_t height = level.height;
    if (upload.glFormat == GL_ETC1_RGB8_OES) {
        // Sides round up to whole blocks: 10 x 6 pixels take 3 x 2 blocks, or 48 bytes. The alpha
        // half of such an image then starts 48 bytes after the level's offset.
        const uint64_t size = (width + 3) / 4 * ((height + 3) / 4) * 8;  // 8 bytes for each block of 4 x 4
        return {level.offset + (upload.format == TextureFormat::ETC1AlphaHalf ? size : 0), size};
    }
    // Here the level's own size is what GL is told, so that is what has to fit.
    if (upload.type == kCompressed) {
        return {level.offset, level.size};
    }
    // Whatever is set at the moment counts, as GL will use the same value; ImageTextureDelegate
    // changes it to suit its bitmap.
    const GLint alignment = gl::GetInteger(GL_UNPACK_ALIGNMENT);
    // GL reads one byte for a GL_LUMINANCE pixel of this type, whatever GetBytesPerPixel says.
    const uint64_t row =
        width * (upload.format == TextureFormat::Luminance ? 1 : Texture::GetBytesPerPixel(upload.format));
    const uint64_t stride = RoundUp(row, alignment);
    // The last row needs no padding. For RGB888, 5 x 3 pixels at alignment 4 have rows of 15 bytes
    // and a stride of 16, so 16 * 2 + 15 = 47 bytes. Height 0 is kept apart because height - 1
    // would wrap.
    return {level.offset, height == 0 ? 0 : stride * (height - 1) + row};
}

bool LiesWithin(const MipLevel& level, const ByteRange& range, std::span<const uint8_t> pixels) {
    constexpr uint32_t longestSide = 1 << 24;  // beyond every GL, and too short for the sums above to wrap
    return level.width <= longestSide && level.height <= longestSide &&
           (pixels.empty() || range.offset + range.size <= pixels.size());
}

bool UploadLevel(const Upload& upload, GLint index, const MipLevel& level, std::span<const uint8_t> pixels) {
    if (!IsSupported(upload)) {
        Debug::Trace(TraceLevel::Error, "[Texture] The device does not support %s texture.\n", upload.needs.what);
        return false;
    }
    const ByteRange range = RangeOf(upload, level);
    if (!LiesWithin(level, range, pixels)) {
        Debug::Trace(TraceLevel::Error, "[Texture] Level %d (%u x %u) does not lie within the pixel data.\n", index,
                     level.width, level.height);
        return false;
    }
    // With pixels, the check above ties the size to the data. Without them nothing else bounds
    // what GL is asked to reserve.
    if (pixels.empty() && IsAbsurdSize(level.width, level.height)) {
        Debug::Trace(TraceLevel::Error, "[Texture] Level %d (%u x %u) is too large for a texture without pixels.\n",
                     index, level.width, level.height);
        return false;
    }

    // Null makes GL reserve storage and read nothing.
    const uint8_t* image = pixels.empty() ? nullptr : pixels.data() + range.offset;
    const auto width = static_cast<GLsizei>(level.width);
    const auto height = static_cast<GLsizei>(level.height);
    // Clears an error left by earlier calls, so that the one read below belongs to this upload.
    glGetError();
    if (upload.type == kCompressed) {
        glCompressedTexImage2D(GL_TEXTURE_2D, index, upload.glFormat, width, height, 0,
                               static_cast<GLsizei>(range.size), image);
    } else {
        glTexImage2D(GL_TEXTURE_2D, index, static_cast<GLint>(InternalFormatOf(upload)), width, height, 0,
                     upload.glFormat, upload.type, image);
    }
    const GLenum error = glGetError();
    if (error != GL_NO_ERROR) {
        Debug::Trace(TraceLevel::Error, "CreateGLTexture failed. Error = 0x%4x.\n", error);
    }
    return error == GL_NO_ERROR;
}

void SetFilters(size_t levelCount, TextureWrapMode wrapMode) {
    const bool hasMips = levelCount > 1;
    const GLint filter = hasMips || wrapMode == TextureWrapMode::Clamp ? GL_LINEAR : GL_NEAREST;
    // A mipmap filter is chosen only when there are further levels, because GL treats a texture
    // that lacks the levels its filter needs as incomplete and samples it as black.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMips ? GL_LINEAR_MIPMAP_LINEAR : filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
}

}

GLName TextureGL2::CreateGLTexture(std::span<const uint8_t> pixels, std::span<const MipLevel> levels,
                                   TextureFormat format, TextureWrapMode wrapMode, uint32_t& allocated) {
    const Upload* upload = FindUpload(format);
    // With no levels an unknown format still gets an empty texture: the loop below does not run,
    // so the null upload is not used.
    if (!upload && !levels.empty()) {
        return {};
    }
    GLName texture = gl::GenTexture();
    glBindTexture(GL_TEXTURE_2D, texture.Get());
    SetFilters(levels.size(), wrapMode);
    for (GLint index = 0; const MipLevel& level : levels) {
        // The index also moves past a refused level, so the ones after it keep their own mip
        // number.
        if (UploadLevel(*upload, index++, level, pixels)) {
            // Multiplied in 64 bits and divided last, so that formats of less than a byte per
            // pixel do not round to nothing. Refused levels add nothing, by which
            // ImageTextureDelegate recognises a failed upload.
            allocated += static_cast<uint32_t>(uint64_t{level.width} * level.height * GetBitsPerPixel(format) / 8);
        }
    }
    glBindTexture(GL_TEXTURE_2D, 0);
    return texture;
}

}
