package com.korvi.morvik.fx;

import android.content.res.AssetManager;
import com.korvi.morvik.NativeLibrary;

/**
 * Adds style sheets, whose styles replace those of the same names. Any thread. The sheet is read later, but before any
 * scene that the thread reads next, and a failure is only logged: false means that the host cannot start.
 */
public final class FxStyle {
    static {
        NativeLibrary.load();
    }

    private FxStyle() {}

    public static native boolean pushStyleSheetFromFile(String path);

    public static native boolean pushStyleSheetFromApk(String apkPath, String assetPath);

    public static native boolean pushStyleSheetFromAssetManager(AssetManager assets, String assetPath);
}
