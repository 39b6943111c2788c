package com.korvi.morvik.fx;

/**
 * Has controls glide to where a change puts them; timeline controls and scene containers make it. Until it is played
 * the controls show where they were.
 *
 * <p>Where they belong depends on where it is heading, not on how far it has come: a play back to 0 takes the change
 * back at once, one to 1 makes it anew, and only what is seen takes its time. A play that ends in between, a loop, a
 * ping-pong and {@link #setPlaybackPercentage} change nothing about it. Of several animations of a control the newest
 * decides; while it heads back to 0, the one before it does. A scene that was put elsewhere meanwhile stays there,
 * unless {@link #reset} takes it home.
 *
 * <p>{@link #stop}, {@link #reset} and a play that ends at 1 finish it. So does the end of its last wrapper, closed or
 * collected: keep one in a field while it plays. Each message brings another. Until it is finished it keeps the
 * controls alive, unless their scene is destroyed. Once finished it does nothing, and says that it stands at 0. One
 * that was played back to 0 does so as well, but can be played again. Any thread; {@link #play} and {@link
 * #setPlaybackPercentage} wait.
 */
public class FxControlsAnimation extends IFxAnimation {
    /** Has nothing to set: the library does not read it. */
    public static final class AnimationParameters {}

    protected FxControlsAnimation(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Always null: see {@link FxTimelineControl#createControlAnimation}. */
    public static native FxControlsAnimation createAnimation();

    /** Always false: the animations that the library hands out are begun already. */
    public native boolean beginAnimation(AnimationParameters parameters);
}
