package com.korvi.morvik.fx.controls;

import android.graphics.Bitmap;
import android.graphics.PointF;
import android.graphics.Rect;
import android.graphics.drawable.Drawable;
import com.korvi.morvik.fx.FxImage;
import com.korvi.morvik.fx.FxTimelineControl;

/**
 * Shows an image in the place of a stub that the scene has, and plays the scene's markers for loading, success and
 * failure. The image is stretched to the stub's shape, unless the scene's file says otherwise. One that is null or
 * cannot be read brings the stub back with the marker of success: for that of failure, call {@link #setFailed}. To set
 * the same image again changes nothing.
 *
 * <p>Any thread may call it, and does the decoding and copying itself. The changes show a little later, in the order
 * of the calls.
 */
public class FxDynamicImage extends FxTimelineControl {
    protected FxDynamicImage(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Plays "unloaded_to_loading", and then repeats "loading_loop" until there is an image or a failure. */
    public native void setLoading();

    /** Plays "loading_to_failed". An image that is shown stays. */
    public native void setFailed();

    /** Shows the image, and plays "loading_to_loaded". */
    public native void setImage(FxImage image);

    /** The bitmap of a nine-patch stretches as one. */
    public native void setImage(Bitmap bitmap);

    /** A nine-patch stretches as one; any other drawable is drawn at its intrinsic size. */
    public native void setImage(Drawable drawable);

    /** A photo is turned upright, unlike a bitmap of it. */
    public void setImage(String path) {
        setImageNativeFromPath(0, path);
    }

    /** Does nothing: parts of images are not shown. */
    public native void setImageWithRange(FxImage image, Rect range);

    /** The size of the stub, whatever that of the image; zeros without a stub. Waits for the render thread. */
    @Override
    public native PointF getSize();

    private native void setImageNativeFromPath(int unused, String path);
}
