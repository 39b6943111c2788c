package com.korvi.brevan.engine;

import com.korvi.brevan.Beat;
import com.korvi.brevan.IMusicItem;

/** A track as the engine has it: one of the catalogue, or of the application's. A generator takes it as its music. */
public final class MusicItemWrapper extends ZarvoBaseWrapper implements IMusicItem {
    private MusicItemWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Asks the item each time it is asked itself. */
    public static native MusicItemWrapper New(IMusicItem item);

    @Override
    public String getFilename() {
        return nativeGetFilename();
    }

    @Override
    public int getStartTimeMs() {
        return nativeGetStartTimeMs();
    }

    @Override
    public int getEndTimeMs() {
        return nativeGetEndTimeMs();
    }

    @Override
    public Beat[] getBeats() {
        return nativeGetBeats();
    }

    @Override
    public String getId() {
        return nativeGetId();
    }

    @Override
    public String getTitle() {
        return nativeGetTitle();
    }

    @Override
    public int[] getGenres() {
        return nativeGetGenres();
    }

    private native String nativeGetFilename();

    private native int nativeGetStartTimeMs();

    private native int nativeGetEndTimeMs();

    private native Beat[] nativeGetBeats();

    private native String nativeGetId();

    private native String nativeGetTitle();

    private native int[] nativeGetGenres();
}
