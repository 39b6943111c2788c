package com.korvi.brevan.engine;

import com.korvi.brevan.IMediaItem;

/** A photo or a video as the engine has it: one of the application's, or a still that it took from a video. */
public final class MediaItemWrapper extends ZarvoBaseWrapper implements IMediaItem {
    private MediaItemWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    /** Asks the item each time it is asked itself. */
    public static native MediaItemWrapper New(IMediaItem item);

    /** The application's item; null for one of the engine's own. */
    public IMediaItem getJavaImpl() {
        return nativeGetJavaImpl();
    }

    @Override
    public int getMediaItemType() {
        return nativeGetMediaItemType();
    }

    @Override
    public int getMediaItemFormat() {
        return nativeGetMediaItemFormat();
    }

    @Override
    public String getFilename() {
        return nativeGetFilename();
    }

    @Override
    public int getDurationMs() {
        return nativeGetDurationMs();
    }

    @Override
    public String getId() {
        return nativeGetId();
    }

    @Override
    public int getTrimmedOffsetMs() {
        IMediaItem item = getJavaImpl();
        return item == null ? 0 : item.getTrimmedOffsetMs();
    }

    private native IMediaItem nativeGetJavaImpl();

    private native int nativeGetMediaItemType();

    private native int nativeGetMediaItemFormat();

    private native String nativeGetFilename();

    private native int nativeGetDurationMs();

    private native String nativeGetId();
}
