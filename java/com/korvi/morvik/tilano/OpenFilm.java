package com.korvi.morvik.tilano;

import android.view.Surface;
import com.korvi.platform.NativeObject;

/** The platform's writer behind a {@link MediaWriter} that has opened its file. */
final class OpenFilm extends NativeObject {
    private final Surface mSurface = nativeCreateSurface();

    private OpenFilm(long handle) {
        super(handle);
    }

    /** Null on failure. */
    static OpenFilm open(String path, MediaWriter.EncoderSettings settings) {
        long handle = nativeOpen(path, settings.width, settings.height, settings.fps, settings.videoBitrate,
                settings.audioBitrate, settings.keyFrameInterval);
        return handle == 0 ? null : new OpenFilm(handle);
    }

    Surface surface() {
        return mSurface;
    }

    native double videoTime();

    native double encodeAudio();

    AudioMixer attach(MediaReaderTrack track) {
        long handle = nativeAttach(track);
        return handle == 0 ? null : new AudioMixer(handle, this);
    }

    native void setVolume(AudioMixer mixer, float volume);

    native void detach(AudioMixer mixer);

    boolean finish() {
        boolean isWhole = nativeFinish();
        release();
        return isWhole;
    }

    void abandon() {
        nativeAbandon();
        release();
    }

    private void release() {
        mSurface.release();
        dispose();
    }

    private static native long nativeOpen(
            String path, int width, int height, int fps, int videoBitrate, int audioBitrate, int keyFrameInterval);

    private native Surface nativeCreateSurface();

    private native long nativeAttach(MediaReaderTrack track);

    private native boolean nativeFinish();

    private native void nativeAbandon();
}
