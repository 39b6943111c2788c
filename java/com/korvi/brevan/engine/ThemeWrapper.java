package com.korvi.brevan.engine;

/** The look of a highlight. It never changes; any thread may ask it. */
public final class ThemeWrapper extends ZarvoBaseWrapper {
    private ThemeWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Such as "brevan:theme:drift". */
    public String getUri() {
        return nativeGetUri();
    }

    public String getTitle() {
        return nativeGetTitle();
    }

    /** Null when it has no icon. */
    public String getIconFilename() {
        return nativeGetIconFilename();
    }

    /** The ids of its own music, then those of other tracks that suit it. */
    public String[] getRecommendedMusicUris() {
        return nativeGetRecommendedMusicUris();
    }

    private native String nativeGetUri();

    private native String nativeGetTitle();

    private native String nativeGetIconFilename();

    private native String[] nativeGetRecommendedMusicUris();
}
