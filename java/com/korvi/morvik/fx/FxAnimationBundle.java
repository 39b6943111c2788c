package com.korvi.morvik.fx;

/**
 * Plays several animations as one. Its duration, its percentage and the messages of a play are those of its longest
 * member, with which it ends; pause, proceed, stop and reset add a message of its own. Delays do not count: a shorter
 * member that starts late may go on after the end. A member leaves it when its scene ends, and the last one ends the
 * bundle: for other animations, create another. Any thread; {@link #play} waits.
 */
public class FxAnimationBundle extends IFxAnimation {
    /** The member counts, but is neither played nor positioned. */
    public static final int NONE = -1;

    /** The member runs at its own pace. Played once, it plays whole, whatever part of it is given. */
    public static final int KEEP_DURATION = 0;

    /** The member is spread over the whole bundle. */
    public static final int STRETCH = 1;

    protected FxAnimationBundle(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    public static native FxAnimationBundle createAnimationBundle();

    /**
     * Adds the part of an animation between {@code start} and {@code end}, whose order does not count: it turns nothing
     * round. Nothing is added for null, for a bundle, or for an animation that drives a node which a member drives
     * already. An unknown mode throws an {@link IllegalArgumentException}, and is taken as {@link #NONE} or
     * {@link PlaybackMode#NOT_SET}.
     *
     * @param addMode {@link #KEEP_DURATION}, {@link #STRETCH} or {@link #NONE}
     * @param delay the seconds that the member waits whenever the bundle is played, and a marker before each pass
     * @param playMode the member's {@link PlaybackMode} when the bundle is played with {@link PlaybackMode#NOT_SET}
     */
    public native void addAnimation(
            IFxAnimation animation, int addMode, float start, float end, float delay, int playMode);
}
