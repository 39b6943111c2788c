#pragma once

#include <jni.h>

namespace morvik::jni {

class Class;

inline constexpr jint kJniVersion = JNI_VERSION_1_4;

// The process's Java VM, and the registry of the Java classes that the library uses. For any thread.
class VM {
public:
    VM() = delete;

    // Captures the VM. The first call resolves every registered class, and a missing one ends the process.
    static void Set(JNIEnv* env);
    static void Set(JavaVM* vm);
    static JavaVM* Get();

    // The calling thread's environment. A thread that Java does not know is attached as a daemon, until it ends.
    // Null before the first Set and once the process has begun to exit: the whole bridge then does nothing.
    static JNIEnv* GetEnv();

    // Set the calling thread's context class loader: to the system's, or to the given one.
    static void ResetClassLoader();
    static void SetClassLoader(jobject loader);

    static void RegisterClass(const Class* descriptor);
    static void UnregisterClass(const Class* descriptor);

private:
    static JNIEnv* AttachCurrentThread(JavaVM* vm);
    static void MakeThreadKey();
    static void SetDestroyVm(JavaVM* vm);
    static void DetachVM(void* vm);
};

}
