#pragma once

#include "jni/JObject.h"
#include "testing/java/Jvm.h"

namespace morvik::test {

// A test in a JVM that the bridge knows, as it does after the first native call.
class BridgeTest : public JvmTest {
protected:
    BridgeTest() { jni::VM::Set(env); }
};

}
