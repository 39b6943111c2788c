#pragma once

#include <gtest/gtest.h>
#include <jni.h>

#include <string>
#include <vector>

namespace morvik::test {

// Starts this process's JVM unless it runs, and returns the calling thread's environment.
//
// The JVM sees morvik-tests.jar and the folder of DeviceRoot(). It checks every JNI call, and a complaint fails the
// running test. Java's System.loadLibrary("zarvojni") binds to this program, so Java code and C++ fixtures share one
// engine, and a test can define natives of its own.
JNIEnv* StartJvm();

// For benchmarks: the same JVM without the checks.
JNIEnv* StartUncheckedJvm();

// A test in that JVM. Its local references end with it, and it fails if it leaves a Java exception pending.
class JvmTest : public ::testing::Test {
protected:
    JvmTest();
    ~JvmTest() override;

    JNIEnv* const env;
};

// Calls a static method that takes as many strings as are given; fails with the stack trace of what it throws.
//     EXPECT_TRUE(RunJava("com.korvi.morvik.fx.SceneChecks", "loads", {path}));
::testing::AssertionResult RunJava(const std::string& className, const std::string& method,
                                   const std::vector<std::string>& arguments = {});

// Runs a JUnit class, or one of its methods. Name a class that needs C++ fixtures ...Checks: CTest runs those named
// ...Test on their own.
::testing::AssertionResult RunJUnit(const std::string& className, const std::string& method = {});

// Hands Java a value that it reads with System.getProperty.
void SetJavaProperty(const std::string& key, const std::string& value);

}
