package com.korvi.morvik.fx;

import android.graphics.Bitmap;
import android.graphics.drawable.Drawable;
import com.korvi.morvik.NativeLibrary;

/**
 * Makes images, so that equal pictures share one texture. Any thread may call, and does the decoding and copying
 * itself. A source that is null or cannot be read gives null.
 *
 * <p>An image keeps the size of its source. One that is shown much smaller sparkles when it moves, so decode a photo to
 * about the size at which it will be seen, and turn it as {@link com.korvi.morvik.tilano.BitmapLoader#GetFileRotation}
 * says. One that is given by its path is turned already, but not made smaller.
 */
public final class FxImageManager {
    static {
        NativeLibrary.load();
    }

    private FxImageManager() {}

    /** The pixels are copied. */
    public static native FxImage createImage(Bitmap bitmap);

    public static native FxImage createImage(Drawable drawable);

    /** While the image lives, the file is not read again. */
    public static native FxImage createImage(String path);

    /** One element for each source, like the next two. */
    public static native FxImage[] createImageFromBitmaps(Bitmap[] bitmaps);

    public static native FxImage[] createImageFromDrawables(Drawable[] drawables);

    public static native FxImage[] createImageFromPaths(String[] paths);

    /** How many different images are alive. */
    public static native int getHashSize();
}
