package com.korvi.morvik.fx;

/**
 * Says that an animation has started, stopped or turned at an end of its range.
 *
 * @param animation a wrapper of its own, which holds the animation until it is closed, disposed of or collected
 * @param value the speed; negative is backwards, except when a play starts, which tells it as it was asked for
 * @param playMode a {@link PlaybackMode}
 * @param function the {@link Easing}
 * @param action what has caused it: {@link #NONE} for a play, {@link #STOP} also when the end was reached
 */
public record FxAnimationPlaybackInfo(IFxAnimation animation, float value, int playMode, int function, int action) {
    public static final int NONE = -1;
    public static final int PAUSE = 0;
    public static final int RESET = 1;
    public static final int STOP = 2;
    public static final int PROCEED = 3;
}
