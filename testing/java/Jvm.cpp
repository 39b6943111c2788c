/*
 * Runs one JVM inside the test program and reports its troubles as test failures. The first
 * request for an environment creates the JVM; each request attaches the calling thread. What the
 * JVM prints passes through a hook that looks for JNI complaints. Java tests and helpers are
 * called through a single Java class that answers with a text on failure, and a listener ends the
 * program through Java once all tests are done.
 */
#include "testing/java/Jvm.h"

#include "testing/DeviceRoot.h"
#include "testing/LeakChecks.h"
#include "testing/java/JvmOptions.h"

#include <cstdarg>
#include <cstdio>
#include <stdexcept>

// Its presence tells the JVM that the library of this name is linked into the program.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad_zarvojni(JavaVM*, void*) {
    // A library that is linked in must report at least version 1.8, or the JVM refuses it.
    return JNI_VERSION_1_8;
}

namespace morvik::test {
namespace {

constexpr jint localReferencesOfATest = 256;

// Stands in for the JVM's vfprintf. It sees each message as it is printed, so a complaint fails
// the test that is running at that moment. Text beyond 4095 characters is cut, though the returned
// length is that of the whole message.
int PrintAndWatch(FILE* stream, const char* format, va_list arguments) {
    char text[4096];
    const int length = vsnprintf(text, sizeof text, format, arguments);
    fputs(text, stream);
    fflush(stream);
    if (HoldsJniComplaint(text)) {
        ADD_FAILURE() << "The JVM complains: " << text;
    }
    return length;
}

// Ends the program as a Java program ends, so that no thread of the JVM runs beside the static destructors.
class ExitThroughJava : public ::testing::EmptyTestEventListener {
    void OnTestProgramEnd(const ::testing::UnitTest& tests) override {
        JNIEnv* env = StartJvm();
        jclass system = env->FindClass("java/lang/System");
        // System.exit does not return, so the outcome of the tests has to become the exit code
        // here.
        env->CallStaticVoidMethod(system, env->GetStaticMethodID(system, "exit", "(I)V"), tests.Passed() ? 0 : 1);
    }
};

JavaVM* CreateJvm(bool checked) {
    DeviceRoot();
    TurnLeakChecksOff();  // a JVM keeps pointers where the checker cannot see them
    auto texts = JvmOptions();
    texts.emplace_back("-Xss8m");  // also limits the stack of the program's first thread
    if (!checked) {
        // Removes the option by its exact text, which must stay the same as in JvmOptions().
        std::erase(texts, "-Xcheck:jni");
    }
    // The JVM takes this option's function from the second field; the others are plain text with
    // null there.
    std::vector<JavaVMOption> options{{const_cast<char*>("vfprintf"), reinterpret_cast<void*>(&PrintAndWatch)}};
    for (auto& text : texts) {
        // The options point into the strings of texts, so texts must not change from here until
        // the JVM has been created.
        options.push_back({text.data(), nullptr});
    }
    // JNI_FALSE makes an option that the JVM does not know an error instead of ignoring it.
    JavaVMInitArgs arguments{JNI_VERSION_1_8, static_cast<jint>(options.size()), options.data(), JNI_FALSE};
    JavaVM* vm = nullptr;
    void* env = nullptr;
    if (JNI_CreateJavaVM(&vm, &env, &arguments) != JNI_OK) {
        throw std::runtime_error("The JVM did not start");
    }
    ::testing::UnitTest::GetInstance()->listeners().Append(new ExitThroughJava);
    return vm;
}

JNIEnv* Environment(bool checked) {
    // Only the first call creates the JVM, and its argument decides for the whole process: after
    // StartJvm(), StartUncheckedJvm() still gives the JVM with checks. If creation throws, the
    // next call tries again.
    static JavaVM* const vm = CreateJvm(checked);
    void* env = nullptr;
    // Does nothing more than fetch the environment if the thread is attached already. As a daemon,
    // the thread does not keep the JVM from shutting down.
    vm->AttachCurrentThreadAsDaemon(&env, nullptr);
    return static_cast<JNIEnv*>(env);
}

// Calls a method of com.korvi.testing.Runner: each takes strings, and answers with null or with what went wrong.
::testing::AssertionResult CallRunner(const char* method, const std::vector<std::string>& arguments) {
    JNIEnv* env = StartJvm();
    const auto count = static_cast<jsize>(arguments.size());
    // Every local reference made below belongs to this frame and goes with the pop at the end, so
    // nothing from Java may be returned.
    env->PushLocalFrame(localReferencesOfATest);
    jobjectArray array = env->NewObjectArray(count, env->FindClass("java/lang/String"), nullptr);
    for (jsize i = 0; i < count; ++i) {
        env->SetObjectArrayElement(array, i, env->NewStringUTF(arguments[i].c_str()));
    }
    jclass runner = env->FindClass("com/korvi/testing/Runner");
    jmethodID id = env->GetStaticMethodID(runner, method, "([Ljava/lang/String;)Ljava/lang/String;");
    const auto failure = static_cast<jstring>(env->CallStaticObjectMethod(runner, id, array));

    auto result = ::testing::AssertionSuccess();
    // Asked before failure is looked at, since a call that threw has no valid result.
    // ExceptionDescribe prints the stack trace and also clears the exception, so later calls can
    // go on.
    if (env->ExceptionCheck()) {
        env->ExceptionDescribe();
        result = ::testing::AssertionFailure() << "The runner threw";
    } else if (failure) {
        const char* text = env->GetStringUTFChars(failure, nullptr);
        // The message is copied into the result, so the Java characters can be released
        // afterwards.
        result = ::testing::AssertionFailure() << text;
        env->ReleaseStringUTFChars(failure, text);
    }
    env->PopLocalFrame(nullptr);
    return result;
}

}

JNIEnv* StartJvm() {
    return Environment(true);
}

JNIEnv* StartUncheckedJvm() {
    return Environment(false);
}

JvmTest::JvmTest() : env(StartJvm()) {
    env->PushLocalFrame(localReferencesOfATest);
}

JvmTest::~JvmTest() {
    // Runs after TearDown and the destructors of derived fixtures, so an exception that they leave
    // counts too. It is cleared here and does not reach the next test.
    if (env->ExceptionCheck()) {
        env->ExceptionDescribe();
        ADD_FAILURE() << "The test left a Java exception pending";
    }
    env->PopLocalFrame(nullptr);
}

::testing::AssertionResult RunJava(const std::string& className, const std::string& method,
                                   const std::vector<std::string>& arguments) {
    // The runner gets one flat list: the class, the method, then the arguments. A call of "parse"
    // with "1" sends three strings.
    std::vector<std::string> all{className, method};
    all.insert(all.end(), arguments.begin(), arguments.end());
    return CallRunner("callStatic", all);
}

::testing::AssertionResult RunJUnit(const std::string& className, const std::string& method) {
    return CallRunner("runJUnit", {className, method});
}

void SetJavaProperty(const std::string& key, const std::string& value) {
    EXPECT_TRUE(RunJava("java.lang.System", "setProperty", {key, value}));
}

}
