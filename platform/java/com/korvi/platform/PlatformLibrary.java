package com.korvi.platform;

/** Loads libmorvikplatform.so for the classes whose natives are in it. */
public final class PlatformLibrary {
    private PlatformLibrary() {}

    /** Does nothing when the library is loaded already. */
    public static void load() {
        System.loadLibrary("morvikplatform");
    }
}
