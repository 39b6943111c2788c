/*
 * Takes pictures from any thread and shows the newest in the external texture that is bound when
 * Latch is called. Consume only stores the picture; Latch, on a thread with a context, makes or
 * reuses the image, uploads what is new and attaches it. m_mutex guards the shared fields, while
 * listeners and uploads run outside it.
 */
#include "platform/SurfaceTexture.h"

#include "jni/NativeObjects.h"
#include "window/ExternalImage.h"
#include "window/GlContext.h"

#include <utility>

namespace morvik::platform {

SurfaceTexture::SurfaceTexture() : m_context(GlContext::Current()) {}

SurfaceTexture::~SurfaceTexture() = default;

std::shared_ptr<SurfaceTexture> SurfaceTexture::FromJava(JNIEnv* env, jobject surfaceTexture) {
    return native_objects::Find<SurfaceTexture>(env, surfaceTexture);
}

bool SurfaceTexture::Consume(Frame frame) {
    std::unique_lock lock(m_mutex);
    if (m_isAbandoned) {
        return false;
    }
    m_newest = std::move(frame.pixels);
    m_isUploaded = false;
    const auto listener = IsDrawingThread_Locked() ? nullptr : m_listener;
    lock.unlock();

    if (listener) {
        listener();
    }
    return true;
}

// One that was made on a loading thread has no context until it is latched: any thread that has one is taken for it.
bool SurfaceTexture::IsDrawingThread_Locked() const {
    // This takes the mutex of the context registry while m_mutex is held, so nothing may take the
    // two in the opposite order.
    const auto current = GlContext::Current();
    return current && (m_context.expired() || m_context.lock() == current);
}

void SurfaceTexture::SetListener(std::function<void()> listener) {
    std::lock_guard lock(m_mutex);
    m_listener.swap(listener);
}

void SurfaceTexture::SetDefaultSize(Size size) {
    std::lock_guard lock(m_mutex);
    m_defaultSize = size;
}

std::optional<SurfaceTexture::Size> SurfaceTexture::DefaultSize() const {
    std::lock_guard lock(m_mutex);
    return m_defaultSize;
}

void SurfaceTexture::Latch() {
    const auto context = GlContext::Current();
    if (!context) {
        return;
    }
    std::unique_lock lock(m_mutex);
    // An image belongs to the context it was made in. Dropping it here also makes the code below
    // upload the newest picture again.
    if (m_context.lock() != context) {
        m_context = context;
        m_image.reset();
    }
    if (!m_newest) {
        return;
    }
    if (!m_image || !m_image->Fits(*m_newest)) {
        m_image = std::make_shared<ExternalImage>(m_newest->Width(), m_newest->Height());
        m_isUploaded = false;
    }
    const auto image = m_image;
    // Only the first Latch after a new picture or a new image gets pixels to upload; later ones
    // just attach.
    const auto fresh = std::exchange(m_isUploaded, true) ? nullptr : m_newest;
    // The local shared pointers keep image and pixels alive if Abandon or Consume replaces them
    // during the upload.
    lock.unlock();

    if (fresh) {
        image->Upload(*fresh);
    }
    image->AttachToBoundTexture();
}

void SurfaceTexture::Abandon() {
    // SetListener takes m_mutex itself, so it has to come before the lock below.
    SetListener(nullptr);
    std::lock_guard lock(m_mutex);
    m_isAbandoned = true;
    m_newest.reset();
    m_image.reset();
}

}
