package com.korvi.morvik.fx;

/** What happens at the end of a range that is played. */
public final class PlaybackMode {
    /** Nothing: it plays on. */
    public static final int NOT_SET = -1;

    public static final int ONCE = 0;
    public static final int LOOP = 1;
    public static final int PING_PONG = 2;

    /** What an animation reports while it does not play. */
    public static final int STOPPED = 3;

    private PlaybackMode() {}
}
