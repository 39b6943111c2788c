package android.graphics;

import com.korvi.platform.NativeObject;

/**
 * Shows a producer's pictures in an external GL texture. Pictures are queued from any thread, by a decoder or through
 * a {@link android.view.Surface}; the thread that draws latches the newest.
 */
public class SurfaceTexture extends NativeObject {
    /** Hears of pictures that another thread than the drawing one has queued, on that other thread. */
    public interface OnFrameAvailableListener {
        void onFrameAvailable(SurfaceTexture texture);
    }

    // By columns. The picture's top row lies at t = 0, where GL expects the bottom row.
    private static final float[] FLIP_ROWS = {1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1, 0, 0, 1, 0, 1};

    /** Needs no GL context. */
    public SurfaceTexture() {
        super(nativeCreate());
    }

    /** The listener is kept until it is replaced, null is set, or the texture is released. */
    public void setOnFrameAvailableListener(OnFrameAvailableListener listener) {
        nativeSetListener(listener == null ? null : () -> listener.onFrameAvailable(this));
    }

    /** What suits whoever draws the texture. A video decoder shrinks larger pictures to it; a surface has its own size. */
    public native void setDefaultBufferSize(int width, int height);

    /**
     * Makes the newest picture that of the texture which is bound to GL_TEXTURE_EXTERNAL_OES on the calling thread.
     * Does nothing without a picture or a GL context.
     */
    public native void updateTexImage();

    /** The 16 values, by columns, that turn GL's texture coordinates into those of the upright picture. */
    public void getTransformMatrix(float[] matrix) {
        System.arraycopy(FLIP_ROWS, 0, matrix, 0, FLIP_ROWS.length);
    }

    /** Takes no more pictures. Any thread may call it, and more than once. */
    public void release() {
        nativeAbandon();
        dispose();
    }

    private static native long nativeCreate();

    private native void nativeSetListener(Runnable listener);

    private native void nativeAbandon();
}
