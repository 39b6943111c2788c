package com.korvi.examples.film;

import java.io.IOException;
import java.io.InputStream;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.regex.Pattern;

/** Tells the films of earlier runs, which a new one may replace, from a person's own videos. */
final class EarlierFilm {
    /** The encoder's, which it notes before the first picture. No preset of it has these. */
    private static final Pattern SETTINGS =
            Pattern.compile("x264 .* ref=2 .* subme=3 .* trellis=0 .* bframes=0 .* keyint=60 .* rc=abr ");

    /** Only the index of all pictures and sounds comes before them. */
    private static final int BYTES_TO_SEARCH = 4 << 20;

    private EarlierFilm() {}

    static boolean isAt(Path file) {
        if (!Files.isRegularFile(file)) {
            return false;
        }
        try (InputStream in = Files.newInputStream(file)) {
            String start = new String(in.readNBytes(BYTES_TO_SEARCH), StandardCharsets.ISO_8859_1);
            return SETTINGS.matcher(start).find();
        } catch (IOException e) {
            return false;
        }
    }
}
