package com.korvi.morvik.fx;

/**
 * Says that what a timeline control played has come to an end of its range, or was stopped on the way.
 *
 * @param markerName empty when frames were played
 * @param mode a {@link PlaybackMode}
 * @param speed with which it goes on; negative is backwards
 * @param function the {@link Easing}
 * @param result {@link #COMPLETED} or {@link #STOPPED}
 */
public record FxPlaybackInfo(String markerName, int mode, float speed, int function, int result) {
    public static final int COMPLETED = 1;
    public static final int STOPPED = 2;
}
