#pragma once

namespace morvik::fx {

// Has the function called when the JVM ends, in whatever way: after the application's shutdown hooks, and before the
// process tears its libraries down. atexit cannot promise the latter, since libraries register there late and often.
// Only the first call with a JVM counts.
void CallAtJvmDeath(void (*function)());

}
