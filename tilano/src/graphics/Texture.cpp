/*
 * Holds a picture's pixels with its size, format and mip levels, and answers questions about them.
 * Pixels given in memory go through Initialize, which copies them into rows padded to 4 bytes, and
 * SetPixels, which resets the properties and scans for transparency. Reading back, as in
 * CopyOutBuffer and IsTransparent, relies on that same padded stride. Textures are created through
 * the class factory, and a texture can also be filled by loading its property list.
 */
#include "graphics/Texture.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"
#include "scene/Dirty.h"

#include "core/diagnostics/Trace.h"
#include "core/math/RoundUp.h"
#include "core/registry/ClassFactory.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace morvik::tilano {
namespace {

constexpr uint32_t kClassHash = NameHash("Texture");

// 0 when the format has no rows, or the width cannot be one.
int StrideOf(int width, TextureFormat format) {
    const int bytesPerPixel = Texture::GetBytesPerPixel(format);
    if (width <= 0 || bytesPerPixel <= 0) {
        return 0;
    }
    // RGB565 at width 5 needs 10 bytes, padded to 12. The sum is done in 64 bits so that a huge
    // width ends as 0 instead of overflowing.
    const int64_t stride = RoundUp(int64_t{width} * bytesPerPixel, 4);
    return stride <= std::numeric_limits<int>::max() ? static_cast<int>(stride) : 0;
}

}

Texture::Texture() : Asset(kClassHash) {
    m_properties.Register("Name", &Name);
    m_properties.Register("Width", &Width);
    m_properties.Register("Height", &Height);
    m_properties.Register("SourceWidth", &SourceWidth);
    m_properties.Register("SourceHeight", &SourceHeight);
    m_properties.Register("Format", &Format);
    m_properties.Register("Pixels", &Pixels);
    m_properties.Register("Levels", &Levels);
    m_properties.Register("DisableCompression", &DisableCompression);
    m_properties.Register("AssetName", &AssetName);
    m_properties.Register("Premultiply", &Premultiply);
    m_properties.Register("FullyOpaque", &FullyOpaque);
}

Ref<Texture> Texture::Create() {
    return ClassFactory::Instance().Create<Texture>(kClassHash);
}

// A texture comes back even if its pixels were refused: it then has the size and format but no
// pixels and no levels.
Ref<Texture> Texture::CreateTexture(int width, int height, TextureFormat format, const void* pixels, int stride) {
    Ref<Texture> texture = Create();
    if (texture) {
        texture->Initialize(width, height, format, pixels, stride);
    }
    return texture;
}

Texture::FutureTexture Texture::CreateTexture(const Ref<const IImage>& image) {
    const Ref<Texture> texture = Create();
    return texture ? texture->Initialize(image) : Future<Ref<Texture>>::Resolved(nullptr);
}

Ref<Texture> Texture::Clone() const {
    // Passing no pixels sets the size and format but empties Pixels and Levels, so both have to be
    // assigned after this call.
    Ref<Texture> clone = CreateTexture(Width.Value(), Height.Value(), Format.Value(), nullptr, 0);
    if (clone) {
        clone->m_flipped = m_flipped;
        clone->Pixels = Pixels.Value();
        clone->Levels = Levels.Value();
        clone->Premultiply = Premultiply.Value();
    }
    return clone;
}

// ---- Taking pixels in

bool Texture::Initialize(int width, int height, TextureFormat format, const void* pixels, int stride) {
    const Binary rows = CopyRows(width, height, format, pixels, stride);
    SetPixels(width, height, format, rows);
    // SetPixels has just entered one level; without pixels it must go, as other methods take an
    // empty list to mean that nothing is stored.
    if (rows.IsEmpty()) {
        Levels.Reference().clear();
    }
    // Null pixels are a valid request for an empty texture; it fails only when pixels were given
    // and could not be copied.
    return !pixels || !rows.IsEmpty();
}

Texture::FutureTexture Texture::Initialize(const Ref<const IImage>&) {
    return Future<Ref<Texture>>::Resolved(nullptr);
}

void Texture::Replace(int width, int height, TextureFormat format, const void* pixels, int stride) {
    Initialize(width, height, format, pixels, stride);
    // Comes after Initialize, so the new pixels are in place by the time the change is announced.
    Dirty::SetDirty();
}

