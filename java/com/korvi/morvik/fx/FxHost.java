package com.korvi.morvik.fx;

import com.korvi.morvik.NativeLibrary;

/**
 * The host of the process, whose render thread draws all views. It starts with the first call that needs it. An
 * application that uses this package keeps it to the end; otherwise it ends with the highlight engine's last object.
 */
public final class FxHost {
    static {
        NativeLibrary.load();
    }

    /** The system property that, set to "true" before the host starts, turns the library's optional traces on. */
    public static final String DEBUG_PROPERTY = "morvik.debug";

    private FxHost() {}

    /** The host asks this as it starts. */
    public static boolean getDebugFlag() {
        return Boolean.getBoolean(DEBUG_PROPERTY);
    }

    /** Has the graphics memory released that can be filled again. Any thread; does not wait. */
    public static native void TrimMemory();
}
