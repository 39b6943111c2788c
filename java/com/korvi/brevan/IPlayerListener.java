package com.korvi.brevan;

/**
 * Hears what a player does. It is called on the render thread, or, of a delay that is under way when it is set, on the
 * thread that sets it. So it should be brief, and never wait for a thread that may be calling the engine. It may call
 * the player, and close it.
 */
public interface IPlayerListener {
    default void onPlaybackStarted() {}

    /** After each frame while the film plays, and with 0 when it stops. A seek of a paused one tells no time. */
    default void onTimeUpdate(long timeMs) {}

    /** The film stands still, because a photo or a video is late or because an export runs. */
    default void onPlaybackDelay() {}

    /** The wait is over. After an export the player is paused until it is started. */
    default void onPlaybackDelayResolved() {}

    /** The script has played to its end. */
    default void onComplete() {}

    /**
     * There is nothing to play: no script is set, or its theme does not load. A photo or a video that cannot be loaded
     * is only left out of what is shown.
     */
    default void onError(String message) {}
}
