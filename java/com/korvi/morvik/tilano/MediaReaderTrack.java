package com.korvi.morvik.tilano;

import android.graphics.SurfaceTexture;
import com.korvi.platform.NativeObject;
import java.util.Arrays;

/** The sound or the pictures of a {@link MediaReader}. One thread decodes; any may call the rest meanwhile. */
public final class MediaReaderTrack extends NativeObject {
    public static final int AUDIO = 0;
    public static final int VIDEO = 1;

    public static final int READY = 1;
    public static final int ACTIVE = 2;
    public static final int DONE = 3;
    public static final int ERROR = Integer.MAX_VALUE;

    // The platform converts all sound to these.
    private static final int SAMPLE_RATE = nativeSampleRate();
    private static final int CHANNEL_COUNT = nativeChannelCount();

    private static final int SAMPLES_PER_FRAME = 2048;
    private static final int MAX_OUTPUT_FRAMES = 4;

    private final int mType;
    private volatile SurfaceTexture mTarget;

    MediaReaderTrack(long handle, int type) {
        super(handle);
        mType = type;
    }

    public int getType() {
        return mType;
    }

    /** {@link #ACTIVE} from the reader's start until {@link #decodeFrame} has found nothing more. Never waits. */
    public native int getStatus();

    /** How many decoded frames may wait to be shown. */
    public int getMaxOutputFrames() {
        return MAX_OUTPUT_FRAMES;
    }

    public int getSampleRate() {
        return SAMPLE_RATE;
    }

    public int getChannelCount() {
        return CHANNEL_COUNT;
    }

    /** The next frame, which the caller must release; null unless the track is active. */
    public MediaFrame decodeFrame() {
        return mType == VIDEO ? decodePicture() : decodeSound();
    }

    /** Starts this track alone anew at that time, once {@link MediaReader#start} has started it. False on failure. */
    public native boolean start(float time);

    /** Gives back the decoder's memory and threads, until the next start. */
    public native void rest();

    /** Has {@link #decodeFrame} leave out pictures that are over by that time. Never waits. */
    public native void skipTo(float time);

    /** Ends the track, and cuts short its decoding. A second call does nothing. */
    public void release() {
        nativeClose();
        dispose();
    }

    void setTarget(SurfaceTexture target) {
        mTarget = target;
    }

    private MediaFrame decodePicture() {
        double[] timing = new double[2];
        long pixels = nativeReadPicture(timing);
        return pixels == 0 ? null : MediaFrame.ofPicture(pixels, mTarget, timing[0], timing[1]);
    }

    private MediaFrame decodeSound() {
        double time = nativePosition();
        float[] values = new float[SAMPLES_PER_FRAME * CHANNEL_COUNT];
        int count = nativeReadSound(values);
        double duration = (double) count / CHANNEL_COUNT / SAMPLE_RATE;
        return count == 0 ? null : MediaFrame.ofSound(Arrays.copyOf(values, count), time, duration);
    }

    /** Returns the handle of the pixels, or 0, and fills in their time and duration. */
    private native long nativeReadPicture(double[] timing);

    private static native int nativeSampleRate();

    private static native int nativeChannelCount();

    private native double nativePosition();

    private native int nativeReadSound(float[] values);

    private native void nativeClose();
}