Binary Texture::CopyRows(int width, int height, TextureFormat format, const void* pixels, int stride) {
    // 0 for a format without rows or an unusable width, which the next check turns into an empty
    // result.
    const size_t rowSize = StrideOf(width, format);
    Binary rows;
    if (!pixels || rowSize == 0 || height <= 0 || !rows.Allocate(rowSize * height)) {
        return {};
    }
    const size_t used = static_cast<size_t>(width) * GetBytesPerPixel(format);  // the source may have no padding
    uint8_t* to = rows.WritablePointer();
    for (ptrdiff_t row = 0; row < height; ++row, to += rowSize) {
        // The signed row index keeps the product signed, so a negative stride walks upwards in
        // memory from pixels.
        std::memcpy(to, static_cast<const uint8_t*>(pixels) + row * stride, used);
        // At width 5 in RGB565, 10 bytes are copied and 2 cleared, so the padding never holds
        // leftover memory.
        std::memset(to + used, 0, rowSize - used);
    }
    return rows;
}

void Texture::SetPixels(int width, int height, TextureFormat format, const Binary& rows) {
    SetSize(width, height);
    Format = format;
    Pixels = rows;
    Levels = List<MipLevel>{{.width = static_cast<uint32_t>(width),
                             .height = static_cast<uint32_t>(height),
                             .size = static_cast<uint32_t>(rows.Length())}};
    FullyOpaque = false;  // that was said of the old pixels
    // FullyOpaque had to be cleared before this scan: IsTransparent answers false at once while it
    // is true, so an old true would survive. The scan also reads the size, format, pixels and
    // level set above.
    if (!rows.IsEmpty()) {
        CalculateTransparency();
    }
}

void Texture::SetSize(int width, int height) {
    Width = width;
    Height = height;
    SourceWidth = width;
    // The picture is taken to fill the whole texture, so the source size equals the stored one.
    SourceHeight = height;
}

// ---- Texture coordinates

Vector2 Texture::GetUVExtents() const {
    if (Levels.Value().empty()) {
        return {1, 1};
    }
    const auto share = [](int picture, uint32_t stored) {
        // A picture 100 wide in a level 128 wide covers 0.78125 of it. A stored side of 0 counts
        // as fully covered, which avoids dividing by it.
        return stored == 0 ? 1 : static_cast<RealFloat>(picture) / static_cast<RealFloat>(stored);
    };
    const MipLevel& top = Levels.Value().front();
    return {share(SourceWidth.Value(), top.width), share(SourceHeight.Value(), top.height)};
}

RectangleF Texture::GetUVCoordinates() const {
    if (Width.Value() <= 0 || Height.Value() <= 0) {
        return {0, 0, 1, 1};
    }
    const auto [u, v] = GetUVExtents();
    // For a flipped texture the top and bottom coordinates change places.
    return m_flipped ? RectangleF{0, v, u, 0} : RectangleF{0, 0, u, v};
}

// ---- Looking at the pixels

int Texture::GetStride() const {
    return StrideOf(Width.Value(), GetTextureFormat());
}

// The destination must have room for Height rows of destinationStride bytes. With flip, the first
// stored row lands last: of 3 rows, 0 goes to 2 and 2 to 0.
bool Texture::CopyOutBuffer(void* destination, int destinationStride, bool flip) const {
    if (!destination || destinationStride <= 0) {
        return false;
    }
    const Binary& pixels = Pixels.Value();
    if (pixels.IsEmpty()) {
        Debug::Trace(TraceLevel::Error, "CopyOutBuffer source or target is NULL.\n");
        return false;
    }
    const int64_t height = Height.Value();
    const int stride = GetStride();
    // The length must match exactly, so pixels with further mip levels behind the first are
    // refused. So is a format without rows: its stride is 0, which never matches a filled buffer.
    if (height * stride != static_cast<int64_t>(pixels.Length())) {
        Debug::Trace(TraceLevel::Error, "CopyOutBuffer source and target buffer do not match.\n");
        return false;
    }
    for (int64_t row = 0; row < height; ++row) {
        const int64_t targetRow = flip ? height - 1 - row : row;
        // The shorter stride wins: a stored row of 12 bytes gives 10 to a target of 10, and a
        // wider target keeps its own padding bytes untouched.
        std::memcpy(static_cast<uint8_t*>(destination) + targetRow * destinationStride, pixels.Pointer() + row * stride,
                    std::min(stride, destinationStride));
    }
    return true;
}

bool Texture::IsTransparent() const {
    // Goes by the format alone unless the pixels were found or declared opaque.
    return !FullyOpaque.Value() && IsTransparent(Format.Value());
}

