package com.korvi.examples.film;

import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import com.korvi.brevan.IMediaItem;
import com.korvi.morvik.tilano.BitmapLoader;
import com.korvi.morvik.tilano.MediaReader;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Locale;
import java.util.Optional;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.stream.Stream;

/** A photo or a video, with what the engine wants to know of it. */
record MediaFile(String path, int type, int format, int durationMs) implements IMediaItem {
    private static final Pattern PHOTO = named("jpe?g|jfif|png|webp|gif|bmp|tiff?");
    private static final Pattern VIDEO = named("mp4|m4v|mov|3g[p2]|webm|ogv|mkv|avi|mpe?g|m?ts|m2ts|vob");
    /** Photos and videos all the same, and people should learn why theirs are missing. */
    private static final Pattern UNREADABLE = named("hei[cf]|avif|jxl|dng|cr[23]|nef|arw|orf|raf|rw2|wmv|flv");

    /** The EXIF orientations from this one on lie on their side. */
    private static final int FIRST_SIDEWAYS_ORIENTATION = 5;

    /** Enough to tell a photo's shape. */
    private static final int THUMBNAIL_PIXELS = 250_000;

    private static final double FRAME_SHAPE = 16.0 / 9;

    /** Of a picture of 4:3, which keeps three quarters, and whose thumbnail may be a pixel narrower. */
    private static final double LEAST_KEPT = 0.74;

    /** By its name: a folder holds much else. */
    static boolean isPhotoOrVideo(Path file) {
        return Stream.of(PHOTO, VIDEO, UNREADABLE).anyMatch(kind -> kind.matcher(file.toString()).matches());
    }

    /** Empty unless a picture can be had from the file: the engine would give up the whole export over it. */
    static Optional<MediaFile> read(Path file) {
        String path = file.toAbsolutePath().toString();
        if (!Files.isRegularFile(file) || UNREADABLE.matcher(path).matches()) {
            return Optional.empty();
        }
        return VIDEO.matcher(path).matches() ? readVideo(path) : readPhoto(path);
    }

    /** What is wrong with a file that could not be read. */
    static String explain(Path file) {
        Matcher kind = UNREADABLE.matcher(file.toString());
        if (kind.matches()) {
            return kind.group(1).toUpperCase(Locale.ROOT) + " files cannot be read";
        }
        return Files.isRegularFile(file) && ClipHeader.isCutOff(file.toString())
                ? "its end is missing, as after an interrupted copy"
                : "it cannot be read as a photo or a video";
    }

    private static Pattern named(String endings) {
        return Pattern.compile(".*\\.(" + endings + ")", Pattern.CASE_INSENSITIVE | Pattern.DOTALL);
    }

    private static Optional<MediaFile> readPhoto(String path) {
        BitmapFactory.Options options = new BitmapFactory.Options();
        options.inMaxPixels = THUMBNAIL_PIXELS;
        Bitmap picture = BitmapFactory.decodeFile(path, options);
        if (picture == null) {
            return Optional.empty();
        }
        boolean sideways = BitmapLoader.GetFileRotation(path) >= FIRST_SIDEWAYS_ORIENTATION;
        int format = formatOf(picture.getWidth(), picture.getHeight(), sideways);
        picture.recycle();
        return Optional.of(new MediaFile(path, TYPE_PHOTO, format, 0));
    }

    private static Optional<MediaFile> readVideo(String path) {
        if (ClipHeader.isCutOff(path)) {
            return Optional.empty();
        }
        MediaReader reader = new MediaReader();
        try {
            boolean isOpen = reader.open(path, /* audio= */ false, /* video= */ true);
            int durationMs = Math.round(reader.getDuration() * 1000);
            reader.setEndTime(0); // one picture tells enough
            if (!isOpen || durationMs == 0 || reader.start(0, null) < 0) {
                return Optional.empty();
            }
            int format = formatOf(reader.getWidth(), reader.getHeight(), reader.getRotation() % 180 != 0);
            return Optional.of(new MediaFile(path, TYPE_VIDEO, format, durationMs));
        } finally {
            reader.release();
        }
    }

    /** What would lose too much to fill the frame counts as upright, and so is shown whole. */
    private static int formatOf(int width, int height, boolean sideways) {
        double shape = sideways ? (double) height / width : (double) width / height;
        double kept = Math.min(shape / FRAME_SHAPE, FRAME_SHAPE / shape);
        return kept < LEAST_KEPT ? FORMAT_PORTRAIT : FORMAT_LANDSCAPE;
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
