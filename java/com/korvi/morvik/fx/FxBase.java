package com.korvi.morvik.fx;

/** The root of the scene layer's types: views, scenes, controls and animations. */
public class FxBase extends NativeId {
    protected FxBase(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** The first part of the native library's version. */
    public static native int getMajorVersion();

    /** The second part of the native library's version. */
    public static native int getMinorVersion();

    /** The third part of the native library's version. */
    public static native int getBuildVersion();
}
