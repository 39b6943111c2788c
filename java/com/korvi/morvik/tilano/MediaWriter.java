package com.korvi.morvik.tilano;

import android.view.Surface;
import java.io.IOException;

/**
 * Writes an MP4 film, H.264 with AAC, from the frames of a surface and the mixed sound of audio tracks. A frame's time
 * stamp gives its place in the film. Any thread may use it; failures are logged.
 */
public final class MediaWriter {
    /** The engine makes it without a constructor, so no field may have a default. */
    public static final class EncoderSettings {
        /** Both even. */
        public int width, height;
        /** In bits a second. */
        public int videoBitrate, audioBitrate;
        public int fps;
        /** In seconds; 0, or more than 2, means 2. */
        public int keyFrameInterval;
        /** The engine sets them, and this writer has no use for them. */
        public int bitmapStart, bitmapCount;
    }

    private static final double FAILED = -1;

    private volatile OpenFilm mFilm;

    /** Begins the film beside its file. Nothing appears under that name before {@link #release}. */
    public boolean open(String path, EncoderSettings settings) {
        if (mFilm != null) {
            return false;
        }
        mFilm = OpenFilm.open(path, settings);
        return mFilm != null;
    }

    /** Null unless the film is open. Its producer is held up while the encoder is a few frames behind. */
    public Surface getSurface() {
        OpenFilm film = mFilm;
        return film == null ? null : film.surface();
    }

    /**
     * For {@link MediaReaderTrack#AUDIO}, mixes and encodes the next piece of sound, which is silence where no track is
     * attached. Pictures are encoded as they arrive.
     *
     * @return the seconds of that track which the film has taken; negative after a failure
     */
    public double processTrack(int track) {
        OpenFilm film = mFilm;
        if (film == null) {
            return FAILED;
        }
        return track == MediaReaderTrack.VIDEO ? film.videoTime() : film.encodeAudio();
    }

    /** The track sounds from the next frame on; nobody else may decode it. Null unless it is an audio track. */
    public AudioMixer attachAudioSource(MediaReaderTrack track) {
        OpenFilm film = mFilm;
        return film == null ? null : film.attach(track);
    }

    /** The track sounds up to the next frame. Null does nothing. */
    public void detachAudioSource(AudioMixer mixer) {
        if (mixer != null) {
            mixer.detach();
        }
    }

    /**
     * Completes the film, or deletes it. Unless it is completed, an older file of that name is as it was.
     *
     * @throws IOException when the film was to be completed and could not be
     */
    public void release(boolean cancel) throws IOException {
        OpenFilm film = mFilm;
        mFilm = null;
        if (cancel) {
            if (film != null) {
                film.abandon();
            }
        } else if (film == null || !film.finish()) {
            throw new IOException("The film could not be completed");
        }
    }
}
