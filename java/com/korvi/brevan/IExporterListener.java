package com.korvi.brevan;

/**
 * Hears how an export goes. Every export ends in exactly one of {@link #onExportComplete} and {@link #onError}.
 * Progress comes on the render thread, all else on the thread that started the export. The export stands still during
 * each call: a listener must not wait for its end, not even through {@link System#exit} and a shutdown hook.
 */
public interface IExporterListener {
    int ERROR_CANCELLED = 3;
    /** The theme, a photo, a video or the music did not load, a video broke off, or the file could not be written. */
    int ERROR_PLAYBACK = 4;

    /** From now on the export can be paused and cancelled. One that cannot start goes straight to {@link #onError}. */
    default void onExportStarted(String path) {}

    default void onExportPaused() {}

    default void onExportResumed() {}

    /** From 0 to 100; it never goes back. */
    default void onProgressUpdate(float percentage) {}

    /** The file is whole. */
    void onExportComplete();

    /** There is no new file, and an older one of that name is as it was. */
    void onError(int error, String message);
}
