package com.korvi.morvik.fx;

/**
 * Plays one marker of a timeline control: 0 is the marker's first frame and 1 its last. Beyond them, where some easings
 * swing, lie the frames beside the marker. Over a marker that is not there it plays nothing.
 *
 * <p>A control plays one thing at a time. {@link #play} stops that first, be it this animation or another, which tells
 * of a pause. {@link #proceed}, {@link #stop} and {@link #reset} do nothing while the control is in no view.
 */
public class FxTimelineAnimation extends IFxAnimation {
    protected FxTimelineAnimation(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Null when the control is null or gone. The letter case of the name does not matter. Any thread. */
    public static native FxTimelineAnimation createAnimation(FxTimelineControl control, String markerName);
}
