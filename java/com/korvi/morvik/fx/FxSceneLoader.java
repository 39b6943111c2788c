package com.korvi.morvik.fx;

import android.content.res.AssetManager;

/**
 * Reads a scene file ahead of time, so that the render thread need not. It serves one scene: a second one would have no
 * controls. Any thread.
 */
public class FxSceneLoader extends NativeId {
    protected FxSceneLoader(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Reads nothing yet. */
    public static native FxSceneLoader create(String path);

    /** For a file in a package. The loader does not keep the asset manager alive. */
    public static native FxSceneLoader createFromAsset(AssetManager assets, String path);

    /** Reads the file on the calling thread; false when it is no scene. After one success it does nothing. */
    public native boolean preLoad();
}
