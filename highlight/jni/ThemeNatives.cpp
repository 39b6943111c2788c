// The natives of ThemeManagerWrapper, ThemeWrapper and BrevanSession.

#include "highlight/jni/ZarvoNatives.h"
#include "view/FxResourceManager.h"

namespace morvik {

using zarvoapi::ITheme;
using zarvoapi::IThemeManager;

// ---- The catalogue

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_New(JNIEnv* env, jclass,
                                                                                          jstring path) {
    // The call object has to exist before any argument is converted: Unmarshal in ZarvoNatives.h
    // looks for NativeCall::Current() and lets it hold the wrapper, so that a close() on another
    // thread cannot destroy the engine object halfway through a native.
    jni::NativeCall call(env);
    // Marshal turns the shared pointer into a new ThemeManager wrapper that holds its own share of
    // the manager. An empty pointer becomes null in Java, so the Java side has to expect null as
    // well as an object.
    return call.Return(IThemeManager::New(call.As<std::string>(path)));
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_nativeGetThemeCount(JNIEnv* env,
                                                                                                       jobject self) {
    jni::NativeCall call(env);
    // Forward takes the parameter and result types from the member pointer, so a changed signature
    // in IThemeManager changes the conversion here without an edit. This works only for a method
    // that is not overloaded.
    return call.Forward(self, &IThemeManager::getThemeCount);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_nativeGetTheme(JNIEnv* env,
                                                                                                     jobject self,
                                                                                                     jint index) {
    jni::NativeCall call(env);
    // Asking twice for index 0 gives Java two wrappers with two ids, and closing one leaves the
    // other usable, since each has its own share of its theme.
    return call.Forward(self, &IThemeManager::getTheme, index);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_nativeFindTheme(JNIEnv* env,
                                                                                                      jobject self,
                                                                                                      jstring uri) {
    jni::NativeCall call(env);
    return call.Forward(self, &IThemeManager::findTheme, uri);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_nativeGetMusicCount(JNIEnv* env,
                                                                                                       jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IThemeManager::getMusicCount);
}

// The JVM finds a native by its exact symbol, so the small h in nativehasMusic has to match the
// Java declaration. A difference shows up only as an UnsatisfiedLinkError at the first call.
extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_nativehasMusic(JNIEnv* env,
                                                                                                      jobject self,
                                                                                                      jstring id) {
    jni::NativeCall call(env);
    return call.Forward(self, &IThemeManager::hasMusic, id);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_nativeGetMusic(JNIEnv* env,
                                                                                                     jobject self,
                                                                                                     jint index) {
    jni::NativeCall call(env);
    const auto manager = call.Object<IThemeManager>(self);
    // getMusic is overloaded, so its bare member pointer would be ambiguous in Forward. The
    // converted argument picks the overload instead, here the one by number. A closed manager
    // gives an empty pointer, hence the test before the call.
    return manager ? call.Return(manager->getMusic(call.As<uint32_t>(index))) : nullptr;
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_ThemeManagerWrapper_nativeGetMusicURI(JNIEnv* env,
                                                                                                        jobject self,
                                                                                                        jstring id) {
    jni::NativeCall call(env);
    const auto manager = call.Object<IThemeManager>(self);
    // The std::string argument picks the other overload of getMusic. The result is a whole music
    // item in a wrapper of its own, not a text, which is why the native returns a jobject.
    return manager ? call.Return(manager->getMusic(call.As<std::string>(id))) : nullptr;
}

// ---- A theme

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_ThemeWrapper_nativeGetUri(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &ITheme::getUri);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_ThemeWrapper_nativeGetTitle(JNIEnv* env,
                                                                                              jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &ITheme::getTitle);
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_ThemeWrapper_nativeGetIconFilename(JNIEnv* env,
                                                                                                     jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &ITheme::getIconFilename);
}

extern "C" JNIEXPORT jobject JNICALL
Java_com_korvi_brevan_engine_ThemeWrapper_nativeGetRecommendedMusicUris(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &ITheme::getRecommendedMusicUris);
}

// ---- The session

extern "C" JNIEXPORT void JNICALL
Java_com_korvi_brevan_engine_BrevanSession_nativeSetPackageResourcePath(JNIEnv* env, jclass, jstring path) {
    jni::NativeCall call(env);
    // This native is static and looks up no session: the path goes to the manager that
    // GetResourceManager() hands out, not into the state of one BrevanSession.
    fx::FxResourceManager::GetResourceManager()->AddAssetPath(call.String(path));
}

}
