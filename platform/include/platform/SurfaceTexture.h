#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>

#include "platform/Window.h"

namespace morvik::platform {

class ExternalImage;
class GlContext;

// The consumer that shows its newest frame in an external GL texture, with the top row at t = 0.
// A decoder converts into a buffer of a PixelPool and gives that to Consume: the upload is the only copy.
// Any thread may use it. The drawing thread is the one whose GL context made or last latched it.
class MORVIK_PLATFORM_API SurfaceTexture : public WindowConsumer {
public:
    SurfaceTexture();
    ~SurfaceTexture() override;

    // What stands behind an android.graphics.SurfaceTexture; null for null and for a released one.
    static std::shared_ptr<SurfaceTexture> FromJava(JNIEnv* env, jobject surfaceTexture);

    // Replaces a frame that has not been latched yet, and never waits for the drawing thread.
    bool Consume(Frame frame) override;

    // The listener runs after each frame that another thread than the drawing one has queued, on that other thread.
    // The drawing thread latches its own frames anyway, and would only be woken for a frame too many.
    void SetListener(std::function<void()> listener);

    // Makes the newest frame the picture of the texture that is bound to GL_TEXTURE_EXTERNAL_OES.
    // Does nothing without a frame or a current context.
    void Latch();

    // The size that suits whoever draws the texture, or nothing. A producer of larger frames may save itself the rest.
    struct Size {
        int width = 0;
        int height = 0;
    };
    void SetDefaultSize(Size size);
    std::optional<Size> DefaultSize() const;

    // Lets go of frame, listener and GL objects, and takes no more frames.
    void Abandon();

private:
    bool IsDrawingThread_Locked() const;

    mutable std::mutex m_mutex;
    std::optional<Size> m_defaultSize;
    std::shared_ptr<const Pixels> m_newest;  // kept after its upload, for the day that the context is replaced
    bool m_isUploaded = false;
    bool m_isAbandoned = false;
    std::function<void()> m_listener;
    std::weak_ptr<GlContext> m_context;
    std::shared_ptr<ExternalImage> m_image;  // in m_context
};

}
