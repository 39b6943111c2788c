package com.korvi.brevan.engine;

import android.content.Context;
import android.view.Surface;
import com.korvi.brevan.IPlayerListener;
import com.korvi.brevan.ISnapshotCallback;

/**
 * Plays a script on a surface. Any thread may call it. Transport, new surfaces and snapshots return at once and happen
 * in order; the other setters wait for the render thread.
 *
 * <p>Keep the wrapper in a field while the film plays, or garbage collection closes it. Once it is closed, its listener
 * hears at most the call that was on its way, and the film soon ends. To wait until it is off the surface, call {@link
 * #clearSurface} first.
 */
public final class PlayerWrapper extends ZarvoBaseWrapper {
    public static final int FORMAT_RGB565 = 0;
    public static final int FORMAT_RGB888 = 1;

    private PlayerWrapper(int index, int code, boolean strong) {
        super(index, code, strong);
    }

    public static native PlayerWrapper New();

    /** Stops playback. Null takes the listener away. */
    public void setPlayerListener(IPlayerListener listener) {
        nativeSetPlayerListener(listener);
    }

    /**
     * Stops playback, and returns when the script is ready to play. Another player that has the script loses it.
     *
     * @throws IllegalArgumentException when the script is null or closed
     */
    public void setScript(ScriptWrapper script) {
        nativeSetScript(script);
    }

    /**
     * Gives the whole library the application's settings and resources. The packages of {@link
     * BrevanSession#setPackageResourcePath} are forgotten, for the application's own scenes too.
     */
    public void setJavaContext(Context context) {
        nativeSetJavaContext(context);
    }

    /** The folder in which compiled shaders are kept. Set it before the first surface. */
    public void setDeviceCachePath(String path) {
        nativeSetDeviceCachePath(path);
    }

    /**
     * Shows the film on the surface of a {@link com.korvi.platform.Screen}. The format is one of the FORMAT constants.
     * Themes are made for a width and height of 16 to 9.
     */
    public void setSurface(Surface surface, int format, int width, int height) {
        nativeSetSurface(surface, format, width, height);
    }

    /** For a player that only gives snapshots. */
    public void setOffscreenSurface(int format, int width, int height) {
        nativeSetOffscreenSurface(format, width, height);
    }

    /** Nothing is drawn into the surface once this has returned. A playing film waits, silent, for its next surface. */
    public void clearSurface() {
        nativeClearSurface();
    }

    /**
     * Until the render thread has been through a frame. That may still be one from before a seek; a snapshot comes after
     * the seeks that were asked for before it.
     */
    public void waitRendering() {
        nativeWaitRendering();
    }

    /**
     * A picture of the film, without the end plate. The callback gets null before the first start, while another
     * request is pending, or while an export runs.
     */
    public void getSnapshotAsync(ISnapshotCallback callback) {
        nativeGetSnapshotAsync(callback);
    }

    /** From where it was paused or sought to; from the start if it was neither, or stands at the end. */
    public void startPlayback() {
        nativeStartPlayback();
    }

    public void pausePlayback() {
        nativePausePlayback();
    }

    /** Goes back to the start, and shows nothing until it is started or sought. */
    public void stopPlayback() {
        nativeStopPlayback();
    }

    /**
     * A player that is not playing shows the picture at that time, if it has ever been started. Of seeks that come
     * faster than it can follow, it goes to the newest. A time past the end, or a negative one, completes the film.
     */
    public void seekToTimeMs(int timeMs) {
        nativeSeekToTimeMs(timeMs);
    }

    public void mutePlayback() {
        nativeMutePlayback();
    }

    public void unmutePlayback() {
        nativeUnmutePlayback();
    }

    /** Does not wait. */
    public long getCurrentPlaybackPositionMs() {
        return nativeGetCurrentPlaybackPositionMs();
    }

    /** The length of the script; 0 without one. Does not wait. */
    public long getPlaybackTimeMs() {
        return nativeGetPlaybackTimeMs();
    }

    private native void nativeSetPlayerListener(IPlayerListener listener);

    private native void nativeSetScript(ScriptWrapper script);

    private native void nativeSetJavaContext(Context context);

    private native void nativeSetDeviceCachePath(String path);

    private native void nativeSetSurface(Surface surface, int format, int width, int height);

    private native void nativeSetOffscreenSurface(int format, int width, int height);

    private native void nativeClearSurface();

    private native void nativeWaitRendering();

    private native int nativeGetSnapshotAsync(ISnapshotCallback callback);

    private native void nativeStartPlayback();

    private native void nativePausePlayback();

    private native void nativeStopPlayback();

    private native void nativeSeekToTimeMs(int timeMs);

    private native void nativeMutePlayback();

    private native void nativeUnmutePlayback();

    private native long nativeGetCurrentPlaybackPositionMs();

    private native long nativeGetPlaybackTimeMs();
}
