package com.korvi.morvik.fx;

/** The surface texture behind an engine texture. A picture from another thread makes the host draw a frame. */
public final class SurfaceTexture extends android.graphics.SurfaceTexture {
    private final float[] mTransform = new float[16];

    /**
     * @param textureName not kept, because the engine may make its texture only later, or anew: it binds the texture
     *     before each update instead
     */
    public SurfaceTexture(int textureName) {
        setOnFrameAvailableListener(texture -> nativeOnFrameAvailable());
    }

    /** Latches the newest picture into the bound external texture. The engine calls it on the render thread. */
    public float[] updateAndGetTransformMatrix() {
        updateTexImage();
        getTransformMatrix(mTransform);
        return mTransform;
    }

    private static native void nativeOnFrameAvailable();
}
