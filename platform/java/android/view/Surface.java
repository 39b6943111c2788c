package android.view;

import android.graphics.Bitmap;
import android.graphics.SurfaceTexture;
import com.korvi.platform.NativeObject;
import com.korvi.platform.Screen;

/** The producer's end of a window: native code draws into it through EGL, and Java posts bitmaps to it. */
public final class Surface extends NativeObject {
    /** A window that shows on the screen. */
    public Surface(Screen screen, int width, int height) {
        this(nativeCreateForScreen(screen, width, height));
    }

    /** A window whose frames become the texture's picture. */
    public Surface(SurfaceTexture texture, int width, int height) {
        this(nativeCreateForTexture(texture, width, height));
    }

    private Surface(long handle) {
        super(handle);
    }

    /**
     * Hands a copy of the bitmap, scaled to the window's size, to the consumer. False when the surface is released,
     * the bitmap is recycled or the consumer takes no more frames.
     */
    public native boolean post(Bitmap bitmap, long timeNanos);

    public boolean isValid() {
        return !isDisposed();
    }

    /** Native code that has taken the window keeps it until it lets go itself. */
    public void release() {
        dispose();
    }

    private static native long nativeCreateForScreen(Screen screen, int width, int height);

    private static native long nativeCreateForTexture(SurfaceTexture texture, int width, int height);
}
