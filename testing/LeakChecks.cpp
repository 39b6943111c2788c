// What the address sanitiser's leak checker asks of every test program.

#include <jni.h>

// A JVM keeps pointers where the checker cannot see them, and guard pages where it looks.
extern "C" JNIEXPORT int __lsan_is_turned_off() {
    JavaVM* vm = nullptr;
    jsize count = 0;
    return JNI_GetCreatedJavaVMs(&vm, 1, &count) == JNI_OK && count > 0;
}

// Mesa keeps some memory for good, and its driver may be unloaded by the time of the check.
extern "C" JNIEXPORT const char* __lsan_default_suppressions() {
    return "leak:libEGL\n"
           "leak:libgallium\n"
           "leak:_dri.so\n"
           "leak:libLLVM\n"
           "leak:<unknown module>\n";
}
