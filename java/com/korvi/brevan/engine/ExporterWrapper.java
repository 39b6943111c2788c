package com.korvi.brevan.engine;

import com.korvi.brevan.IExporterListener;

/**
 * Writes scripts to MP4 files of 1280 by 720, one at a time. While an export runs, the players of the process pause,
 * and other exports wait for their turn. Once the wrapper is closed, a running export goes on to its end; one that is
 * paused is cancelled, since nobody could resume it.
 */
public final class ExporterWrapper extends ZarvoBaseWrapper {
    private ExporterWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    public static native ExporterWrapper New();

    /** For one export: set it anew before each, and not while another runs, which would take it for its own. */
    public void setExporterListener(IExporterListener listener) {
        nativeSetExporterListener(listener);
    }

    /**
     * Runs the whole export on the calling thread, which must not be in a player's callback. The listener hears how it
     * ended. The picture gets 10 Mbit/s in high quality, and otherwise 3.
     *
     * @throws IllegalStateException while this exporter is at another export
     */
    public void startExport(ScriptWrapper script, boolean highQuality, String path) {
        nativeStartExport(script, highQuality, path);
    }

    /**
     * Returns at once; the export pauses after its current frame, and players may play meanwhile. Any thread may call
     * this, {@link #resumeExport} and {@link #cancelExport}, once the export has started.
     */
    public void pauseExport() {
        nativePauseExport();
    }

    public void resumeExport() {
        nativeResumeExport();
    }

    /**
     * Returns at once. The export ends with {@link IExporterListener#ERROR_CANCELLED}, also when it is paused, but not
     * before a photo that is being read has been read.
     */
    public void cancelExport() {
        nativeCancelExport();
    }

    private native void nativeSetExporterListener(IExporterListener listener);

    private native void nativeStartExport(ScriptWrapper script, boolean highQuality, String path);

    private native void nativePauseExport();

    private native void nativeResumeExport();

    private native void nativeCancelExport();
}
