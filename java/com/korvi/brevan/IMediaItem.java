package com.korvi.brevan;

/**
 * A photo or a video. The engine keeps it, and asks it again and again, on any thread.
 *
 * <p>What it has to answer can be read from the file: a video's length and size with a {@link
 * com.korvi.morvik.tilano.MediaReader}, a photo's shape with {@link android.graphics.BitmapFactory}, which need not
 * decode it whole (see {@code inMaxPixels}), and whether the photo is stored on its side with {@link
 * com.korvi.morvik.tilano.BitmapLoader#GetFileRotation}.
 */
public interface IMediaItem {
    int TYPE_UNKNOWN = 0;
    int TYPE_PHOTO = 1;
    int TYPE_VIDEO = 2;

    int FORMAT_PORTRAIT = 0;
    int FORMAT_LANDSCAPE = 1;

    /** {@link #TYPE_PHOTO} or {@link #TYPE_VIDEO}. */
    int getMediaItemType();

    /**
     * {@link #FORMAT_PORTRAIT} or {@link #FORMAT_LANDSCAPE}, when it is held upright. The built-in themes show the
     * former whole, and crop the latter to fill the frame, which costs a panorama much.
     */
    int getMediaItemFormat();

    /** The path of the file, whatever its ending. */
    String getFilename();

    /**
     * Of a video; 0 for a photo. A video of 1800 to 4500 ms is shown for exactly this long, so the cuts after it stay
     * on the beat only if this is a whole number of beats. A shorter one is shown frozen, a longer one in part.
     */
    int getDurationMs();

    /** What scripts store; {@link IMarshallingCallbacks} turn it into the item again. */
    String getId();

    /** How much the application has cut off the start of the video since the script was made. */
    int getTrimmedOffsetMs();
}
