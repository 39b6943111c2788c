package com.korvi.soak;

import com.korvi.brevan.IMediaItem;
import com.korvi.morvik.tilano.MediaReader;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.util.List;
import java.util.stream.Stream;

/** A lying photo, which has no duration, or a lying video. */
record Item(Path file, int durationMs) implements IMediaItem {
    static List<Item> listFolder(Path folder) throws IOException {
        try (Stream<Path> files = Files.list(folder)) {
            return files.sorted()
                    .map(file -> new Item(file, file.toString().endsWith(".mp4") ? readDurationMs(file) : 0))
                    .toList();
        }
    }

    /** 0 for what is no video. */
    static int readDurationMs(Path video) {
        MediaReader reader = new MediaReader();
        try {
            return reader.open(video.toString(), false, true) ? Math.round(reader.getDuration() * 1000) : 0;
        } finally {
            reader.release();
        }
    }

    Item copyTo(Path folder, String prefix) throws IOException {
        Path copy = folder.resolve(prefix + file.getFileName());
        return new Item(Files.copy(file, copy, StandardCopyOption.REPLACE_EXISTING), durationMs);
    }

    @Override
    public int getMediaItemType() {
        return durationMs > 0 ? TYPE_VIDEO : TYPE_PHOTO;
    }

    @Override
    public int getMediaItemFormat() {
        return FORMAT_LANDSCAPE;
    }

    @Override
    public String getFilename() {
        return file.toString();
    }

    @Override
    public int getDurationMs() {
        return durationMs;
    }

    @Override
    public String getId() {
        return file.toString();
    }

    @Override
    public int getTrimmedOffsetMs() {
        return 0;
    }
}
