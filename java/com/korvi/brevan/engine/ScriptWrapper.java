package com.korvi.brevan.engine;

/** A generated highlight, ready to be played, exported or stored. Any thread may ask it. */
public final class ScriptWrapper extends ZarvoBaseWrapper {
    private ScriptWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** The length of the film. */
    public int getPlaybackTimeMs() {
        return nativeGetPlaybackTimeMs();
    }

    /** JSON text, which {@link GeneratorWrapper#initializeFromScript} reads. */
    public String serialize() {
        return nativeSerialize();
    }

    /** Null for a highlight without music. */
    public MusicItemWrapper getMusicItem() {
        return nativeGetMusicItem();
    }

    /** A selection is the part of one photo or video that the highlight shows. */
    public int getMediaItemContentSelectionCount() {
        return nativeGetMediaItemContentSelectionCount();
    }

    /** The id of its item; null past the end. */
    public String getMediaItemContentSelectionId(int index) {
        return nativeGetMediaItemContentSelectionId(index);
    }

    /** Inside its item; 0 past the end. */
    public int getMediaItemContentSelectionStartMs(int index) {
        return nativeGetMediaItemContentSelectionStartMs(index);
    }

    /** 0 for a photo, and past the end. */
    public int getMediaItemContentSelectionDurationMs(int index) {
        return nativeGetMediaItemContentSelectionDurationMs(index);
    }

    /**
     * Takes each item's trimmed offset off the positions inside that item, anew with every call. Not while the script
     * is being played or exported.
     */
    public void updateForTrimmedMedia() {
        nativeUpdateForTrimmedMedia();
    }

    private native int nativeGetPlaybackTimeMs();

    private native String nativeSerialize();

    private native MusicItemWrapper nativeGetMusicItem();

    private native int nativeGetMediaItemContentSelectionCount();

    private native String nativeGetMediaItemContentSelectionId(int index);

    private native int nativeGetMediaItemContentSelectionStartMs(int index);

    private native int nativeGetMediaItemContentSelectionDurationMs(int index);

    private native void nativeUpdateForTrimmedMedia();
}
