// What the thread sanitiser asks of every test program.

// The codec libraries are not instrumented, so the atomic counts by which their own threads share buffers go unseen.
extern "C" [[gnu::visibility("default")]] const char* __tsan_default_suppressions() {
    return "race:libavcodec.so\n"
           "race:libavutil.so\n";
}

// The sanitiser brings a weak function of the name above, so the linker is asked for this unit by another.
extern "C" const bool morvikRaceChecks = true;
