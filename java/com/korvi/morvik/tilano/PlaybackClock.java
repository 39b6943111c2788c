package com.korvi.morvik.tilano;

import java.util.function.LongSupplier;

/**
 * Takes sound at the pace at which it is played: in place of a line, on a machine without one, or beside it, to tell
 * what is heard. It starts paused. Any thread may use it.
 */
final class PlaybackClock {
    private static final double NANOS_PER_SECOND = 1e9;

    /** A line tells its position in steps of up to this. */
    private static final double LINE_STEP_SECONDS = 0.025;

    /** How long it takes to agree with a line: while a buffer fills, what that tells counts for little. */
    private static final double CORRECTION_SECONDS = 1;

    private final double mValuesPerSecond;
    private final LongSupplier mNanoClock;
    private double mWritten;
    private double mPlayed;
    private boolean mIsPlaying;
    private long mLastNanos;

    PlaybackClock(int sampleRate, int channelCount, LongSupplier nanoClock) {
        mValuesPerSecond = (double) sampleRate * channelCount;
        mNanoClock = nanoClock;
    }

    synchronized void write(float[] values) {
        advance();
        mWritten += values.length / mValuesPerSecond;
    }

    synchronized void play() {
        advance();
        mIsPlaying = true;
    }

    synchronized void pause() {
        advance();
        mIsPlaying = false;
    }

    /** The seconds that have been played. */
    synchronized double position() {
        advance();
        return mPlayed;
    }

    /**
     * The position of a line that is written the same sound. It tells what the sound system has taken, which at first
     * may be a whole buffer at once. So the clock goes on from the first sound, and the line only corrects it.
     */
    synchronized double positionBeside(double linePosition) {
        double share = Math.min(1, advance() / CORRECTION_SECONDS);
        double latest = linePosition > 0 ? linePosition + LINE_STEP_SECONDS : 0;
        mPlayed = Math.min(latest, mPlayed + (linePosition - mPlayed) * share);
        return mPlayed;
    }

    /** Returns the seconds for which it has been playing since the last call. */
    private double advance() {
        long now = mNanoClock.getAsLong();
        double elapsed = mIsPlaying ? (now - mLastNanos) / NANOS_PER_SECOND : 0;
        mPlayed = Math.min(mWritten, mPlayed + elapsed);
        mLastNanos = now;
        return elapsed;
    }
}
