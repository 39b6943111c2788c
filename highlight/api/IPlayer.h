#pragma once

#include "highlight/api/Export.h"
#include "highlight/api/IPlayerListener.h"
#include "highlight/api/IScript.h"
#include "jni/JavaClasses.h"

#include <functional>

struct ANativeWindow;

namespace zarvoapi {

struct WindowFormat {
    enum Enum : int32_t { RGB565, RGB888 };
};

// Plays a script on a surface. Any thread may call it. Whoever drops the last pointer to a player, a script or a
// generator waits for the render thread, and so must hold no lock that a listener takes.
class IPlayer {
public:
    using Bitmap = morvik::jni::Object<morvik::jni::android::graphics::Bitmap>;
    using SnapshotCallback = std::function<void(Bitmap)>;

    ZARVO_API static std::shared_ptr<IPlayer> New();

    virtual ~IPlayer() = default;

    virtual void setPlayerListener(const std::shared_ptr<IPlayerListener>& listener) = 0;
    // Stops playback, and returns when the new script is ready to play.
    virtual void setScript(const std::shared_ptr<IScript>& script) = 0;

    virtual void setSurface(ANativeWindow* window, WindowFormat::Enum format, unsigned width, unsigned height) = 0;
    virtual void setOffscreenSurface(WindowFormat::Enum format, unsigned width, unsigned height) = 0;
    // Until the render thread has been through a frame.
    virtual void waitRendering() = 0;
    // Nothing is drawn into the surface once this has returned. A playing film waits, silent, for its next surface.
    virtual void clearSurface() = 0;

    virtual void startPlayback() = 0;
    virtual void pausePlayback() = 0;
    virtual void seekToTimeMs(unsigned timeMs) = 0;
    virtual void stopPlayback() = 0;
    virtual void mutePlayback() = 0;
    virtual void unmutePlayback() = 0;

    virtual long getCurrentPlaybackPositionMs() = 0;
    // The length of the script; 0 without one.
    virtual long getPlaybackTimeMs() = 0;

    // The callback runs on the render thread, with a bitmap as wide as the surface and 16 to 9. It is empty when no
    // picture can be taken, or while another request is pending. <android/bitmap.h> reads its pixels; those functions
    // are in libmorvikplatform.so.
    virtual void getSnapshotAsync(const SnapshotCallback& callback) = 0;
    // Waits for that, so not on the render thread. False without a place for the bitmap, or an answer.
    ZARVO_API bool getSnapshot(Bitmap* bitmap);
};

}
