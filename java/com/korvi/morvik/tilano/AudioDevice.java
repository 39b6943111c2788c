package com.korvi.morvik.tilano;

import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.ArrayDeque;
import java.util.Arrays;
import java.util.Deque;
import java.util.concurrent.locks.Lock;
import java.util.concurrent.locks.ReentrantLock;
import java.util.function.Function;
import java.util.function.LongSupplier;
import javax.sound.sampled.AudioFormat;
import javax.sound.sampled.AudioSystem;
import javax.sound.sampled.LineUnavailableException;
import javax.sound.sampled.SourceDataLine;

/**
 * Plays the sound of one clip: aloud where the machine can, and otherwise in silence at the same pace. It starts paused.
 * Any thread may use it, and no call waits long unless the sound system hangs: a thread of its own takes a line there,
 * feeds it, and gives it back.
 *
 * <p>The engine writes up to a second ahead, while a fade must be heard at once: so the sound waits here, and gets its
 * volume on the way into a short line.
 */
public final class AudioDevice {
    private static final int LINE_MILLISECONDS = 120;

    /** Held while a device takes its line: the sound system opens one at a time, and whoever plays waits for it too. */
    private static final Lock TURN = new ReentrantLock();

    private final AudioFormat mFormat;
    private final Thread mFeeder;
    private final PlaybackClock mClock; // plays along in silence
    private final Deque<float[]> mQueue = new ArrayDeque<>();
    private SourceDataLine mLine; // null until it is open, and where there is none to be had
    private int mQueuedValues;
    private int mValuesToSkip;
    private double mSkippedSeconds;
    private long mSentBytes; // only the feeder uses it
    private long mBytesOfLostLines;
    private boolean mIsPlaying;
    private boolean mIsReleased;
    private volatile boolean mWasRefused; // by the line, with no pause since
    private volatile float mVolume = 1;

    public AudioDevice(int sampleRate, int channelCount) {
        this(
                new AudioFormat(sampleRate, Short.SIZE, channelCount, true, false),
                AudioDevice::findLine,
                System::nanoTime);
    }

    /** Of 16-bit little-endian values. */
    AudioDevice(AudioFormat format, Function<AudioFormat, SourceDataLine> findLine, LongSupplier nanoClock) {
        mFormat = format;
        mClock = new PlaybackClock((int) format.getSampleRate(), format.getChannels(), nanoClock);
        mFeeder = new Thread(() -> feed(findLine), "AudioDevice");
        mFeeder.setDaemon(true);
        mFeeder.start();
    }

    private static SourceDataLine findLine(AudioFormat format) {
        try {
            return AudioSystem.getSourceDataLine(format);
        } catch (LineUnavailableException | IllegalArgumentException | SecurityException noSound) {
            return null;
        }
    }

    /** Queues the frame's sound. The frame may be released afterwards. */
    public void write(MediaFrame frame) {
        if (frame.sound() != null) {
            write(frame.sound());
        }
    }

    /** Queues the values of the channels in turns, and keeps the array. */
    synchronized void write(float[] values) {
        mQueue.add(values);
        mQueuedValues += values.length;
        notifyAll();
    }

    public synchronized void play() {
        if (mLine != null) {
            mLine.start();
        }
        mClock.play();
        mIsPlaying = true;
        notifyAll();
    }

    public synchronized void pause() {
        mIsPlaying = false;
        mWasRefused = false;
        mClock.pause();
        if (mLine != null) {
            mLine.stop();
        }
    }

    /** A linear gain, also for what is queued already. */
    public void setVolume(float volume) {
        mVolume = volume;
    }

    /** Leaves out about that many seconds of the sound that comes next, without a click. They count as played. */
    public synchronized void skip(float seconds) {
        mValuesToSkip += Math.round(seconds * mFormat.getSampleRate()) * mFormat.getChannels();
        mSkippedSeconds += seconds;
    }

    /** The seconds that have been played. It stands still while the device is paused or has nothing to play. */
    public synchronized float getCurrentPosition() {
        return (float) (playedSeconds() + mSkippedSeconds);
    }

    private double playedSeconds() {
        if (mLine == null) {
            return mClock.position();
        }
        long taken = mBytesOfLostLines / mFormat.getFrameSize() + mLine.getLongFramePosition();
        return mClock.positionBeside(taken / (double) mFormat.getSampleRate());
    }

    /** The feeder closes the line, which can take a while. If it still waits to take one, it takes none. */
    public synchronized void release() {
        if (mIsPlaying) { // otherwise the line has stopped, and to ask it again waits for others that open
            pause();
        }
        mIsReleased = true;
        mFeeder.interrupt();
    }

    private void feed(Function<AudioFormat, SourceDataLine> findLine) {
        try (SourceDataLine line = takeLine(findLine)) {
            float gain = Float.NaN;
            for (float[] values = take(); values != null; values = take()) {
                float volume = mVolume;
                mClock.write(values);
                if (mLine != null) {
                    send(toBytes(values, Float.isNaN(gain) ? volume : gain, volume));
                }
                gain = volume;
            }
        } catch (InterruptedException ending) {
            Thread.currentThread().interrupt();
        }
    }

    /** Null where there is none. */
    private SourceDataLine takeLine(Function<AudioFormat, SourceDataLine> findLine) throws InterruptedException {
        TURN.lockInterruptibly();
        try {
            SourceDataLine line = findLine.apply(mFormat);
            if (line != null) {
                open(line);
            }
            return line;
        } finally {
            TURN.unlock();
        }
    }

    private void open(SourceDataLine line) {
        try {
            int frames = (int) mFormat.getSampleRate() * LINE_MILLISECONDS / 1000;
            line.open(mFormat, frames * mFormat.getFrameSize());
        } catch (LineUnavailableException | IllegalArgumentException | SecurityException noneLeft) {
            return;
        }
        synchronized (this) {
            mLine = line;
            if (mIsPlaying) {
                line.start();
            }
        }
    }

    /** Null once it is released. */
    private synchronized float[] take() throws InterruptedException {
        while (!mIsReleased && (!mIsPlaying || mQueue.isEmpty())) {
            wait();
        }
        return mIsReleased ? null : next();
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

    /** False once it is released. */
    private synchronized boolean awaitPlaying() throws InterruptedException {
        while (!mIsReleased && !mIsPlaying) {
            wait();
        }
        return !mIsReleased;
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
        open(mLine);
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
