package com.korvi.morvik.fx.controls;

import android.graphics.Bitmap;
import android.graphics.SurfaceTexture;
import com.korvi.morvik.fx.FxFuture;
import com.korvi.morvik.fx.FxNodeControl;

/**
 * A sprite whose picture the application draws. Without a surface texture it shows the picture that the scene has for
 * it, if any. On a node that is no sprite it does nothing, and answers null.
 *
 * <p>Scenes from one file share the pictures that the file brings, and so what is streamed in the place of one. Where
 * several are to stream at once, the file must give their sprites no picture.
 *
 * <p>Any thread may call it. The getters wait for the render thread; the other calls return at once.
 */
public class FxStreamingTexture extends FxNodeControl {
    protected FxStreamingTexture(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * A new surface texture, black until its first picture. The sprite shows it until the next is asked for, it is
     * released, or the scene is unloaded. Null until a view has had a surface.
     */
    public SurfaceTexture getSurfaceTexture() {
        return nativeGetSurfaceTexture();
    }

    /** Leaves the sprite with the picture that the scene has for it, if any. */
    public void releaseSurfaceTexture() {
        nativeReleaseSurfaceTexture();
    }

    /**
     * A new, blank bitmap of the sprite's size, to draw into and post to a {@link android.view.Surface} on the surface
     * texture.
     */
    public Bitmap getBackbuffer() {
        return nativeGetBackbuffer();
    }

    /**
     * Has both futures set on the render thread: to true when the present frame is on screen, and to false when it
     * will not be. Either may be null.
     *
     * @return always true
     */
    public boolean swap(FxFuture<Boolean> first, FxFuture<Boolean> second) {
        return nativeSwap(first, second);
    }

    private native SurfaceTexture nativeGetSurfaceTexture();

    private native void nativeReleaseSurfaceTexture();

    private native Bitmap nativeGetBackbuffer();

    private native boolean nativeSwap(FxFuture<Boolean> first, FxFuture<Boolean> second);
}
