// Where every test program begins.

#include <gtest/gtest.h>

#include <cstdlib>

// Its locale is the same on every desktop, and nothing is heard: the JVM's checks complain of its own code for sound.
// The programs that tests start inherit both.
int main(int argumentCount, char** arguments) {
    setenv("LC_ALL", "C.UTF-8", /*replace=*/1);
    setenv("ALSA_CONFIG_PATH", "/dev/null", /*replace=*/1);
    ::testing::InitGoogleTest(&argumentCount, arguments);
    return RUN_ALL_TESTS();
}
