package com.korvi.morvik.fx;

import android.content.res.AssetManager;
import com.korvi.morvik.NativeLibrary;

/**
 * Adds style sheets, whose styles replace those of the same names. Any thread. The render thread reads the sheet later,
 * before whatever is asked of it next, and only logs a failure: false means that the host cannot start.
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
