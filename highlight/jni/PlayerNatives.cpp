#include "highlight/jni/JavaAdapter.h"
#include "highlight/player/ZarvoPlayer.h"

#include "core/diagnostics/Trace.h"

#include <android/native_window.h>

namespace morvik {

using zarvo::ZarvoPlayer;

namespace {

// Tells Java nothing more once the player's wrapper is closed, although the render thread ends the player only later.
class PlayerListener final : public zarvoapi::IPlayerListener, public JavaAdapter<jni::zarvo::IPlayerListener> {
public:
    PlayerListener(const JavaObject& listener, const NativeWeakId& player) : JavaAdapter(listener), m_player(player) {}

    void onComplete() override { Tell("onComplete"); }
    void onTimeUpdate(long timeMs) override { CallWhileOpen("onTimeUpdate", timeMs); }
    void onError(const std::string& message) override { Tell("onError", message); }
    void onPlaybackStarted() override { Tell("onPlaybackStarted"); }
    void onPlaybackDelay() override { Tell("onPlaybackDelay"); }
    void onPlaybackDelayResolved() override { Tell("onPlaybackDelayResolved"); }

private:
    template <class... Args>
    void Tell(const char* method, const Args&... arguments) const {
        Debug::Trace(TraceLevel::Debug, "PlayerListener::%s()\n", method);
        CallWhileOpen(method, arguments...);
    }

    template <class... Args>
    void CallWhileOpen(const char* method, const Args&... arguments) const {
        if (fx::GetNativeWeakIdTable().Get(m_player)) {
            CallJava(method, arguments...);
        }
    }

    const NativeWeakId m_player;
};

class SnapshotCallback final : public JavaAdapter<jni::zarvo::ISnapshotCallback> {
public:
    using JavaAdapter::JavaAdapter;

    void operator()(const ZarvoPlayer::Bitmap& bitmap) const { CallJava("onSnapshot", bitmap); }
};

}

// ---- Set-up

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_New(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    return call.Return(std::dynamic_pointer_cast<ZarvoPlayer>(zarvoapi::IPlayer::New()));
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeSetPlayerListener(JNIEnv* env,
                                                                                                     jobject self,
                                                                                                     jobject listener) {
    jni::NativeCall call(env);
    if (const auto player = call.Object<ZarvoPlayer>(self)) {
        const jni::Object<JNIPlayer::s_javaWrapperClass> wrapper(self);
        player->setPlayerListener(Adapt<PlayerListener>(listener, fx::GetWrappedId(wrapper)));
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeSetScript(JNIEnv* env, jobject self,
                                                                                             jobject script) {
    jni::NativeCall call(env);
    const auto player = call.Object<ZarvoPlayer>(self);
    if (const auto chosen = player ? jni::GetRequiredArgument<zarvoapi::IScript>(script) : nullptr) {
        player->setScript(chosen);
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeSetJavaContext(JNIEnv* env,
                                                                                                  jobject self,
                                                                                                  jobject context) {
    jni::NativeCall call(env);
    if (const auto player = call.Object<ZarvoPlayer>(self)) {
        player->setJavaContext(context);
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeSetDeviceCachePath(JNIEnv* env,
                                                                                                      jobject self,
                                                                                                      jstring path) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::setDeviceCachePath, path);
}

// ---- The surface

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeSetSurface(JNIEnv* env, jobject self,
                                                                                              jobject surface,
                                                                                              jint format, jint width,
                                                                                              jint height) {
    jni::NativeCall call(env);
    if (const auto player = call.Object<ZarvoPlayer>(self)) {
        ANativeWindow* window = surface ? ANativeWindow_fromSurface(env, surface) : nullptr;
        player->setSurface(window, call.As<zarvoapi::WindowFormat::Enum>(format), width, height);
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeSetOffscreenSurface(
    JNIEnv* env, jobject self, jint format, jint width, jint height) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::setOffscreenSurface, format, width, height);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeWaitRendering(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::waitRendering);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeClearSurface(JNIEnv* env,
                                                                                                jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::clearSurface);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeGetSnapshotAsync(JNIEnv* env,
                                                                                                    jobject self,
                                                                                                    jobject callback) {
    jni::NativeCall call(env);
    const auto player = call.Object<ZarvoPlayer>(self);
    if (player && callback) {
        player->getSnapshotAsync(SnapshotCallback(SnapshotCallback::JavaObject(callback)));
    }
    return 0;
}

// ---- Transport

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeStartPlayback(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::startPlayback);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativePausePlayback(JNIEnv* env,
                                                                                                 jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::pausePlayback);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeStopPlayback(JNIEnv* env,
                                                                                                jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::stopPlayback);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeMutePlayback(JNIEnv* env,
                                                                                                jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::mutePlayback);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeUnmutePlayback(JNIEnv* env,
                                                                                                  jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::unmutePlayback);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeSeekToTimeMs(JNIEnv* env,
                                                                                                jobject self,
                                                                                                jint timeMs) {
    jni::NativeCall call(env);
    call.Forward(self, &ZarvoPlayer::seekToTimeMs, timeMs);
}

extern "C" JNIEXPORT jlong JNICALL
Java_com_korvi_brevan_engine_PlayerWrapper_nativeGetCurrentPlaybackPositionMs(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &ZarvoPlayer::getCurrentPlaybackPositionMs);
}

extern "C" JNIEXPORT jlong JNICALL Java_com_korvi_brevan_engine_PlayerWrapper_nativeGetPlaybackTimeMs(JNIEnv* env,
                                                                                                      jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &ZarvoPlayer::getPlaybackTimeMs);
}

}
