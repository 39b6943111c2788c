package com.korvi.brevan;

/** One beat of a track. */
public final class Beat {
    /** The kind that cuts belong on. */
    public static final int MAIN = 0;

    public static final int MINOR = 1;

    private final int mType;
    private final int mTimeMs;

    public Beat(int type, int timeMs) {
        mType = type;
        mTimeMs = timeMs;
    }

    /** {@link #MAIN} or {@link #MINOR}. */
    public int getType() {
        return mType;
    }

    /** From the start of the track. */
    public int getTimeMs() {
        return mTimeMs;
    }
}
