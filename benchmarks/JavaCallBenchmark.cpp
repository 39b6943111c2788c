// What the bridge adds to a call into Java.

#include "benchmarks/Ratio.h"
#include "jni/JObject.h"
#include "testing/java/Jvm.h"

using namespace morvik;

int main() {
    constexpr double goal = 3;
    JNIEnv* env = test::StartUncheckedJvm();
    jni::VM::Set(env);

    const auto text = jni::TypeMarshal<String>::Marshal(u"highlight");
    const auto held = text.GetMethod<int32_t(int32_t)>("indexOf");
    jobject object = text.Get();
    // Looked up once, as the held method is above, so that neither side pays for a lookup while it
    // is timed. At the goal of 3, the wrapper may add twice the bare call's time.
    jmethodID id = jni::java::lang::String->GetMethodId(env, "indexOf", "(I)I");

    bench::CompareWithYardstick(
        "a held method / a bare JNI call", goal, [&] { held('g'); }, [&] { env->CallIntMethod(object, id, 'g'); });
}
