package com.korvi.morvik.fx.controls;

import android.graphics.SurfaceTexture;
import com.korvi.morvik.fx.FxNodeControl;

/**
 * A sprite that shows the frames of a video, each as it comes. On a node that is no sprite it answers null and false.
 *
 * <p>Any thread may call it; the calls wait for the render thread.
 */
public class FxVideoTexture extends FxNodeControl {
    protected FxVideoTexture(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * A new surface texture for the player to write into, which takes the place of the last and is black at first. Null
     * when no frame is drawn within a second, as when no view renders.
     */
    public SurfaceTexture getSurfaceTexture() {
        return nativeGetSurfaceTexture();
    }

    /** Leaves the sprite black, so hide it first. False when there is no surface texture. */
    public boolean releaseSurfaceTexture() {
        return nativeReleaseSurfaceTexture();
    }

    private native SurfaceTexture nativeGetSurfaceTexture();

    private native boolean nativeReleaseSurfaceTexture();
}
