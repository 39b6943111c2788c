package com.korvi.morvik.tilano;

import com.korvi.platform.NativeObject;

/** One track's share of the sound of a {@link MediaWriter}. */
public final class AudioMixer extends NativeObject {
    private final OpenFilm mFilm;

    AudioMixer(long handle, OpenFilm film) {
        super(handle);
        mFilm = film;
    }

    /** A linear gain, from the next frame of the film on. */
    public void setVolume(float volume) {
        mFilm.setVolume(this, volume);
    }

    void detach() {
        mFilm.detach(this);
        dispose();
    }
}
