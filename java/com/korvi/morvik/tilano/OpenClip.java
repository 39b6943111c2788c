package com.korvi.morvik.tilano;

import android.content.res.AssetManager;
import android.graphics.Bitmap;
import android.graphics.SurfaceTexture;
import com.korvi.platform.NativeObject;

/** The platform's reader behind a {@link MediaReader} that has opened its clip. */
final class OpenClip extends NativeObject {
    /** As a length: up to the end of the file. */
    static final long TO_THE_END = -1;

    private final MediaReaderTrack mAudio = findTrack(MediaReaderTrack.AUDIO);
    private final MediaReaderTrack mVideo = findTrack(MediaReaderTrack.VIDEO);

    private OpenClip(long handle) {
        super(handle);
    }

    /** Null on failure. With an asset manager, the path is the name of an asset. */
    static OpenClip open(AssetManager assets, String path, long offset, long length, boolean audio, boolean video) {
        long handle = nativeOpen(assets, path, offset, length, audio, video);
        return handle == 0 ? null : new OpenClip(handle);
    }

    static native Bitmap captureFrame(String path, float time);

    static native boolean saveFrame(String path, float time, String outputPath);

    MediaReaderTrack track(int type) {
        return switch (type) {
            case MediaReaderTrack.AUDIO -> mAudio;
            case MediaReaderTrack.VIDEO -> mVideo;
            default -> null;
        };
    }

    native int width();

    native int height();

    native int rotation();

    native float duration();

    native void setEndTime(float time);

    native void repeatSound(float start, float duration);

    float start(float time, SurfaceTexture target) {
        if (mVideo != null) {
            mVideo.setTarget(target);
        }
        return nativeStart(time, target);
    }

    void release() {
        if (mAudio != null) {
            mAudio.release();
        }
        if (mVideo != null) {
            mVideo.release();
        }
        dispose();
    }

    private MediaReaderTrack findTrack(int type) {
        long handle = nativeTrack(type);
        return handle == 0 ? null : new MediaReaderTrack(handle, type);
    }

    private static native long nativeOpen(
            AssetManager assets, String path, long offset, long length, boolean audio, boolean video);

    private native long nativeTrack(int type);

    private native float nativeStart(float time, SurfaceTexture target);
}
