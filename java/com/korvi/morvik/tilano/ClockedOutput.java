package com.korvi.morvik.tilano;

import java.util.function.LongSupplier;

/** For a machine without sound: takes it at the pace at which it would be played. */
final class ClockedOutput implements AudioOutput {
    private static final double NANOS_PER_SECOND = 1e9;

    private final double mValuesPerSecond;
    private final LongSupplier mNanoClock;
    private double mWritten;
    private double mPlayed;
    private boolean mIsPlaying;
    private long mLastNanos;

    ClockedOutput(int sampleRate, int channelCount, LongSupplier nanoClock) {
        mValuesPerSecond = (double) sampleRate * channelCount;
        mNanoClock = nanoClock;
    }

    @Override
    public synchronized void write(float[] values) {
        advance();
        mWritten += values.length / mValuesPerSecond;
    }

    @Override
    public synchronized void play() {
        advance();
        mIsPlaying = true;
    }

    @Override
    public synchronized void pause() {
        advance();
        mIsPlaying = false;
    }

    @Override
    public void setVolume(float volume) {}

    @Override
    public synchronized double position() {
        advance();
        return mPlayed;
    }

    @Override
    public void close() {
        pause();
    }

    private void advance() {
        long now = mNanoClock.getAsLong();
        if (mIsPlaying) {
            mPlayed = Math.min(mWritten, mPlayed + (now - mLastNanos) / NANOS_PER_SECOND);
        }
        mLastNanos = now;
    }
}
