/*
 * Makes an image from a texture, an Android bitmap or a file, and keeps with it a hash, a copy of
 * its alpha and, for a bitmap, its nine-patch cuts. Hashes are built in steps: the pixels first,
 * then size and format, then orientation or cuts, and a missing hash stays missing through every
 * step. Anti-aliasing replaces the pixels of the texture in place and renews the alpha copy, while
 * the hash stays as it was.
 */
#include "image/FxImage.h"

#include "core/diagnostics/Trace.h"
#include "drawables/EdgeSoft.h"
#include "drawables/ninepatch/NinePatchInfoExtractor.h"
#include "graphics/AndroidBitmapAutoLock.h"
#include "graphics/Image.h"
#include "host/HostLock.h"
#include "jni/JObject.h"

namespace morvik::fx {

using namespace tilano;

namespace {

// No hash stays no hash.
uint64_t Combine(uint64_t hash, uint64_t other) {
    // Both values are hashed as one block, so their order matters. Only the first is checked for
    // being missing.
    const uint64_t both[] = {hash, other};
    return hash == FxImage::kNoHash ? hash : FxImage::EvaluateHashValue(both, sizeof both);
}

// Two fields of one colour have the same bytes when one is wide and the other tall.
uint64_t WithShape(uint64_t ofBytes, uint32_t width, uint32_t height, TextureFormat format) {
    const uint32_t shape[] = {width, height, static_cast<uint32_t>(format)};
    return Combine(ofBytes, FxImage::EvaluateHashValue(shape, sizeof shape));
}

// A photo is mostly turned by its tag alone.
uint64_t WithOrientation(uint64_t hash, const Matrix3& uvTransform) {
    return uvTransform.IsIdentity() ? hash
                                    : Combine(hash, FxImage::EvaluateHashValue(&uvTransform, sizeof uvTransform));
}

uint64_t HashPixelsOf(const JavaBitmap& bitmap) {
    const auto info = GetAndroidBitmapInfo(bitmap, "FxImage::EvaluateHashValue ");
    if (!info) {
        return FxImage::kNoHash;
    }
    // The pixels may be read only while this lock lives, so the hash is finished before it goes
    // out of scope.
    const AndroidBitmapAutoLock lock(bitmap);
    if (!lock.GetPixels()) {
        return FxImage::kNoHash;
    }
    // Widened before multiplying: 20,000 rows of 240,000 bytes are 4.8 billion, more than 32 bits
    // hold. The stride takes in any padding at the end of the rows.
    return WithShape(FxImage::EvaluateHashValue(lock.GetPixels(), size_t{info->height} * info->stride), info->width,
                     info->height, Image::AndroidBitmapConfigToTextureFormat(info->format));
}

}

// The texture must not be null, as its alpha is copied at once.
FxImage::FxImage(const Ref<Texture>& texture, uint64_t hash)
    : m_texture(texture), m_hash(hash), m_alphaMap(CopyAlpha(*texture)) {}

// The alpha is copied from m_texture, so that member has to be declared before m_alphaMap. If no
// texture can be made, there is no alpha map either.
FxImage::FxImage(const JavaBitmap& bitmap, uint64_t hash)
    : m_ninePatchInfo(NinePatchInfoExtractor::ExtractNinePatchInfo(bitmap)),
      m_texture(Texture::CreateTextureFromJavaBitmap(bitmap)),
      m_hash(hash),
      m_alphaMap(m_texture ? CopyAlpha(*m_texture) : nullptr) {}

FxImage::FxImage(const String& path) {
    const Ref<const IImage> image = IImage::Open(path)->Get();
    if (!image) {
        Debug::Trace(TraceLevel::Error, "[FxImage] Open image %s failed...\n", path);
        // Leaves the image without a texture, so a failed open shows only in the members and the
        // trace.
        return;
    }
    m_texture = image->GetTexture();
    m_alphaMap = m_texture ? CopyAlpha(*image) : nullptr;
    const auto [width, height] = image->GetPhysicalSize();
    const TextureFormat format = m_texture ? m_texture->GetTextureFormat() : TextureFormat::NotSet;
    m_hash = WithOrientation(WithShape(image->GetHash(), width, height, format), image->GetUVTransform());
}

uint64_t FxImage::EvaluateHashValue(const void* bytes, size_t length) {
    if (!bytes || length == 0) {
        Debug::Trace(TraceLevel::Error, "[FxImage] EvaluateHashValue source %p is illegal...\n", bytes);
        return kNoHash;
    }
    return IImage::HashPixels(bytes, length);
}

uint64_t FxImage::EvaluateHashValue(const Texture& texture) {
    const Binary& pixels = texture.Pixels.Value();
    return WithShape(EvaluateHashValue(pixels.Pointer(), pixels.Length()), texture.Width.Value(),
                     texture.Height.Value(), texture.GetTextureFormat());
}

uint64_t FxImage::EvaluateHashValue(const JavaBitmap& bitmap) {
    const uint64_t ofPixels = bitmap.IsSet() ? HashPixelsOf(bitmap) : kNoHash;
    // Cuts are looked for only once the pixels have a hash. Equal pixels with different cuts
    // stretch differently, so valid cuts go into the result.
    const Ref<NinePatchInfo> cuts =
        ofPixels == kNoHash ? nullptr : NinePatchInfoExtractor::ExtractNinePatchInfo(bitmap);
    if (!cuts || !cuts->IsValid() || cuts->GetHash() == kNoHash) {
        return ofPixels;
    }
    return Combine(ofPixels, cuts->GetHash());
}

bool FxImage::ApplyStaticAntiAlias(AntiAliasLevel::Enum level, uint32_t edges) {
    AutoHostLock lock;
    // The same setting again is a success without work. A second pass would soften edges that are
    // soft already.
    if (m_texture && level == m_antiAliasLevel && edges == m_antiAliasEdges) {
        return true;
    }
    if (!m_texture || m_texture->Pixels.Value().IsEmpty()) {
        Debug::Trace(TraceLevel::Error, "[FxImage] ApplyStaticAntiAlias failed. Source texture pixels can't access.\n");
        return false;
    }
    if (!ApplyAntiAlias(m_texture, level, edges)) {
        return false;
    }
    // The alpha was copied from the old pixels, so it is renewed. Level and edges are noted only
    // after success, which lets a failed call be tried again.
    m_alphaMap = CopyAlpha(*m_texture);
    m_antiAliasLevel = level;
    m_antiAliasEdges = edges;
    return true;
}

bool FxImage::ApplyAntiAlias(Texture* texture, AntiAliasLevel::Enum level, uint32_t edges) {
    if (!texture || !EdgeSoft::CheckFormat(texture->GetTextureFormat()) || level < AntiAliasLevel::None ||
        level > AntiAliasLevel::High) {
        return false;
    }
    const TextureFormat format = texture->GetTextureFormat();
    const int width = texture->Width.Value();
    const int height = texture->Height.Value();
    const int stride = texture->GetStride();
    const Binary& pixels = texture->Pixels.Value();
    // The softener works on the raw bytes, so the size must fit exactly: 10 rows with a stride of
    // 40 need 400 bytes, no more and no fewer.
    if (stride <= 0 || int64_t{stride} * height != std::ssize(pixels)) {
        return false;
    }
    EdgeSoft softener;
    if (!softener.Apply(level, edges, pixels.Pointer(), format, width, height, Texture::GetBytesPerPixel(format),
                        stride, texture->Premultiply.Value())) {
        return false;
    }
    // Read before the pixels are replaced and then written back as the source size, so the picture
    // keeps the size it had.
    const SizeI picture = texture->GetDimensions();
    // The reference pixels points at the texture's own bytes and must not be used after this call.
    texture->SetPixels(width, height, softener.GetFormat(), softener.GetSoftBuffer());
    texture->SourceWidth = picture.width;
    texture->SourceHeight = picture.height;
    return true;
}

}
