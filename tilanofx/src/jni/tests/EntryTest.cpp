/*
 * Runs the Java checks of the entry points on a null graphics device, which is switched off again
 * after each test.
 */
#include "host/FxHost.h"
#include "testing/java/BridgeTest.h"

namespace morvik::fx {
namespace {

class Entries : public test::BridgeTest {
protected:
    Entries() { FxHost::SetNullGraphicsDevice(true); }
    ~Entries() override { FxHost::SetNullGraphicsDevice(false); }
};

TEST_F(Entries, areToldFromOtherNatives) {
    EXPECT_TRUE(test::RunJUnit("com.korvi.morvik.fx.EntryChecks"));
}

}
}

extern "C" JNIEXPORT jboolean JNICALL Java_com_korvi_morvik_fx_EntryChecks_endHost(JNIEnv*, jclass) {
    using morvik::fx::FxHost;
    // The answer is taken before Shutdown, which follows whatever it is.
    const bool unused = FxHost::ShutdownUnlessUsed();
    FxHost::Shutdown();
    return unused;
}
