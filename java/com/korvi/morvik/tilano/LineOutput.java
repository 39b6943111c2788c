package com.korvi.morvik.tilano;

import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.ArrayDeque;
import java.util.Arrays;
import java.util.Deque;
import java.util.function.LongSupplier;
import javax.sound.sampled.AudioFormat;
import javax.sound.sampled.AudioSystem;
import javax.sound.sampled.LineUnavailableException;
import javax.sound.sampled.SourceDataLine;

/**
 * Plays through the machine's sound system. The engine writes up to a second ahead, while a fade must be heard at once:
 * so the sound waits here, and a thread gives it its volume on the way into a short line.
 */
final class LineOutput implements AudioOutput {
    private static final int LINE_MILLISECONDS = 120;

    private final SourceDataLine mLine;
    private final AudioFormat mFormat;
    private final ClockedOutput mClock; // plays along in silence
    private final Deque<float[]> mQueue = new ArrayDeque<>();
    private int mQueuedValues;
    private int mValuesToSkip;
    private double mSkippedSeconds;
    private long mSentBytes; // only the feeder uses it
    private long mBytesOfLostLines;
    private boolean mIsPlaying;
    private boolean mIsClosed;
    private volatile boolean mWasRefused; // by the line, with no pause since
    private volatile float mVolume = 1;

    /** Takes over an open line of 16-bit little-endian values. */
    LineOutput(SourceDataLine line, LongSupplier nanoClock) {
        mLine = line;
        mFormat = line.getFormat();
        mClock = new ClockedOutput((int) mFormat.getSampleRate(), mFormat.getChannels(), nanoClock);
        Thread feeder = new Thread(this::feed, "AudioDevice");
        feeder.setDaemon(true);
        feeder.start();
    }

    /** Null where there is no line to be had. */
    static LineOutput open(int sampleRate, int channelCount) {
        AudioFormat format = new AudioFormat(sampleRate, Short.SIZE, channelCount, true, false);
        try {
            SourceDataLine line = AudioSystem.getSourceDataLine(format);
            openLine(line, format);
            return new LineOutput(line, System::nanoTime);
        } catch (LineUnavailableException | IllegalArgumentException | SecurityException noSound) {
            return null;
        }
    }

    private static void openLine(SourceDataLine line, AudioFormat format) throws LineUnavailableException {
        line.open(format, (int) format.getSampleRate() * LINE_MILLISECONDS / 1000 * format.getFrameSize());
    }

    @Override
    public synchronized void write(float[] values) {
        mQueue.add(values);
        mQueuedValues += values.length;
        notifyAll();
    }

    @Override
    public synchronized void play() {
        mLine.start();
        mClock.play();
        mIsPlaying = true;
        notifyAll();
    }

    @Override
    public synchronized void pause() {
        mIsPlaying = false;
        mWasRefused = false;
        mClock.pause();
        mLine.stop();
    }

    @Override
    public void setVolume(float volume) {
        mVolume = volume;
    }

    @Override
    public synchronized void skip(double seconds) {
        mValuesToSkip += (int) Math.round(seconds * mFormat.getSampleRate()) * mFormat.getChannels();
        mSkippedSeconds += seconds;
    }

    @Override
    public synchronized double position() {
        long taken = mBytesOfLostLines / mFormat.getFrameSize() + mLine.getLongFramePosition();
        return mClock.positionBeside(taken / (double) mFormat.getSampleRate()) + mSkippedSeconds;
    }

    /** The feeder closes the line, which can take a while. */
    @Override
    public synchronized void close() {
        pause();
        mIsClosed = true;
        notifyAll();
    }

    private void feed() {
        try (mLine) {
            float gain = Float.NaN;
            for (float[] values = take(); values != null; values = take()) {
                float volume = mVolume;
                mClock.write(values);
                send(toBytes(values, Float.isNaN(gain) ? volume : gain, volume));
                gain = volume;
            }
        } catch (InterruptedException ending) {
            Thread.currentThread().interrupt();
        }
    }

    /** Null once it is closed. */
    private synchronized float[] take() throws InterruptedException {
        while (!mIsClosed && (!mIsPlaying || mQueue.isEmpty())) {
            wait();
        }
        return mIsClosed ? null : next();
    }

    /** What is to be skipped waits until the sound behind it has come, and then fades into that. */
    private float[] next() {
        int length = mQueue.element().length;
        if (mValuesToSkip == 0 || mQueuedValues < mValuesToSkip + length) {
            return dequeue(length);
        }
        float[] skipped = dequeue(mValuesToSkip);
        float[] values = dequeue(length);
        int fade = Math.min(skipped.length, length);
        for (int i = 0; i < fade; i++) {
            values[i] = skipped[i] + (values[i] - skipped[i]) * i / fade;
        }
        mValuesToSkip = 0;
        return values;
    }

    private float[] dequeue(int count) {
        float[] values = new float[count];
        for (int filled = 0; filled < count; ) {
            float[] block = mQueue.remove();
            int used = Math.min(block.length, count - filled);
            System.arraycopy(block, 0, values, filled, used);
            filled += used;
            if (used < block.length) {
                mQueue.addFirst(Arrays.copyOfRange(block, used, block.length));
            }
        }
        mQueuedValues -= count;
        return values;
    }

    /** False once it is closed. */
    private synchronized boolean awaitPlaying() throws InterruptedException {
        while (!mIsClosed && !mIsPlaying) {
            wait();
        }
        return !mIsClosed;
    }

    /** A pause cuts a write short, and the rest follows after it. */
    private void send(byte[] bytes) throws InterruptedException {
        for (int sent = 0; sent < bytes.length && awaitPlaying(); ) {
            int count = mLine.write(bytes, sent, bytes.length - sent);
            sent += count;
            mSentBytes += count;
            if (count == 0) {
                awaitChange(); // a line whose device or server is gone takes nothing, and does not wait either
                if (mWasRefused) {
                    reopenLine();
                }
            }
            mWasRefused = count == 0;
        }
    }

    private synchronized void awaitChange() throws InterruptedException {
        wait(LINE_MILLISECONDS);
    }

    /** What the line still held counts as played. As long as there is none to be had, it stays closed. */
    private void reopenLine() {
        synchronized (this) {
            mLine.close();
            mBytesOfLostLines = mSentBytes;
        }
        try {
            openLine(mLine, mFormat);
        } catch (LineUnavailableException stillGone) {
            return;
        }
        synchronized (this) {
            if (mIsPlaying) {
                mLine.start();
            }
        }
    }

    /** The gain glides across the block, because a step would click. */
    private static byte[] toBytes(float[] values, float firstGain, float lastGain) {
        ByteBuffer bytes = ByteBuffer.allocate(values.length * Short.BYTES).order(ByteOrder.LITTLE_ENDIAN);
        for (int i = 0; i < values.length; i++) {
            float gain = firstGain + (lastGain - firstGain) * i / values.length;
            bytes.putShort((short) (Math.max(-1, Math.min(1, values[i] * gain)) * Short.MAX_VALUE));
        }
        return bytes.array();
    }
}
