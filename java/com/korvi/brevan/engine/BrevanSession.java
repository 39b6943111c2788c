package com.korvi.brevan.engine;

import com.korvi.morvik.NativeLibrary;

/** What holds for the whole highlight engine. Any thread may call it. */
public final class BrevanSession {
    static {
        NativeLibrary.load();
    }

    private BrevanSession() {}

    /**
     * Adds a package to those in which scene files are looked for. The newest is tried first, and naming one again does
     * not make it newer. They are forgotten when a context is set, as by {@link PlayerWrapper#setJavaContext}.
     */
    public static void setPackageResourcePath(String path) {
        nativeSetPackageResourcePath(path);
    }

    private static native void nativeSetPackageResourcePath(String path);
}
