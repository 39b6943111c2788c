#include "highlight/jni/JavaItems.h"

#include "core/diagnostics/Trace.h"

namespace morvik {

using zarvoapi::IGenerator;
using JavaMediaItem = MediaItemJavaWrapper::JavaObject;
using JavaMusicItem = MusicItemJavaWrapper::JavaObject;

namespace {

class MarshallingCallbacks final : public zarvoapi::IMarshallingCallbacks,
                                   public JavaAdapter<jni::zarvo::IMarshallingCallbacks> {
public:
    using JavaAdapter::JavaAdapter;

    std::shared_ptr<zarvoapi::IMediaItem> loadMediaItem(const std::string& id) const override {
        Debug::Trace(TraceLevel::Debug, "MarshallingCallbacks::loadMediaItem() this=%p\n", this);
        return jni::CreateMediaItemWrapper(CallJava<JavaMediaItem>("loadMediaItem", id));
    }

    std::shared_ptr<const zarvoapi::IMusicItem> loadMusicItem(const std::string& id) const override {
        Debug::Trace(TraceLevel::Debug, "MarshallingCallbacks::loadMusicItem() this=%p\n", this);
        return jni::CreateMusicItemWrapper(CallJava<JavaMusicItem>("loadMusicItem", id));
    }
};

// Nothing when the array, or one of its elements, is null.
std::optional<zarvoapi::MediaList> ToMediaList(jobjectArray items) {
    if (!items) {
        return std::nullopt;
    }
    zarvoapi::MediaList list;
    for (const JavaMediaItem& item : jni::FromJni<List<JavaMediaItem>>(items)) {
        list.push_back(jni::CreateMediaItemWrapper(item));
        if (!list.back()) {
            Debug::Trace(TraceLevel::Debug, "get item is null\n");
            return std::nullopt;
        }
    }
    return list;
}

}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_New(JNIEnv* env, jclass,
                                                                                       jobject themeManager) {
    jni::NativeCall call(env);
    const auto manager = jni::GetRequiredArgument<zarvoapi::IThemeManager>(themeManager);
    try {
        return manager ? call.Return(IGenerator::New(manager)) : nullptr;
    } catch (const std::exception& exception) {
        jni::Throw(jni::kIllegalStateException, exception.what());
        return nullptr;
    }
}

// ---- Photos and videos

extern "C" JNIEXPORT jboolean JNICALL
Java_com_korvi_brevan_engine_GeneratorWrapper_nativeSetMediaList(JNIEnv* env, jobject self, jobjectArray items) {
    jni::NativeCall call(env);
    Debug::Trace(TraceLevel::Debug, "%s\n", __func__);
    const std::optional<zarvoapi::MediaList> list = ToMediaList(items);
    const auto generator = list ? call.Object<IGenerator>(self) : nullptr;
    if (!generator) {
        return false;
    }
    try {
        generator->setMediaList(*list);
        return true;
    } catch (const std::exception& exception) {
        Debug::Trace(TraceLevel::Debug, "exception during nativeSetMediaList: %s\n", exception.what());
        return false;
    }
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeGetMediaList(JNIEnv* env,
                                                                                                      jobject self) {
    jni::NativeCall call(env);
    zarvoapi::MediaList list;
    if (const auto generator = call.Object<IGenerator>(self)) {
        generator->getMediaList(list);
    }
    return call.Return(list);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeClearMediaItemList(JNIEnv* env,
                                                                                                         jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &IGenerator::clearMediaItemList);
}

extern "C" JNIEXPORT jint JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeGetMediaItemCount(JNIEnv* env,
                                                                                                        jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IGenerator::getMediaItemCount);
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeGetMediaItem(JNIEnv* env,
                                                                                                      jobject self,
                                                                                                      jint index) {
    jni::NativeCall call(env);
    const auto generator = call.Object<IGenerator>(self);
    const auto item = generator ? generator->getMediaItem(call.As<uint32_t>(index)) : nullptr;
    Debug::Trace(TraceLevel::Debug, "TypeMarshal< std::shared_ptr< zarvoapi::IMediaItem > >::Marshal nativeValue=%p\n",
                 item.get());
    return call.Return(item);
}

extern "C" JNIEXPORT jint JNICALL
Java_com_korvi_brevan_engine_GeneratorWrapper_nativeGetMaxMediaListSize(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IGenerator::getMaxMediaListSize);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeShuffleMedia(JNIEnv* env,
                                                                                                   jobject self,
                                                                                                   jboolean keepFirst,
                                                                                                   jboolean keepLast) {
    jni::NativeCall call(env);
    call.Forward(self, &IGenerator::shuffleMedia, keepFirst, keepLast);
}

extern "C" JNIEXPORT void JNICALL
Java_com_korvi_brevan_engine_GeneratorWrapper_nativeSetUseFullVideo(JNIEnv* env, jobject self, jboolean useFullVideo) {
    jni::NativeCall call(env);
    call.Forward(self, &IGenerator::setUseFullVideo, useFullVideo);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeSetEnableInsertVideoThumbnails(
    JNIEnv* env, jobject self, jboolean enable, jstring folder) {
    jni::NativeCall call(env);
    call.Forward(self, &IGenerator::setEnableInsertVideoThumbnails, enable, folder);
}

// ---- Theme, sound and title

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeUseTheme(JNIEnv* env,
                                                                                               jobject self,
                                                                                               jobject theme) {
    jni::NativeCall call(env);
    const auto generator = call.Object<IGenerator>(self);
    if (const auto chosen = generator ? jni::GetRequiredArgument<zarvoapi::ITheme>(theme) : nullptr) {
        generator->useTheme(chosen);
    }
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeShuffleTheme(JNIEnv* env,
                                                                                                      jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IGenerator::shuffleTheme);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeSetMusic(JNIEnv* env,
                                                                                               jobject self,
                                                                                               jobject music) {
    jni::NativeCall call(env);
    if (const auto generator = call.Object<IGenerator>(self)) {
        generator->setMusic(jni::CreateMusicItemWrapper(JavaMusicItem(music)));
    }
}

extern "C" JNIEXPORT void JNICALL
Java_com_korvi_brevan_engine_GeneratorWrapper_nativeRestoreDefaultThemeMusic(JNIEnv* env, jobject self) {
    jni::NativeCall call(env);
    call.Forward(self, &IGenerator::restoreDefaultThemeMusic);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeSetMediaVolumePercentage(
    JNIEnv* env, jobject self, jfloat percentage) {
    jni::NativeCall call(env);
    call.Forward(self, &IGenerator::setMediaVolumePercentage, percentage);
}

extern "C" JNIEXPORT void JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeSetTitle(JNIEnv* env,
                                                                                               jobject self,
                                                                                               jstring title) {
    jni::NativeCall call(env);
    call.Forward(self, &IGenerator::setTitle, title);
}

// ---- Scripts

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeRenderToScript(JNIEnv* env,
                                                                                                        jobject self) {
    jni::NativeCall call(env);
    const auto generator = call.Object<IGenerator>(self);
    try {
        return generator ? call.Return(generator->renderToScript()) : nullptr;
    } catch (const std::exception& exception) {
        Debug::Trace(TraceLevel::Debug, "exception during renderToScript: %s\n", exception.what());
        return nullptr;
    }
}

extern "C" JNIEXPORT jobject JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeInitializeFromScript(
    JNIEnv* env, jobject self, jstring scriptJson, jobject callbacks) {
    jni::NativeCall call(env);
    const auto generator = call.Object<IGenerator>(self);
    if (!generator) {
        return nullptr;
    }
    return call.Return(
        generator->initializeFromScript(call.As<std::string>(scriptJson), Adapt<MarshallingCallbacks>(callbacks)));
}

extern "C" JNIEXPORT jstring JNICALL Java_com_korvi_brevan_engine_GeneratorWrapper_nativeSerialize(JNIEnv* env,
                                                                                                   jobject self) {
    jni::NativeCall call(env);
    return call.Forward(self, &IGenerator::serialize);
}

}
