package com.korvi.morvik.fx;

/**
 * Has controls glide to where a change has put them; timeline controls and scene containers make it. Until it is played
 * the controls show where they were.
 *
 * <p>It serves once: {@link #stop}, {@link #reset} and a play that ends at 0 or 1 finish it. Closing it does too, so
 * keep it open while it plays. Until then it keeps the controls alive, unless their scene is destroyed. Once finished
 * it does nothing, and says that it stands at 0, whichever end was reached. A reset, or a play back to 0, leaves a
 * scene where it came from. Any thread; {@link #play} and {@link #setPlaybackPercentage} wait.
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
