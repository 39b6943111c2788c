package com.korvi.examples.film;

import com.korvi.brevan.Beat;
import com.korvi.brevan.IMusicItem;
import com.korvi.morvik.tilano.MediaReader;
import java.nio.file.Files;
import java.nio.file.Path;

/** A track of the person's own, whose beats are not known. */
record MusicFile(Path file, int durationMs) implements IMusicItem {
    static MusicFile read(Path file) throws FilmException {
        int durationMs = Files.isRegularFile(file) ? readDurationMs(file.toString()) : 0;
        if (durationMs <= 0) {
            throw new FilmException("Cannot read " + file + " as music");
        }
        return new MusicFile(file.toAbsolutePath(), durationMs);
    }

    private static int readDurationMs(String path) {
        MediaReader reader = new MediaReader();
        try {
            return reader.open(path, /* audio= */ true, /* video= */ false) ? Math.round(reader.getDuration() * 1000) : 0;
        } finally {
            reader.release();
        }
    }

    @Override
    public String getFilename() {
        return file.toString();
    }

    @Override
    public int getStartTimeMs() {
        return 0;
    }

    @Override
    public int getEndTimeMs() {
        return durationMs;
    }

    @Override
    public Beat[] getBeats() {
        return new Beat[0];
    }

    @Override
    public String getId() {
        return file.toString();
    }

    @Override
    public String getTitle() {
        return file.getFileName().toString();
    }

    @Override
    public int[] getGenres() {
        return new int[0];
    }
}
