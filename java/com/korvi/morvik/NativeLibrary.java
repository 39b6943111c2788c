package com.korvi.morvik;

/**
 * Loads the native library. Every class with natives has {@code static { NativeLibrary.load(); }}, and calls no native
 * while it is being initialised: the library initialises the classes it uses under a lock of its own.
 */
public final class NativeLibrary {
    private NativeLibrary() {}

    /** Does nothing when the library is loaded already. */
    public static void load() {
        System.loadLibrary("zarvojni");
    }
}
