#include "core/threads/Platform.h"
#include "graphics/SurfaceWindow.h"
#include "graphics/Texture.h"
#include "host/FxHost.h"
#include "jni/FxNatives.h"
#include "jni/ViewNumbers.h"
#include "view/FxResourceManager.h"
#include "view/FxScene.h"
#include "view/FxView.h"

#include <android/native_window.h>

#include <optional>

namespace morvik::fx {

using tilano::DeviceFormat;

namespace {

DeviceFormat DeviceFormatOf(jint pixelFormat) {
    switch (pixelFormat) {
        case java::RGBA8888:
            return DeviceFormat::RGBA8888;
        case java::RGBX8888:
            return DeviceFormat::RGBX8888;
        case java::RGB888:
            return DeviceFormat::RGB888;
        default:
            return DeviceFormat::RGB565;
    }
}

std::optional<TouchEvent::Enum> TouchEventOf(jint action) {
    switch (action) {
        case java::Down:
        case java::PointerDown:
            return TouchEvent::Down;
        case java::Move:
        case java::Outside:
            return TouchEvent::Move;
        case java::PointerUp:
            return TouchEvent::Up;
        case java::Up:
            return TouchEvent::UpAll;
        case java::Cancel:
            return TouchEvent::Cancel;
        default:
            return std::nullopt;
    }
}

std::optional<SensorType::Enum> SensorTypeOf(jint type) {
    if (type == java::kAllSensors) {
        return SensorType::All;
    }
    if (type < SensorType::Accelerometer || type > SensorType::Proximity) {
        return std::nullopt;
    }
    return static_cast<SensorType::Enum>(type);
}

std::shared_ptr<debug::IDebugHost> DebugHost() {
    return FxHost::Instance().GetDebugHost();
}

}

// ---- The view and its Java side

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxViewObject_create(JNIEnv* env, jclass,
                                                                                  jobject javaView) {
    const EntryCall call(env);
    const Ref<FxView> view = FxView::CreateInstance();
    if (view) {
        view->SetFxJavaView(call.As<FxView::JavaView>(javaView));
    }
    return call.Return(view);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_clearJavaView(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    if (const auto view = call.As<Ref<FxView>>(self)) {
        view->SetFxJavaView({});
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_setJavaContext(JNIEnv* env, jobject self,
                                                                                       jobject context) {
    jni::NativeCall call(env);
    call.Forward(self, &FxView::SetJavaContext, context);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_setPackageResourcePath(JNIEnv* env, jclass,
                                                                                               jstring path) {
    jni::NativeCall call(env);
    FxResourceManager::GetResourceManager()->AddAssetPath(call.String(path));
}

// ---- Drawing

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_setSurface(JNIEnv* env, jobject self,
                                                                                   jobject surface, jint format,
                                                                                   jint viewportWidth,
                                                                                   jint viewportHeight, jint viewWidth,
                                                                                   jint viewHeight) {
    jni::NativeCall call(env);
    if (const auto view = call.Object<FxView>(self)) {
        const auto window = MakeRef<tilano::SurfaceWindow>(surface ? ANativeWindow_fromSurface(env, surface) : nullptr);
        view->SetSurface({window, DeviceFormatOf(format), {viewportWidth, viewportHeight}, {viewWidth, viewHeight}});
        view->WaitRendering();
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_pauseRendering(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    if (const auto view = call.As<Ref<FxView>>(self)) {
        view->PauseRendering();
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_resumeRendering(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &FxView::ResumeRendering);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_setClearColor(JNIEnv* env, jobject self,
                                                                                      jint argb) {
    jni::NativeCall call(env);
    AutoHostLock lock;
    call.Forward(self, &FxView::SetClearColor, argb);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_setDeviceCachePath(JNIEnv* env, jobject self,
                                                                                           jstring path) {
    jni::NativeCall call(env);
    AutoHostLock lock;
    call.Forward(self, &FxView::SetDeviceCachePath, path);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_enableViewportCulling(JNIEnv* env, jclass,
                                                                                              jboolean enable) {
    const EntryCall call(env);
    FxHost::Instance().EnableViewportCulling(enable);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxViewObject_captureBackBuffer(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    const Ref<tilano::Texture> texture = FxHost::Instance().CaptureBackBuffer();
    return texture ? call.Return(texture->CreateJavaBitmapFromTexture()) : nullptr;
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_nativeCaptureBackBuffer(JNIEnv* env, jclass,
                                                                                                jobject javaFuture) {
    const EntryCall call(env);
    if (const auto future = call.As<Ref<FxFuture>>(javaFuture)) {
        FxHost::Instance().CaptureBackBuffer(
            [future](const jni::Boxed<FxHost::JavaBitmap>& bitmap) { future->Set(bitmap.value); });
    }
}

// ---- Scenes

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_morvik_fx_FxViewObject_createScene(JNIEnv* env, jobject self,
                                                                                       jobject javaLoader,
                                                                                       jboolean visible) {
    jni::NativeCall call(env);
    const auto view = call.Object<FxView>(self);
    const auto loader = call.Object<SceneLoader>(javaLoader);
    return view && loader ? call.Return(view->CreateScene(loader, visible)) : nullptr;
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_addScene(JNIEnv* env, jobject self,
                                                                                 jobject javaScene) {
    jni::NativeCall call(env);
    const auto scene = call.Object<FxScene>(javaScene);
    const auto view = call.Object<FxView>(self);
    if (scene && view && !view->AddScene(*scene)) {
        jni::Throw(jni::kIllegalArgumentException, "Parent of this FxObject is not NULL.");
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_removeScene(JNIEnv* env, jobject self,
                                                                                    jobject javaScene) {
    jni::NativeCall call(env);
    const auto scene = call.Object<FxScene>(javaScene);
    const auto view = call.Object<FxView>(self);
    if (scene && view) {
        view->RemoveScene(*scene);
    }
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxViewObject_loadLibraries(JNIEnv* env, jobject self,
                                                                                          jstring path) {
    jni::NativeCall call(env);
    return call.Forward(self, &FxView::LoadLibraries, path);
}

// ---- Input

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxViewObject_onTouchEvent(JNIEnv* env, jobject self,
                                                                                         jint action, jint pointerId,
                                                                                         jfloat x, jfloat y) {
    jni::NativeCall call(env);
    const auto event = TouchEventOf(action);
    if (!event) {
        return false;
    }
    if (const auto view = call.Object<FxView>(self)) {
        view->OnTouch(pointerId, *event, {x, y});
    }
    return true;
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxViewObject_onSensorChanged(JNIEnv* env, jobject self,
                                                                                            jint javaType,
                                                                                            jfloatArray javaValues) {
    constexpr size_t kMostValues = 3;

    jni::NativeCall call(env);
    const auto type = SensorTypeOf(javaType);
    auto values = call.As<List<float>>(javaValues);
    if (!type || values.empty() || values.size() > kMostValues || !values.resize(kMostValues)) {
        return false;
    }
    if (const auto view = call.Object<FxView>(self)) {
        view->OnSensor(*type, {values[0], values[1], values[2]});
    }
    return true;
}

// ---- Live preview

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_setLivePreviewDescription(JNIEnv* env,
                                                                                                  jobject self,
                                                                                                  jstring text) {
    jni::NativeCall call(env);
    AutoHostLock lock;
    call.Forward(self, &FxView::SetName, text);
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_FxViewObject_initLivePreviewHost(JNIEnv* env,
                                                                                                jobject self,
                                                                                                jint /*options*/,
                                                                                                jint port) {
    jni::NativeCall call(env);
    const auto debugHost = DebugHost();
    return call.Object<FxView>(self) && debugHost &&
           debugHost->InitializeNetworkDebugging(/*options=*/0, static_cast<uint16_t>(port));
}

// The plug-in is asked for anew each time, so that the wait ends when the host lets go of it.
extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_waitForLivePreviewConnected(JNIEnv* env,
                                                                                                    jobject self) {
    constexpr uint32_t kPollMs = 1;

    jni::NativeCall call(env);
    const auto isPending = [] {
        const auto debugHost = DebugHost();
        return debugHost && !debugHost->IsConnected();
    };
    if (call.Object<FxView>(self)) {
        while (isPending()) {
            Platform::Sleep(kPollMs);
        }
    }
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_morvik_fx_FxViewObject_shutdownLivePreviewHost(JNIEnv* env, jclass) {
    jni::NativeCall call(env);
    if (const auto debugHost = DebugHost()) {
        debugHost->ShutdownDebugging();
    }
}

}
