/*
 * Lets native code raise Java exceptions and call a Java Runnable from whatever thread it is on.
 * FromRunnable wraps the object in a JavaRunnable, which remembers the VM, because an environment
 * belongs to one thread. Each run, and the final release, gets its environment from
 * WithEnvironment. If no environment can be had, the call is skipped.
 */
#include "jni/JavaCalls.h"

#include "android/log.h"

#include <memory>

namespace morvik::platform {
namespace {

// A thread that is not attached is so only for the call, which leaves its own way of attaching undisturbed.
void WithEnvironment(JavaVM* vm, const std::function<void(JNIEnv*)>& call) {
    void* env = nullptr;
    if (vm->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK) {
        call(static_cast<JNIEnv*>(env));
    } else if (vm->AttachCurrentThreadAsDaemon(&env, nullptr) == JNI_OK) {
        call(static_cast<JNIEnv*>(env));
        vm->DetachCurrentThread();
    }
}

class JavaRunnable {
public:
    // A local reference would end with the native call that passed it in.
    JavaRunnable(JNIEnv* env, jobject runnable) : m_runnable(env->NewGlobalRef(runnable)) {
        env->GetJavaVM(&m_vm);
        jclass type = env->GetObjectClass(runnable);
        m_run = env->GetMethodID(type, "run", "()V");
        env->DeleteLocalRef(type);
    }

    ~JavaRunnable() {
        WithEnvironment(m_vm, [this](JNIEnv* env) { env->DeleteGlobalRef(m_runnable); });
    }

    JavaRunnable(const JavaRunnable&) = delete;
    JavaRunnable& operator=(const JavaRunnable&) = delete;

    void Run() const {
        WithEnvironment(m_vm, [this](JNIEnv* env) {
            env->CallVoidMethod(m_runnable, m_run);
            // A pending exception must be cleared before the thread makes other JNI calls.
            if (env->ExceptionCheck()) {
                __android_log_print(ANDROID_LOG_ERROR, "platform", "A frame listener has thrown an exception");
                env->ExceptionDescribe();  // clears it too
            }
        });
    }

private:
    JavaVM* m_vm = nullptr;
    jobject m_runnable;
    jmethodID m_run;
};

}

void ThrowJava(JNIEnv* env, const char* className, const char* message) {
    // When the class isn't found, the exception from FindClass stays pending instead.
    if (jclass type = env->FindClass(className)) {
        env->ThrowNew(type, message);
        env->DeleteLocalRef(type);
    }
}

std::function<void()> FromRunnable(JNIEnv* env, jobject runnable) {
    if (!runnable) {
        return {};
    }
    // Shared, because std::function copies its target; the last copy releases the reference.
    return [kept = std::make_shared<JavaRunnable>(env, runnable)] { kept->Run(); };
}

}
