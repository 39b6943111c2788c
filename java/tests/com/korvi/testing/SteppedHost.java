package com.korvi.testing;

import com.korvi.morvik.NativeLibrary;

/** The paused host of a C++ test (testing/fx/RunningHost.h), for the Java checks that the test runs. */
public final class SteppedHost {
    static {
        NativeLibrary.load();
    }

    private SteppedHost() {}

    /** Has frames of that length updated, drawn and processed. A view must be hosted. */
    public static native void step(float seconds, int frames);

    /** Waits until the render thread has run what was posted, and what that has posted in turn. */
    public static native void settle();

    /** Lets the host take in all changes of texts, and draw them. No time passes. */
    public static native void showLayouts();
}
