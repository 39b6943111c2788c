package com.korvi.morvik.fx;

import android.graphics.Bitmap;
import android.graphics.Rect;

/**
 * A control whose node is a timeline, which stands still until it is asked to play.
 *
 * <p>Any thread may call it. Requests return at once and run on the render thread in the order they were made; queries
 * wait for them. A number that is no {@link PlaybackMode} or {@link Easing} throws an {@link IllegalArgumentException},
 * and is played as {@link PlaybackMode#NOT_SET} or {@link Easing#LINEAR}.
 */
public class FxTimelineControl extends FxNodeControl {
    /** As a start or an end: wherever the timeline stands when the request runs. */
    public static final int CURRENT_FRAME = -1;

    protected FxTimelineControl(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * Stops what is playing and plays from one frame to another, which may lie before it.
     *
     * @param speed 1 is the timeline's own rate; the sign does not count. Sound keeps its normal pace
     * @param notify whether {@link #getPlaybackCompleteSource} tells of each end of the range, and of a stop
     * @param delay the frames to wait before each pass through the range
     */
    public native void playFrames(int start, int end, int mode, float speed, boolean notify, int delay, int easing);

    /** As {@link #playFrames}, with a name for its messages to carry. */
    public native void playWithName(
            String name, int start, int end, int mode, float speed, boolean notify, int delay, int easing);

    /**
     * As {@link #playFrames} over a marker, backwards when the speed is negative. Nothing changes when there is no such
     * marker.
     */
    public native void playMarker(String name, int mode, float speed, boolean notify, int delay, int easing);

    public native void stop();

    /** Goes on with the last request from where the timeline stands. False while it is playing. */
    public native boolean continuePlay();

    /** Does not wait, and so knows nothing of the requests that have not run yet. */
    public native boolean isPlaying();

    public native float getFrame();

    /**
     * Takes the easing away, but does not stop. Outside the range that plays, {@link PlaybackMode#ONCE} jumps to its
     * last frame and ends, and a loop tells of an end with each frame until it is back. To seek anywhere, play the
     * whole timeline and then set the frame; after {@link #stop} or the end, go on with {@link #continuePlay}.
     */
    public native void setFrame(float frame);

    /** True stops the timeline and gives it its own clock; false has it follow its parent's. */
    public native void setAsync(boolean async);

    /**
     * Its listeners run on the render thread, and may call anything that does not wait for a frame. While a control
     * above this one is hidden or frozen, this one stands still, and tells of no end.
     */
    public native IMessageSource<FxPlaybackInfo> getPlaybackCompleteSource();

    /** The first marker of that name, in whatever letter case, or null. Does not wait. */
    public native Marker getMarker(String name);

    public native boolean containsMarker(String name);

    /** The same animation for the same spelling, or null when there is no such marker. */
    public native FxTimelineAnimation getTimelineAnimationByMarkerName(String name);

    /**
     * Jumps to the marker. The animation has the child controls glide to where that puts them, but only those that are
     * timeline controls themselves: texts and sprites are there at once.
     */
    public native FxControlsAnimation createControlAnimation(float seconds, String markerName);

    /**
     * Shows a picture of the timeline in its place, and keeps touches from it, until {@link #thaw}. A control that
     * glides goes on with its picture.
     */
    public void freeze(float pictureScale) {
        freezeNative(pictureScale);
    }

    /** Takes the picture of a frozen timeline again. */
    public native void pulseFreeze();

    /** With {@code keepResources}, the memory of the picture is kept for the next {@link #freeze}. */
    public native void thaw(boolean keepResources);

    /**
     * Waits until the picture that was last asked for has been taken; false when the time ran out. None is taken of a
     * timeline that was frozen already, or of a scene that lies directly in a view.
     */
    public native boolean waitForPendingFreezes(int milliseconds);

    /**
     * A picture of the timeline in the next frame, with all that is asked for until then, so await it before the next
     * change. Null when none could be taken. Whoever asks while one is pending gets that one. None comes before a view
     * has had a surface.
     *
     * <p>It is as large as the timeline in its parent, or as the area, times the scale. To recycle it frees its memory
     * at once, but need not be.
     *
     * @param area null or empty for the whole timeline
     */
    public FxFuture<Bitmap> getSnapshot(Rect area, float scale) {
        FxFuture<Bitmap> picture = new FxFuture<>();
        nativeGetSnapshot(picture, area, scale);
        return picture;
    }

    private native void freezeNative(float scale);

    private native void nativeGetSnapshot(FxFuture<Bitmap> future, Rect area, float scale);
}
