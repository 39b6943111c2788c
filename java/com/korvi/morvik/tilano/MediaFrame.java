package com.korvi.morvik.tilano;

import android.graphics.SurfaceTexture;
import com.korvi.platform.NativeObject;

/** A decoded picture, whose pixels stay in native memory, or a block of sound. Times are in seconds. */
public final class MediaFrame extends NativeObject {
    private final SurfaceTexture mTarget;
    private final float[] mSound;
    private final float mTime;
    private final float mDuration;

    private MediaFrame(long pixels, SurfaceTexture target, float[] sound, double time, double duration) {
        super(pixels);
        mTarget = target;
        mSound = sound;
        mTime = (float) time;
        mDuration = (float) duration;
    }

    static MediaFrame ofPicture(long pixels, SurfaceTexture target, double time, double duration) {
        return new MediaFrame(pixels, target, null, time, duration);
    }

    static MediaFrame ofSound(float[] values, double time, double duration) {
        return new MediaFrame(0, null, values, time, duration);
    }

    public int getType() {
        return mSound == null ? MediaReaderTrack.VIDEO : MediaReaderTrack.AUDIO;
    }

    public float getPresentationTime() {
        return mTime;
    }

    public float getDuration() {
        return mDuration;
    }

    /**
     * Lets go of the picture. A second call does nothing.
     *
     * @param render first hands it to the reader's surface texture, whose next update latches it
     */
    public void release(boolean render) {
        if (render) {
            nativeShow(mTarget);
        }
        dispose();
    }

    /** The values of the channels in turns, from -1 to 1; null for a picture. */
    float[] sound() {
        return mSound;
    }

    private native void nativeShow(SurfaceTexture target);
}
