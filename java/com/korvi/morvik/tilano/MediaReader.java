package com.korvi.morvik.tilano;

import android.content.res.AssetManager;
import android.graphics.Bitmap;
import android.graphics.SurfaceTexture;

/**
 * Reads a video or audio file. The engine plays clips through it, and an application may open one to learn its length
 * and size. Only local files are opened. Times are in seconds. Any thread may use it; failures are logged, not thrown.
 */
public final class MediaReader {
    private volatile OpenClip mClip;

    /** The picture at that time, upright; null on failure. */
    public static Bitmap captureFrame(String path, float time) {
        return OpenClip.captureFrame(path, time);
    }

    /** Writes that picture as a JPEG file. After a failure an older file of that name is as it was. */
    public static boolean saveFrame(String path, float time, String outputPath) {
        return OpenClip.saveFrame(path, time, outputPath);
    }

    /** Opens the tracks that are asked for, as far as the file has them. */
    public boolean open(String path, boolean audio, boolean video) {
        return open(null, path, 0, OpenClip.TO_THE_END, audio, video);
    }

    /** The same for a clip that is a stretch of a file. */
    public boolean open(String path, long offset, long length, boolean audio, boolean video) {
        return open(null, path, offset, length, audio, video);
    }

    /** The same for a stretch of an asset. */
    public boolean open(AssetManager assets, String path, long offset, long length, boolean audio, boolean video) {
        release();
        mClip = OpenClip.open(assets, path, offset, length, audio, video);
        return mClip != null;
    }

    /** {@link MediaReaderTrack#AUDIO} or {@link MediaReaderTrack#VIDEO}; null when that track is not open. */
    public MediaReaderTrack getTrack(int type) {
        OpenClip clip = mClip;
        return clip == null ? null : clip.track(type);
    }

    /** Of the pictures in square pixels, before {@link #getRotation}; 0 without a video track. */
    public int getWidth() {
        OpenClip clip = mClip;
        return clip == null ? 0 : clip.width();
    }

    public int getHeight() {
        OpenClip clip = mClip;
        return clip == null ? 0 : clip.height();
    }

    /** The degrees by which the pictures must be turned clockwise to be upright: 0, 90, 180 or 270. */
    public int getRotation() {
        OpenClip clip = mClip;
        return clip == null ? 0 : clip.rotation();
    }

    /** That of the video track, or else of the audio track. It may take reading the file when that does not tell. */
    public float getDuration() {
        OpenClip clip = mClip;
        return clip == null ? 0 : clip.duration();
    }

    /** Has the video track end with the picture that shows at that time. It counts only before {@link #start}. */
    public void setEndTime(float time) {
        OpenClip clip = mClip;
        if (clip != null) {
            clip.setEndTime(time);
        }
    }

    /**
     * Has the audio track play that stretch again and again, without a gap, while its times go on. It counts only
     * before {@link #start}.
     */
    public void repeatSound(float start, float duration) {
        OpenClip clip = mClip;
        if (clip != null) {
            clip.repeatSound(start, duration);
        }
    }

    /**
     * Starts the tracks, or starts them anew, with the picture that shows at that time.
     *
     * @param target where {@link MediaFrame#release} shows the pictures, shrunk to its default buffer size if that is
     *     set and they are larger; null to show none
     * @return the time of the tracks' first frames, which may be a little earlier; negative on failure
     */
    public float start(float time, SurfaceTexture target) {
        OpenClip clip = mClip;
        return clip == null ? -1 : clip.start(time, target);
    }

    /** Ends the tracks too, and cuts short their decoding. */
    public void release() {
        OpenClip clip = mClip;
        mClip = null;
        if (clip != null) {
            clip.release();
        }
    }
}
