package com.korvi.examples.film;

import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import com.korvi.brevan.IMediaItem;
import com.korvi.morvik.tilano.BitmapLoader;
import com.korvi.morvik.tilano.MediaReader;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Optional;
import java.util.regex.Pattern;

/** A photo or a video, with what the engine wants to know of it. */
record MediaFile(String path, int type, int format, int durationMs) implements IMediaItem {
    private static final Pattern PHOTO = Pattern.compile("(?is).*\\.(jpe?g|png)");
    private static final Pattern VIDEO = Pattern.compile("(?is).*\\.(mp4|m4v|mov|mpe?g)");

    /** The EXIF orientations from this one on lie on their side. */
    private static final int FIRST_SIDEWAYS_ORIENTATION = 5;

    /** Enough to tell a photo's shape. */
    private static final int THUMBNAIL_PIXELS = 250_000;

    /** Empty unless a picture can be had from the file: the engine would give up the whole export over it. */
    static Optional<MediaFile> read(Path file) {
        String path = file.toAbsolutePath().toString();
        if (!Files.isRegularFile(file)) {
            return Optional.empty();
        }
        if (PHOTO.matcher(path).matches()) {
            return readPhoto(path);
        }
        return VIDEO.matcher(path).matches() ? readVideo(path) : Optional.empty();
    }

    private static Optional<MediaFile> readPhoto(String path) {
        BitmapFactory.Options options = new BitmapFactory.Options();
        options.inMaxPixels = THUMBNAIL_PIXELS;
        Bitmap picture = BitmapFactory.decodeFile(path, options);
        if (picture == null) {
            return Optional.empty();
        }
        boolean sideways = BitmapLoader.GetFileRotation(path) >= FIRST_SIDEWAYS_ORIENTATION;
        return Optional.of(new MediaFile(path, TYPE_PHOTO, takeFormat(picture, sideways), 0));
    }

    private static Optional<MediaFile> readVideo(String path) {
        int durationMs = readDurationMs(path, /* audio= */ false);
        Bitmap picture = durationMs > 0 ? MediaReader.captureFrame(path, 0) : null;
        if (picture == null) {
            return Optional.empty();
        }
        return Optional.of(new MediaFile(path, TYPE_VIDEO, takeFormat(picture, /* sideways= */ false), durationMs));
    }

    /** Of the file's sound or of its pictures; 0 when it has none. */
    static int readDurationMs(String path, boolean audio) {
        MediaReader reader = new MediaReader();
        try {
            return reader.open(path, audio, !audio) ? Math.round(reader.getDuration() * 1000) : 0;
        } finally {
            reader.release();
        }
    }

    /** Recycles the picture. A square one counts as upright, and so is shown whole. */
    private static int takeFormat(Bitmap picture, boolean sideways) {
        boolean wide = sideways ? picture.getHeight() > picture.getWidth() : picture.getWidth() > picture.getHeight();
        picture.recycle();
        return wide ? FORMAT_LANDSCAPE : FORMAT_PORTRAIT;
    }

    @Override
    public int getMediaItemType() {
        return type;
    }

    @Override
    public int getMediaItemFormat() {
        return format;
    }

    @Override
    public String getFilename() {
        return path;
    }

    @Override
    public int getDurationMs() {
        return durationMs;
    }

    @Override
    public String getId() {
        return path;
    }

    @Override
    public int getTrimmedOffsetMs() {
        return 0;
    }
}
