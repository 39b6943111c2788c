// The natives of android.view.Surface and of its two consumers in Java, com.korvi.platform.Screen and
// android.graphics.SurfaceTexture.

#include "bitmap/PixelAccess.h"
#include "bitmap/Scaling.h"
#include "jni/JavaCalls.h"
#include "jni/NativeObjects.h"
#include "platform/Bitmap.h"
#include "platform/Screen.h"
#include "platform/SurfaceTexture.h"
#include "window/NativeWindow.h"

#include <cstring>

using namespace morvik::platform;
using native_objects::Find;

namespace {

// 0 with a Java exception.
jlong AddWindow(JNIEnv* env, std::shared_ptr<WindowConsumer> consumer, int width, int height) {
    // A consumer that was not found arrives here as null, so both natives that create windows rely
    // on this check.
    if (!consumer || width < 1 || height < 1) {
        ThrowJava(env, "java/lang/IllegalArgumentException",
                  "A surface needs a size and a consumer that is not closed");
        return 0;
    }
    // The shared pointer takes over the count that the window is born with. Hold would add a
    // second one that nobody gives back.
    return native_objects::Add(
        std::shared_ptr<ANativeWindow>(CreateWindow(width, height, consumer), ANativeWindow_release));
}

// Returns the picture in the window's size as RGBA 8888, or null when scaling gives nothing.
// Scaling comes first, so a conversion handles only as many pixels as the window has.
std::shared_ptr<Pixels> CopyAsFrame(const Pixels& picture, int width, int height) {
    auto scaled = Scale(picture, width, height, ScaleFilter::Area);
    // A null result counts as done, which keeps the conversion from dereferencing it.
    const bool isDone = !scaled || scaled->Format() == ANDROID_BITMAP_FORMAT_RGBA_8888;
    return isDone ? std::move(scaled) : Convert(*scaled, ANDROID_BITMAP_FORMAT_RGBA_8888);
}

}

extern "C" {

JNIEXPORT jlong JNICALL Java_android_view_Surface_nativeCreateForScreen(JNIEnv* env, jclass, jobject screen, jint width,
                                                                        jint height) {
    return AddWindow(env, Find<Screen>(env, screen), width, height);
}

JNIEXPORT jlong JNICALL Java_android_view_Surface_nativeCreateForTexture(JNIEnv* env, jclass, jobject texture,
                                                                         jint width, jint height) {
    return AddWindow(env, Find<SurfaceTexture>(env, texture), width, height);
}

JNIEXPORT jboolean JNICALL Java_android_view_Surface_post(JNIEnv* env, jobject self, jobject bitmap, jlong timeNs) {
    const auto window = Find<ANativeWindow>(env, self);
    const auto picture = Find<Pixels>(env, bitmap);
    const auto pixels = window && picture ? CopyAsFrame(*picture, window->width, window->height) : nullptr;
    // False when the surface or the bitmap has no native object, when no frame could be made of
    // the picture, or when the consumer refuses it, as an abandoned SurfaceTexture does.
    return pixels && window->consumer->Consume({pixels, timeNs});
}

JNIEXPORT jlong JNICALL Java_com_korvi_platform_Screen_nativeCreate(JNIEnv*, jclass) {
    return native_objects::Add(std::make_shared<Screen>());
}

JNIEXPORT jobject JNICALL Java_com_korvi_platform_Screen_nativeCopyNewest(JNIEnv* env, jobject self,
                                                                          jlongArray timeOut) {
    const auto screen = Find<Screen>(env, self);
    // The frame shares ownership of its pixels, so they outlive the arrival of newer frames during
    // the copy.
    const Frame frame = screen ? screen->Newest() : Frame{};
    // Without a screen or a first frame, timeOut stays untouched.
    if (!frame.pixels) {
        return nullptr;
    }
    const jlong timeNs = frame.timeNs;
    env->SetLongArrayRegion(timeOut, 0, 1, &timeNs);
    auto copy = Pixels::Create(frame.pixels->Width(), frame.pixels->Height());
    // The bitmap gets pixels of its own, so changes to it do not reach the stored frame. The plain
    // memcpy relies on frames having the format and row length that Create gives by default.
    if (copy) {
        std::memcpy(copy->Data(), frame.pixels->Data(), copy->ByteCount());
    }
    return NewBitmap(env, std::move(copy), true);
}

JNIEXPORT jlong JNICALL Java_com_korvi_platform_Screen_getFrameCount(JNIEnv* env, jobject self) {
    const auto screen = Find<Screen>(env, self);
    // A missing screen looks the same as one that has had no frames.
    return screen ? screen->FrameCount() : 0;
}

JNIEXPORT jboolean JNICALL Java_com_korvi_platform_Screen_nativeAwaitFrames(JNIEnv* env, jobject self, jlong count,
                                                                            jlong limitMs) {
    const auto screen = Find<Screen>(env, self);
    // Blocks the calling thread for up to limitMs. False means either that the time ran out or
    // that there is no screen.
    return screen && screen->WaitForFrames(count, std::chrono::milliseconds(limitMs));
}

JNIEXPORT void JNICALL Java_com_korvi_platform_Screen_setListener(JNIEnv* env, jobject self, jobject listener) {
    if (const auto screen = Find<Screen>(env, self)) {
        screen->SetListener(FromRunnable(env, listener));
    }
}

JNIEXPORT jlong JNICALL Java_android_graphics_SurfaceTexture_nativeCreate(JNIEnv*, jclass) {
    // The constructor notes the context of the calling thread. If there is none, the first
    // updateTexImage on a thread with a context sets it.
    return native_objects::Add(std::make_shared<SurfaceTexture>());
}

JNIEXPORT void JNICALL Java_android_graphics_SurfaceTexture_nativeSetListener(JNIEnv* env, jobject self,
                                                                              jobject listener) {
    if (const auto texture = Find<SurfaceTexture>(env, self)) {
        // The listener runs on the thread that delivers the picture, and not at all when that is
        // the drawing thread.
        texture->SetListener(FromRunnable(env, listener));
    }
}

JNIEXPORT void JNICALL Java_android_graphics_SurfaceTexture_setDefaultBufferSize(JNIEnv* env, jobject self, jint width,
                                                                                 jint height) {
    if (const auto texture = Find<SurfaceTexture>(env, self)) {
        // Only stored for later queries: a window's own size is const, so surfaces that exist
        // already keep theirs.
        texture->SetDefaultSize({width, height});
    }
}

JNIEXPORT void JNICALL Java_android_graphics_SurfaceTexture_updateTexImage(JNIEnv* env, jobject self) {
    if (const auto texture = Find<SurfaceTexture>(env, self)) {
        // Needs a current context, without which nothing happens, and the target external texture
        // bound.
        texture->Latch();
    }
}

JNIEXPORT void JNICALL Java_android_graphics_SurfaceTexture_nativeAbandon(JNIEnv* env, jobject self) {
    if (const auto texture = Find<SurfaceTexture>(env, self)) {
        // May come from any thread, as the image leaves its GL cleanup to the context it belongs
        // to.
        texture->Abandon();
    }
}
}
