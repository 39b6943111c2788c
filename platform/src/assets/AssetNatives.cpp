// The natives of android.content.res.AssetManager and com.korvi.platform.DeviceFile.

#include "assets/AssetManager.h"
#include "assets/RegularFile.h"
#include "jni/JavaText.h"
#include "jni/NativeObjects.h"
#include "platform/DevicePath.h"

#include <memory>

using namespace morvik::platform;

extern "C" {

// Opening a folder again, even by another spelling or through a link, wraps the same manager as
// before.
JNIEXPORT jlong JNICALL Java_android_content_res_AssetManager_nativeOpenPackage(JNIEnv* env, jclass, jstring folder) {
    return native_objects::Add(AAssetManager::Of(FromJava(env, folder)));
}

JNIEXPORT jstring JNICALL Java_android_content_res_AssetManager_getFolder(JNIEnv* env, jobject self) {
    return ToJava(env, AAssetManager_fromJava(env, self)->folder.native());
}

JNIEXPORT jstring JNICALL Java_android_content_res_AssetManager_nativeFindFile(JNIEnv* env, jobject self,
                                                                               jstring name) {
    const auto path = AAssetManager_fromJava(env, self)->PathOf(FromJava(env, name));
    // Opening serves only as the test that the file can be read as an asset; the result is dropped
    // within this statement and just the path goes to Java.
    return RegularFile::Open(path) ? ToJava(env, path.native()) : nullptr;
}

// The path is translated first, so a name below "/system/fonts/" opens under the device root,
// while an ordinary path is used unchanged.
JNIEXPORT jlong JNICALL Java_com_korvi_platform_DeviceFile_nativeOpen(JNIEnv* env, jclass, jstring path) {
    return native_objects::Add<RegularFile>(RegularFile::Open(DevicePath(FromJava(env, path))));
}

JNIEXPORT jlong JNICALL Java_com_korvi_platform_DeviceFile_nativeLength(JNIEnv* env, jobject self) {
    const auto file = native_objects::Find<RegularFile>(env, self);
    // Without a native file the length is 0, whereas nativeRead answers -1.
    return file ? file->Size() : 0;
}

JNIEXPORT jint JNICALL Java_com_korvi_platform_DeviceFile_nativeRead(JNIEnv* env, jobject self, jlong position,
                                                                     jbyteArray bytes, jint offset, jint length) {
    const auto file = native_objects::Find<RegularFile>(env, self);
    // Left uninitialised, since only the bytes that were really read are copied out of it.
    const auto buffer = std::make_unique_for_overwrite<jbyte[]>(length);
    const auto count = static_cast<jint>(file ? file->Read(position, buffer.get(), length) : -1);
    // With offset 10, length 100 and 30 bytes read, elements 10 to 39 change and the others keep
    // their values. A count of 0 or below goes back without touching the array. If the stretch
    // doesn't fit the array, JNI leaves an exception pending that Java sees instead of the count.
    if (count > 0) {
        env->SetByteArrayRegion(bytes, offset, count, buffer.get());
    }
    return count;
}
}
