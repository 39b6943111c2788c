#pragma once

// What a source with natives of the highlight engine includes: the bridge, and the rules by which the engine's objects
// cross it. A native names the interface, and meets it as a shared pointer:
//     return call.Forward(self, &zarvoapi::ITheme::getUri);

#include "highlight/api/IGenerator.h"
#include "highlight/jni/ZarvoNativeBase.h"
#include "host/ids/NativeIdReferenced.h"
#include "jni/FxNatives.h"

namespace morvik {

namespace zarvo {
class ZarvoPlayer;
}

using JNIGenerator = zarvo::ZarvoNative<zarvoapi::IGenerator, "Generator">;
using JNIMediaItem = zarvo::ZarvoNative<zarvoapi::IMediaItem, "MediaItem">;
using JNIMusicItem = zarvo::ZarvoNative<const zarvoapi::IMusicItem, "MusicItem">;
using JNIPlayer = zarvo::ZarvoNative<zarvo::ZarvoPlayer, "Player">;
using JNIScript = zarvo::ZarvoNative<zarvoapi::IScript, "Script">;
using JNITheme = zarvo::ZarvoNative<zarvoapi::ITheme, "Theme">;
using JNIThemeManager = zarvo::ZarvoNative<zarvoapi::IThemeManager, "ThemeManager">;

}

namespace morvik::jni {

namespace zarvo {
inline constexpr StaticClass<"com/korvi/brevan/Beat"> Beat;
inline constexpr StaticClass<"com/korvi/brevan/IExporterListener"> IExporterListener;
inline constexpr StaticClass<"com/korvi/brevan/IMarshallingCallbacks"> IMarshallingCallbacks;
inline constexpr StaticClass<"com/korvi/brevan/IMediaItem"> IMediaItem;
inline constexpr StaticClass<"com/korvi/brevan/IMusicItem"> IMusicItem;
inline constexpr StaticClass<"com/korvi/brevan/IPlayerListener"> IPlayerListener;
inline constexpr StaticClass<"com/korvi/brevan/ISnapshotCallback"> ISnapshotCallback;
}

// Each crossing to Java makes a new wrapper with an id of its own. One that is closed comes back as an empty pointer.
template <class JNIClass>
struct WrappedIn {
    using Type = typename JNIClass::Native;
    using JavaForm = Ref<JNIClass>;

    static JavaForm Marshal(const Type& native) {
        return native ? MakeRef<NativeIdReferenced<JNIClass>>(native) : nullptr;
    }
    // Another thread may close the wrapper during the call, which must not end with the object's destructor then.
    static Type Unmarshal(const JavaForm& wrapper) {
        if (NativeCall* call = NativeCall::Current()) {
            call->Hold(wrapper);
        }
        return wrapper ? wrapper->getNative() : nullptr;
    }
};

template <>
struct Owner<zarvoapi::IGenerator> : WrappedIn<JNIGenerator> {};
template <>
struct Owner<zarvoapi::IMediaItem> : WrappedIn<JNIMediaItem> {};
template <>
struct Owner<zarvoapi::IMusicItem> : WrappedIn<JNIMusicItem> {};
template <>
struct Owner<morvik::zarvo::ZarvoPlayer> : WrappedIn<JNIPlayer> {};
template <>
struct Owner<zarvoapi::IScript> : WrappedIn<JNIScript> {};
template <>
struct Owner<zarvoapi::ITheme> : WrappedIn<JNITheme> {};
template <>
struct Owner<zarvoapi::IThemeManager> : WrappedIn<JNIThemeManager> {};

template <class T>
struct TypeMarshal<std::shared_ptr<T>> : Owner<std::remove_const_t<T>> {};

template <class T>
struct TypeMarshal<std::vector<T>> {
    using JavaForm = List<T>;
    static JavaForm Marshal(const std::vector<T>& values) { return JavaForm(values.begin(), values.end()); }
    static std::vector<T> Unmarshal(const JavaForm& values) { return {values.begin(), values.end()}; }
};

template <>
struct TypeMarshal<zarvoapi::IMusicItem::Beat> {
    using JavaForm = Object<zarvo::Beat>;
    static JavaForm Marshal(const zarvoapi::IMusicItem::Beat& beat) {
        return zarvo::Beat.NewInstance(beat.type, beat.timeMs);
    }
    static zarvoapi::IMusicItem::Beat Unmarshal(const JavaForm& beat) {
        return {beat.Call<int32_t>("getType"), beat.Call<uint32_t>("getTimeMs")};
    }
};

// An argument that must name a live object. Otherwise: empty, and an IllegalArgumentException.
template <class T>
OwnerOf<T> GetRequiredArgument(jobject wrapper) {
    const OwnerOf<T> object = FromJni<OwnerOf<T>>(wrapper);
    if (!object) {
        Throw(kIllegalArgumentException, "The argument is null or closed.");
    }
    return object;
}

}