// Answers true whenever the pixels cannot be examined, since wrongly calling a picture opaque
// would lose its see-through parts, while the opposite mistake only costs blending.
bool Texture::IsTransparent(const RectangleI& area) const {
    if (!IsTransparent()) {
        return false;
    }
    const bool alphaIsFourthByte =
        Format.Value() == TextureFormat::RGBA8888 || Format.Value() == TextureFormat::BGRA8888;
    const int64_t stride = GetStride();
    if (!alphaIsFourthByte || stride == 0 || Levels.Value().empty()) {
        return true;
    }
    const Binary& pixels = Pixels.Value();
    const int64_t offset = Levels.Value().front().offset;
    // Keeps the scan below from reading past the end of the buffer.
    if (pixels.IsEmpty() || offset + Height.Value() * stride > static_cast<int64_t>(pixels.Length())) {
        return true;
    }

    // The area is clipped to the texture, with right and bottom exclusive; if nothing is left, the
    // answer is false.
    const int right = std::min(area.right, Width.Value());
    const int bottom = std::min(area.bottom, Height.Value());
    for (int y = std::max(area.top, 0); y < bottom; ++y) {
        // Starts at the alpha byte of the row's first pixel; steps of 4 reach the others, so x = 2
        // reads byte 11 of the row.
        const uint8_t* alpha = pixels.Pointer() + offset + y * stride + 3;
        for (int x = std::max(area.left, 0); x < right; ++x) {
            if (alpha[4 * x] != 255) {
                return true;
            }
        }
    }
    return false;
}

bool Texture::CalculateTransparency() {
    // Looks only at the source area, so stored pixels outside the picture do not make it
    // transparent.
    FullyOpaque = !IsTransparent(RectangleI{0, 0, SourceWidth.Value(), SourceHeight.Value()});
    return FullyOpaque.Value();
}

// ---- Files and reports

bool Texture::InternalSave(Serializer& out) {
    return out.Write("DataDecompressedSize", uint32_t{0});  // pixels are never packed
}

bool Texture::Load(Deserializer& in) {
    if (!Asset::Load(in)) {
        Debug::Trace(TraceLevel::Error, "Texture::Load(): Property list load failure.\n");
        return false;
    }
    // Makes Emit report the asset's ID and origin rather than a hash of its address.
    m_fileMapped = true;
    return true;
}

void Texture::OnReloaded() {
    ReleaseTexture();  // or the GPU would go on showing the old pixels
    Dirty::SetDirty();
}

uint32_t Texture::GetIdentityHash() const {
    // The bytes of the pointer itself are hashed, not the pixels: equal pictures differ, and a
    // later texture at the same address gets the same value.
    const Texture* const address = this;
    return NameHash(std::string_view(reinterpret_cast<const char*>(&address), sizeof address));
}

void Texture::Emit(MemoryTracer* tracer) {
    // The tags run from 9 to 15 in this order, so inserting or moving one renumbers those after
    // it.
    enum ReportTag { kId = 9, kWidth, kHeight, kGpuBytes, kFormat, kAssetName, kOrigin };
    const List<MipLevel>& levels = Levels.Value();

    tracer->EmitTag(u"Texture");
    tracer->EmitType(MemoryType::Texture);
    tracer->EmitTag(AssetName.Value(), kAssetName);
    tracer->EmitTag(static_cast<int>(m_allocatedSize), kGpuBytes);
    tracer->EmitTag(static_cast<int>(GetTextureFormat()), kFormat);
    // The stored top level is preferred, as its size may differ from Width and Height.
    tracer->EmitTag(levels.empty() ? Width.Value() : static_cast<int>(levels.front().width), kWidth);
    tracer->EmitTag(levels.empty() ? Height.Value() : static_cast<int>(levels.front().height), kHeight);
    tracer->EmitTag(static_cast<int>(m_fileMapped ? GetID() : GetIdentityHash()), kId);
    tracer->EmitTag(m_fileMapped ? String(u"Asset") : String(u"Dynamic Created"), kOrigin);

    // The allocated bytes are added to the object's own size, besides being reported under their
    // own tag.
    tracer->EmitAllocation(sizeof(Texture) + m_allocatedSize);
    tracer->EmitAllocation(Name.Value());
    tracer->EmitAllocation(AssetName.Value());
    tracer->EmitAllocation(levels.size() * sizeof(MipLevel), MemoryType::Node);
    tracer->EmitObject(&m_properties);
}

}
