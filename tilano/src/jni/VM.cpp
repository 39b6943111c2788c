#include "jni/VM.h"

#include "core/diagnostics/Trace.h"
#include "core/threads/Thread.h"
#include "jni/CheckedCalls.h"
#include "jni/JObject.h"
#include "jni/Terminated.h"

#include <pthread.h>

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM*, void*) {
    return morvik::jni::kJniVersion;
}

namespace morvik::jni {
namespace {

using ClassLoader = Object<java::lang::ClassLoader>;

std::atomic<JavaVM*> s_vm;
std::atomic<bool> s_exiting;
pthread_key_t s_threadKey;  // holds the VM on the threads that we attached
pthread_once_t s_initializeOnce = PTHREAD_ONCE_INIT;

// Ready before any static initialiser registers a class, and never destroyed.
[[clang::no_destroy]] constinit Mutex s_lock;
[[clang::no_destroy]] constinit List<const Class*> s_classes;

void ResolveRegisteredClasses() {
    AutoLock lock(s_lock);
    for (size_t i = 0; i < s_classes.size(); ++i) {  // resolving one may register another
        s_classes[i]->Get();
    }
}

void SetContextClassLoader(const ClassLoader& loader) {
    java::lang::Thread.CallStatic<Object<java::lang::Thread>>("currentThread").Call("setContextClassLoader", loader);
}

}

void VM::Set(JNIEnv* env) {
    JavaVM* vm = nullptr;
    CHECKED_IN_UNIT(env->GetJavaVM(&vm));
    Set(vm);
}

void VM::Set(JavaVM* vm) {
    if (s_vm == vm || s_vm.exchange(vm) == vm) {
        return;
    }
    std::atexit([] { s_exiting = true; });
    ResolveRegisteredClasses();
}

JavaVM* VM::Get() {
    return s_vm;
}

JNIEnv* VM::GetEnv() {
    JavaVM* vm = s_vm;
    if (!vm || s_exiting) {
        return nullptr;
    }
    void* env = nullptr;
    const jint result = vm->GetEnv(&env, kJniVersion);
    if (result == JNI_EDETACHED) {
        return AttachCurrentThread(vm);
    }
    if (result != JNI_OK) {
        Debug::Trace(TraceLevel::Error, "JNI GetEnv returned %i\n", result);
        return nullptr;
    }
    return static_cast<JNIEnv*>(env);
}

JNIEnv* VM::AttachCurrentThread(JavaVM* vm) {
    SetDestroyVm(vm);
    Debug::Trace(TraceLevel::Debug, "[JNI] Attaching thread to JVM\n");
    StringUTF8 threadName;
    if (!Thread::GetCurrentThreadName(threadName)) {
        threadName = "Morvik Thread";
    }
    const Terminated name(threadName);

    // As a daemon, or the JVM would wait for our threads after its main method has returned.
    JavaVMAttachArgs arguments{kJniVersion, const_cast<char*>(name.CStr()), nullptr};
    void* env = nullptr;
    if (const jint result = vm->AttachCurrentThreadAsDaemon(&env, &arguments); result != JNI_OK) {
        Debug::Trace(TraceLevel::Error, "JNI AttachCurrentThread returned %i\n", result);
        return nullptr;
    }
    ResetClassLoader();
    return static_cast<JNIEnv*>(env);
}

void VM::MakeThreadKey() {
    const int result = pthread_key_create(&s_threadKey, DetachVM);
    Debug::Trace(TraceLevel::Debug, "VM::MakeThreadKey result=%d\n", result);
}

void VM::SetDestroyVm(JavaVM* vm) {
    pthread_once(&s_initializeOnce, MakeThreadKey);
    void* previous = pthread_getspecific(s_threadKey);
    pthread_setspecific(s_threadKey, vm);
    Debug::Trace(TraceLevel::Debug, "VM::SetDestroyVm, ptr=%p, vm=%p\n", previous, static_cast<void*>(vm));
}

void VM::DetachVM(void* vm) {
    if (!vm || s_exiting) {  // a VM that has ended would block the thread for ever
        return;
    }
    const jint result = static_cast<JavaVM*>(vm)->DetachCurrentThread();
    Debug::Trace(TraceLevel::Debug, "VM::DetachVM, vm=%p, result=%d\n", vm, result);
}

void VM::ResetClassLoader() {
    Debug::Trace(TraceLevel::Info, "VM::ResetClassLoader()\n");
    SetContextClassLoader(java::lang::ClassLoader.CallStatic<ClassLoader>("getSystemClassLoader"));
}

void VM::SetClassLoader(jobject loader) {
    Debug::Trace(TraceLevel::Info, "VM::SetClassLoader()\n");
    SetContextClassLoader(ClassLoader(loader));
}

void VM::RegisterClass(const Class* descriptor) {
    AutoLock lock(s_lock);
    s_classes.push_back(descriptor);
}

void VM::UnregisterClass(const Class* descriptor) {
    AutoLock lock(s_lock);
    s_classes.Remove(descriptor);
}

}
