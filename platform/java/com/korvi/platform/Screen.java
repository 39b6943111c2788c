package com.korvi.platform;

import android.graphics.Bitmap;
import android.view.Surface;
import java.time.Duration;

/**
 * Stands for a display: hand its surface to a view or a player, and take the newest picture from it. Its size is fixed.
 * Any thread may use it.
 */
public final class Screen extends NativeObject implements AutoCloseable {
    /** An upright copy of a frame, with the frame's time stamp. */
    public record Picture(Bitmap bitmap, long timeNanos) {}

    private final Surface mSurface;

    public Screen(int width, int height) {
        super(nativeCreate());
        mSurface = new Surface(this, width, height);
    }

    public Surface getSurface() {
        return mSurface;
    }

    /** Null before the first frame and after {@link #close}. */
    public Picture getNewest() {
        long[] timeNanos = new long[1];
        Bitmap bitmap = nativeCopyNewest(timeNanos);
        return bitmap == null ? null : new Picture(bitmap, timeNanos[0]);
    }

    /** How many frames have come so far. */
    public native long getFrameCount();

    /** Waits until that many frames have come in all; false when they have not by the end of the limit. */
    public boolean awaitFrames(long count, Duration limit) {
        return nativeAwaitFrames(count, limit.toMillis());
    }

    /**
     * The listener runs after each frame on the thread that drew it, so it should be brief. It is kept until it is
     * replaced, null is set, or the screen is closed.
     */
    public native void setListener(Runnable listener);

    /** Whoever still draws into the surface may go on; nobody sees those frames. */
    @Override
    public void close() {
        setListener(null);
        mSurface.release();
        dispose();
    }

    private static native long nativeCreate();

    private native Bitmap nativeCopyNewest(long[] timeNanos);

    private native boolean nativeAwaitFrames(long count, long limitMs);
}
