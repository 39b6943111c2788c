// What the address sanitiser's leak checker asks of every test program.

#include "testing/LeakChecks.h"

namespace {

bool turnedOff = false;

}

void morvik::test::TurnLeakChecksOff() {
    turnedOff = true;
}

extern "C" [[gnu::visibility("default")]] int __lsan_is_turned_off() {
    return turnedOff;
}

// Mesa keeps some memory for good, and its driver may be unloaded by the time of the check.
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_suppressions() {
    return "leak:libEGL\n"
           "leak:libgallium\n"
           "leak:_dri.so\n"
           "leak:libLLVM\n"
           "leak:<unknown module>\n";
}
