/*
 * Keeps windows alive by a count that starts at one for the creator. Every acquire needs its
 * release, and the last release deletes the window along with its hold on the consumer.
 */
#include "window/NativeWindow.h"

#include "jni/NativeObjects.h"

namespace morvik::platform {

ANativeWindow* CreateWindow(int width, int height, std::shared_ptr<WindowConsumer> consumer) {
    return new ANativeWindow{width, height, std::move(consumer)};
}

std::shared_ptr<ANativeWindow> Hold(ANativeWindow* window) {
    ANativeWindow_acquire(window);
    // The deleter gives back the count just taken and does not delete the window outright.
    return {window, ANativeWindow_release};
}

jobject NewSurface(JNIEnv* env, ANativeWindow* window) {
    return native_objects::NewOwner(env, "android/view/Surface", "(J)V", native_objects::Add(Hold(window)));
}

}

ANativeWindow* ANativeWindow_fromSurface(JNIEnv* env, jobject surface) {
    const auto window = morvik::platform::native_objects::Find<ANativeWindow>(env, surface);
    if (window) {
        // The caller gets a count of its own, since the local shared pointer lets go on return.
        ANativeWindow_acquire(window.get());
    }
    return window.get();
}

void ANativeWindow_acquire(ANativeWindow* window) {
    ++window->count;
}

void ANativeWindow_release(ANativeWindow* window) {
    if (--window->count == 0) {
        delete window;
    }
}

int32_t ANativeWindow_getWidth(ANativeWindow* window) {
    return window->width;
}

int32_t ANativeWindow_getHeight(ANativeWindow* window) {
    return window->height;
}
