package com.korvi.brevan.engine;

import com.korvi.brevan.IMarshallingCallbacks;
import com.korvi.brevan.IMediaItem;
import com.korvi.brevan.IMusicItem;

/** Keeps what a person has chosen for one highlight, and renders scripts from it. One thread at a time may call it. */
public final class GeneratorWrapper extends ZarvoBaseWrapper {
    private GeneratorWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /**
     * @throws IllegalArgumentException when the theme manager is null or closed
     * @throws IllegalStateException when the system has no random numbers to give, since no file can be opened
     */
    public static native GeneratorWrapper New(ThemeManagerWrapper themeManager);

    /**
     * In the order of the film. False, and nothing changes, for a null among them or more than {@link
     * #getMaxMediaListSize}.
     */
    public boolean setMediaList(IMediaItem[] items) {
        return nativeSetMediaList(items);
    }

    public MediaItemWrapper[] getMediaList() {
        return nativeGetMediaList();
    }

    public void clearMediaItemList() {
        nativeClearMediaItemList();
    }

    public int getMediaItemCount() {
        return nativeGetMediaItemCount();
    }

    /** Null past the end. */
    public MediaItemWrapper getMediaItem(int index) {
        return nativeGetMediaItem(index);
    }

    public int getMaxMediaListSize() {
        return nativeGetMaxMediaListSize();
    }

    /**
     * The first and the last are kept only in a list of three or more. Until the next {@link #setMediaList}, videos
     * start at random places.
     */
    public void shuffleMedia(boolean keepFirst, boolean keepLast) {
        nativeShuffleMedia(keepFirst, keepLast);
    }

    /** Videos play whole, and whatever would come after three minutes is left out. */
    public void setUseFullVideo(boolean useFullVideo) {
        nativeSetUseFullVideo(useFullVideo);
    }

    /**
     * A video that follows a video is announced by its first frame, which is written into that folder. Null turns this
     * off.
     */
    public void setEnableInsertVideoThumbnails(boolean enable, String folder) {
        nativeSetEnableInsertVideoThumbnails(enable, folder);
    }

    /** @throws IllegalArgumentException when the theme is null or closed */
    public void useTheme(ThemeWrapper theme) {
        nativeUseTheme(theme);
    }

    /** Goes on to another theme and returns its URI; null when there are no themes. */
    public String shuffleTheme() {
        return nativeShuffleTheme();
    }

    /**
     * It stays when the theme changes. Null gives a highlight without music. In every theme but "zero" the videos are
     * silent too, unless {@link #setMediaVolumePercentage} says otherwise.
     */
    public void setMusic(IMusicItem music) {
        nativeSetMusic(music);
    }

    /** Also gives the videos' volume back to the theme. */
    public void restoreDefaultThemeMusic() {
        nativeRestoreDefaultThemeMusic();
    }

    /** Of the videos' own sound, from 0 to 1. */
    public void setMediaVolumePercentage(float percentage) {
        nativeSetMediaVolumePercentage(percentage);
    }

    /** It is stored with the script, and no theme shows it. */
    public void setTitle(String title) {
        nativeSetTitle(title);
    }

    /** Waits for the render thread. Null on failure. Each call gives another script. */
    public ScriptWrapper renderToScript() {
        return nativeRenderToScript();
    }

    /**
     * Reads a stored script, and takes its theme, music, media, title and volume over. Null when it cannot be read.
     * Before another render, call {@link #setUseFullVideo}, {@link #setEnableInsertVideoThumbnails} and, for no music,
     * {@link #setMusic} anew.
     */
    public ScriptWrapper initializeFromScript(String scriptJson, IMarshallingCallbacks callbacks) {
        return nativeInitializeFromScript(scriptJson, callbacks);
    }

    /**
     * The choices as JSON text, which only {@code RestoreGenerator} in C++ reads: to keep a project, store {@link
     * ScriptWrapper#serialize}.
     */
    public String serialize() {
        return nativeSerialize();
    }

    private native boolean nativeSetMediaList(IMediaItem[] items);

    private native MediaItemWrapper[] nativeGetMediaList();

    private native void nativeClearMediaItemList();

    private native int nativeGetMediaItemCount();

    private native MediaItemWrapper nativeGetMediaItem(int index);

    private native int nativeGetMaxMediaListSize();

    private native void nativeShuffleMedia(boolean keepFirst, boolean keepLast);

    private native void nativeSetUseFullVideo(boolean useFullVideo);

    private native void nativeSetEnableInsertVideoThumbnails(boolean enable, String folder);

    private native void nativeUseTheme(ThemeWrapper theme);

    private native String nativeShuffleTheme();

    private native void nativeSetMusic(IMusicItem music);

    private native void nativeRestoreDefaultThemeMusic();

    private native void nativeSetMediaVolumePercentage(float percentage);

    private native void nativeSetTitle(String title);

    private native ScriptWrapper nativeRenderToScript();

    private native ScriptWrapper nativeInitializeFromScript(String scriptJson, IMarshallingCallbacks callbacks);

    private native String nativeSerialize();
}
