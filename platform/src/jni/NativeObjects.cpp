#include "jni/NativeObjects.h"

#include <atomic>
#include <mutex>
#include <unordered_map>

namespace morvik::platform::native_objects {
namespace {

struct Table {
    std::mutex mutex;
    std::unordered_map<jlong, std::any> entries;
    jlong lastHandle = 0;
};

Table& TheTable() {
    static Table& table = *new Table;
    return table;
}

// Set when Java initialises the class, which is before it can have any instance.
std::atomic<jclass> s_ownerClass;
std::atomic<jfieldID> s_handleField;

}

jlong AddAny(std::any object) {
    Table& table = TheTable();
    std::lock_guard lock(table.mutex);
    table.entries.emplace(++table.lastHandle, std::move(object));
    return table.lastHandle;
}

std::any FindAny(jlong handle) {
    Table& table = TheTable();
    std::lock_guard lock(table.mutex);
    const auto found = table.entries.find(handle);
    return found == table.entries.end() ? std::any() : found->second;
}

void Remove(jlong handle) {
    const std::any lastHolder = FindAny(handle);  // so that the object's destructor runs outside the lock
    Table& table = TheTable();
    std::lock_guard lock(table.mutex);
    table.entries.erase(handle);
}

jlong HandleOf(JNIEnv* env, jobject owner) {
    // The engine's threads have no environment any more once the process has begun to exit.
    const bool isOwner = env && owner && s_ownerClass && env->IsInstanceOf(owner, s_ownerClass);
    return isOwner ? env->GetLongField(owner, s_handleField) : 0;
}

extern "C" {

JNIEXPORT void JNICALL Java_com_korvi_platform_NativeObject_nativeInitialize(JNIEnv* env, jclass type) {
    s_handleField = env->GetFieldID(type, "mHandle", "J");
    s_ownerClass = static_cast<jclass>(env->NewGlobalRef(type));
}

JNIEXPORT void JNICALL Java_com_korvi_platform_NativeObject_nativeRemove(JNIEnv*, jclass, jlong handle) {
    Remove(handle);
}
}

}
