package com.korvi.morvik.fx;

/**
 * A whole scene file, with the controls that it asks for as descendants. A view or a container shows it. It lives while
 * one of them or an open wrapper holds it.
 *
 * <p>Any thread may call it; the calls wait for the render thread.
 */
public class FxScene extends FxTimelineControl {
    protected FxScene(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Null when the file does not load. */
    public static native FxScene create(FxSceneLoader loader, boolean visible);

    /** Null when the file does not load. No frame is drawn while it is read: see {@link FxSceneLoader}. */
    public static native FxScene create(String path, boolean visible);

    /** False when the file does not load, or the scene is loaded already. */
    public native boolean load(String path, boolean visible);

    /** Leaves nothing to show, ready for another {@link #load}. Until then the controls are still found, but empty. */
    public native void unload();

    /**
     * Takes the scene from whatever shows it, and ends every wrapper of it and of its controls, and their animations.
     * The scenes in its containers end too, so take out first what is to be shown again. Does nothing the second time.
     */
    public native void destroyScene();

    /** Empty while none is loaded. */
    public native String getLoadedFile();

    /** Does not wait. */
    public native boolean isFileLoaded();
}
