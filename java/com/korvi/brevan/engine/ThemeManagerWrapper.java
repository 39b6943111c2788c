package com.korvi.brevan.engine;

/** The catalogue of the themes and the music of one content folder. It never changes; any thread may ask it. */
public final class ThemeManagerWrapper extends ZarvoBaseWrapper {
    private ThemeManagerWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Over the folder that holds "themes", "music" and "endplates". What cannot be read is logged and left out. */
    public static native ThemeManagerWrapper New(String path);

    public int getThemeCount() {
        return nativeGetThemeCount();
    }

    /** Null past the end. */
    public ThemeWrapper getTheme(int index) {
        return nativeGetTheme(index);
    }

    /** Null when no theme has that URI. */
    public ThemeWrapper findTheme(String uri) {
        return nativeFindTheme(uri);
    }

    public int getMusicCount() {
        return nativeGetMusicCount();
    }

    /** Null past the end. */
    public MusicItemWrapper getMusic(int index) {
        return nativeGetMusic(index);
    }

    /** Null when no track has that id. */
    public MusicItemWrapper getMusic(String id) {
        return nativeGetMusicURI(id);
    }

    public boolean hasMusic(String id) {
        return nativehasMusic(id);
    }

    private native int nativeGetThemeCount();

    private native ThemeWrapper nativeGetTheme(int index);

    private native ThemeWrapper nativeFindTheme(String uri);

    private native int nativeGetMusicCount();

    private native MusicItemWrapper nativeGetMusic(int index);

    private native MusicItemWrapper nativeGetMusicURI(String id);

    private native boolean nativehasMusic(String id);
}
