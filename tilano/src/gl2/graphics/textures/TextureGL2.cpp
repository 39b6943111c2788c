/*
 * Keeps a texture's GL objects in step with its source: a delegate, swapped surfaces or its own
 * pixels. The outermost PreRender applies a waiting Replace, then has the delegate prepare or
 * uploads if there is no GL texture yet; PostRender closes what that opened. Replace stores new
 * content under a mutex, which the render thread takes as well when it applies or uploads it.
 * Methods holding that mutex call others that lock it, so it has to be one that a thread may take
 * again.
 */
#include "gl2/graphics/textures/TextureGL2.h"

#include "content/IHostInterface.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/textures/ImageTextureDelegate.h"
#include "gl2/graphics/textures/SurfaceRing.h"
#include "gl2/graphics/textures/TextureLoader.h"
#include "jni/JObject.h"
#include "scene/Dirty.h"

#include <algorithm>

namespace morvik::tilano {

TextureGL2::TextureGL2() = default;

TextureGL2::~TextureGL2() {
    // The delegate may have other holders, and its event must not call a texture that is gone.
    ClearDelegate();
}

// ---- Drawing

int TextureGL2::PreRender() {
    if (m_preRenderDepth == 0) {
        FlushAsyncOperations();  // first, because it releases the GL texture
        if (m_delegate) {
            m_delegate->PreRender();
        } else if (!m_glTexture) {
            CreateGLTexture();
        }
        if (ShowsSurfaces()) {
            m_surfaces->BeginDraw();
        }
    }
    // The depth before this call, so the outermost one gets 0.
    return m_preRenderDepth++;
}

void TextureGL2::PostRender() {
    if (--m_preRenderDepth != 0) {
        return;
    }
    if (m_delegate) {
        m_delegate->PostRender();
    }
    if (m_surfaces) {
        m_surfaces->EndDraw();
    }
}

GLuint TextureGL2::GetGLTexture() const {
    return m_delegate ? m_delegate->GetGLTexture() : m_glTexture.Get();
}

GLenum TextureGL2::GetGLTextureType() const {
    return m_delegate ? m_delegate->GetGLTextureType() : GL_TEXTURE_2D;
}

GLuint TextureGL2::GetGLTextureAlpha() const {
    return m_delegate ? m_delegate->GetGLTextureAlpha() : m_glAlphaTexture.Get();
}

GLenum TextureGL2::GetGLTextureAlphaType() const {
    return m_delegate ? m_delegate->GetGLTextureAlphaType() : GL_TEXTURE_2D;
}

bool TextureGL2::CreateGLTexture() {
    const AutoLock lock(m_replaceMutex);
    if (ShowsSurfaces()) {
        ShowSurface(m_surfaces->LastFilled());
    } else if (!m_delegate) {
        UploadPixels();
    }
    // Dropped pixels cannot be uploaded again: after a release, the next upload would only reserve
    // storage.
    if (!IsFileMapped() && !IsHostInMode(HOST_MODE_PREVIEW)) {
        Pixels.Reference().Clear();
    }
    return m_delegate || m_glTexture;
}

void TextureGL2::UploadPixels() {
    ReleaseGLTexture();
    if (IsLongerThanGLTakes()) {  // then GL gets a smaller one, as of a photo
        if (const JavaBitmap bitmap = CreateJavaBitmapFromTexture()) {
            // Serves only as a tool here and never becomes m_delegate: it shrinks the bitmap,
            // uploads it and gives up the GL texture. Without a bitmap, the plain upload below is
            // tried.
            const auto upload = MakeRef<ImageTextureDelegate>(this, *MakeRef<Image>(bitmap));
            upload->PreRender();
            m_glTexture = upload->TakeGLTexture();
            return;
        }
    }
    const auto upload = [this](TextureFormat format) {
        return CreateGLTexture(Pixels.Value(), Levels.Value(), format, GetWrapMode(), m_allocatedSize);
    };
    // Both uploads read the same pixels; for ETC1AlphaHalf the range starts one image further on,
    // at the alpha.
    if (Format.Value() == TextureFormat::ETC1WithAlpha) {
        m_glTexture = upload(TextureFormat::ETC1);
        m_glAlphaTexture = upload(TextureFormat::ETC1AlphaHalf);
    } else {
        m_glTexture = upload(Format.Value());
    }
}

bool TextureGL2::IsLongerThanGLTakes() const {
    const int64_t longest = std::max(Width.Value(), Height.Value());
    // A texture without pixels has nothing to scale down, so it keeps its size whatever the limit.
    return !Pixels.Value().IsEmpty() && longest > GraphicsDeviceGL2::GetLongestTextureSide();
}

void TextureGL2::ReleaseGLTexture() {
    m_glTexture.Reset();
    m_glAlphaTexture.Reset();
    m_allocatedSize = 0;
}

// ---- Content

Texture::FutureTexture TextureGL2::Initialize(const Ref<const IImage>& image) {
    return TextureLoader::Load(image, this);
}

void TextureGL2::Replace(int width, int height, TextureFormat format, const void* pixels, int stride) {
    // Copied at once, since the upload may come after the caller's pixels are gone.
    Replacement replacement{width, height, format, CopyRows(width, height, format, pixels, stride)};
    const bool mayTouchGL = RenderThreadRule::InRenderThread() || !RenderThreadRule::HasRenderThread();

    AutoLock lock(m_replaceMutex);
    // A texture that has no format yet takes its pixels at once, on any thread.
    const bool isNew = Format.Value() == TextureFormat::NotSet;
    // Read before the new replacement is stored. If a worker calls three times before the render
    // thread gets to it, one flush is queued, and it shows the third.
    const bool flushIsQueued = m_pendingReplace.has_value();
    SetSize(width, height);
    m_pendingReplace = std::move(replacement);  // an older one need not be shown any more
    if (isNew || mayTouchGL) {
        FlushAsyncOperations();
    }
    lock.Unlock();

    if (isNew) {
        return;
    }
    if (!mayTouchGL && !flushIsQueued) {
        // The Ref keeps the texture alive until the flush has run.
        RenderThreadRule::RunOnRenderThread([self = Ref(this)] { self->FlushAsyncOperations(); });
    }
    Dirty::SetDirty();
}

void TextureGL2::FlushAsyncOperations() {
    const AutoLock lock(m_replaceMutex);
    // Taking it out makes a second flush harmless, as when PreRender comes before the queued one.
    if (const auto replacement = std::exchange(m_pendingReplace, std::nullopt)) {
        // With the old GL texture gone, the next PreRender uploads the new pixels.
        ReleaseGLTexture();
        SetPixels(replacement->width, replacement->height, replacement->format, replacement->rows);
    }
}

bool TextureGL2::PrepareToDraw() {
    if (!GraphicsDeviceGL2::GetGraphicsDevice()) {
        return true;
    }
    // An empty draw: the pair does the upload now. Without a device this is left to the first real
    // draw.
    PreRender();
    PostRender();
    return GetGLTexture() != 0;
}

bool TextureGL2::SetDelegate(const Ref<TextureDelegate>& delegate) {
    ClearDelegate();
    if (!delegate) {
        return true;
    }
    m_delegate = delegate;
    // The delegate supplies the GL texture from here on, so the texture's own would only take up
    // memory.
    ReleaseGLTexture();
    m_delegate->OnDimensionsChanged.connect(this, &TextureGL2::OnDelegateDimensionsChanged);
    OnDelegateDimensionsChanged();
    Dirty::SetDirty();
    return true;
}

void TextureGL2::ClearDelegate() {
    if (m_delegate) {
        m_delegate->OnDimensionsChanged.disconnect(this, &TextureGL2::OnDelegateDimensionsChanged);
        m_delegate.reset();
    }
}

void TextureGL2::OnDelegateDimensionsChanged() {
    OnDimensionsChanged();
}

// ---- What it shows

bool TextureGL2::IsTransparent() const {
    const AutoLock lock(m_replaceMutex);
    return m_delegate ? m_delegate->IsTransparent() : Texture::IsTransparent();
}

bool TextureGL2::IsPremultiplied() const {
    return m_delegate ? m_delegate->IsPremultiplied() : Texture::IsPremultiplied();
}

TextureFormat TextureGL2::GetTextureFormat() const {
    const AutoLock lock(m_replaceMutex);
    return m_delegate ? m_delegate->GetFormat() : Texture::GetTextureFormat();
}

int TextureGL2::GetStride() const {
    if (m_delegate) {
        return 0;
    }
    // Belongs to the surface that Lock hands out next, not to the one being shown.
    return ShowsSurfaces() ? m_surfaces->Current().GetInfo().stride : Texture::GetStride();
}

SizeI TextureGL2::GetDimensions() const {
    const AutoLock lock(m_replaceMutex);
    return m_delegate ? m_delegate->GetDimensions() : Texture::GetDimensions();
}

Vector2 TextureGL2::GetUVExtents() const {
    if (m_delegate) {
        return m_delegate->GetUVExtents();
    }
    const AutoLock lock(m_replaceMutex);
    // The new size must not be measured against the old level: what will be drawn fills its texture.
    return m_pendingReplace ? Vector2{1, 1} : Texture::GetUVExtents();
}

RectangleF TextureGL2::GetUVCoordinates() const {
    const AutoLock lock(m_replaceMutex);
    return m_delegate ? m_delegate->GetUVCoordinates() : Texture::GetUVCoordinates();
}

const Matrix3* TextureGL2::GetUVTransform() const {
    return m_delegate ? m_delegate->GetUVTransform() : Texture::GetUVTransform();
}

void TextureGL2::Emit(MemoryTracer* tracer) {
    Texture::Emit(tracer);
    tracer->EmitAllocation(sizeof(TextureGL2) - sizeof(Texture));
    tracer->EmitObject(m_delegate.get());
}

}
