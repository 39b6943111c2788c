package com.korvi.morvik.fx;

/**
 * Anything that plays from 0, its beginning, to 1, its end, and tells when it starts, stops and turns.
 *
 * <p>Any thread may call it. Requests run on the render thread in the order they were made, together with those to
 * timeline controls; queries wait for them. Listeners run there too, and may call anything that does not wait for a
 * frame. Keep a wrapper open while it plays: an animation that nobody holds may end unheard. Once its scene has ended
 * it does nothing.
 */
public abstract class IFxAnimation extends FxBase {
    /**
     * As a start or an end: wherever the animation stands when the request runs. For a marker whose timeline stands
     * outside it, that is the share of the whole timeline.
     */
    public static final float CURRENT_PLAYBACK_PERCENTAGE = -1;

    protected IFxAnimation(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * Plays from one position to another, which may lie before it, and eases on that way. A number that is no
     * {@link PlaybackMode} or {@link Easing} throws an {@link IllegalArgumentException}, and is played as
     * {@link PlaybackMode#NOT_SET} or {@link Easing#LINEAR}.
     *
     * @param speed 1 is the animation's own pace; the sign does not count
     */
    public native void play(float start, float end, float speed, int mode, int easing);

    public native void pause();

    /** Goes on after a pause. */
    public native void proceed();

    /** Stops at the end. */
    public native void stop();

    /** Stops at the beginning. */
    public native void reset();

    /**
     * Always true.
     *
     * @deprecated an old name of {@link #stop}
     */
    @Deprecated
    public native boolean complete();

    /** Also stops; what was playing can {@link #proceed} from there. */
    public native void setPlaybackPercentage(float percentage);

    public native float getPlaybackPercentage();

    public native String getName();

    /** Tells of each play and proceed. */
    public native IMessageSource<FxAnimationPlaybackInfo> getStartPlayEventSource();

    /**
     * Tells of each pause, stop and reset, some of them twice, and of the end of what is played once. When a marker's
     * loop or ping-pong ends otherwise, as by {@link #setPlaybackPercentage}, {@link FxTimelineControl#stop} or another
     * play, only {@link #getPingPongLoopedEventSource} tells.
     */
    public native IMessageSource<FxAnimationPlaybackInfo> getStopPlayEventSource();

    /** Tells of each turn of a loop or a ping-pong, and of a pause when a marker's loop or ping-pong ends. */
    public native IMessageSource<FxAnimationPlaybackInfo> getPingPongLoopedEventSource();
}
