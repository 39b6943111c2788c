package com.korvi.examples.film;

import java.io.DataInputStream;
import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.regex.Pattern;

/** Tells the films of earlier runs, which a new one may replace, from a person's own videos. */
final class EarlierFilm {
    /** The encoder's, which it notes before the first picture. No preset of it has these. */
    private static final Pattern SETTINGS =
            Pattern.compile("x264 .* ref=2 .* subme=3 .* trellis=0 .* bframes=0 .* keyint=60 .* rc=abr ");

    /** From where pictures and sounds begin. */
    private static final int BYTES_TO_SEARCH = 64 << 10;

    private EarlierFilm() {}

    static boolean isAt(Path file) {
        if (!Files.isRegularFile(file)) {
            return false;
        }
        try (DataInputStream in = new DataInputStream(Files.newInputStream(file))) {
            for (int length = in.readInt(); in.readInt() != ClipHeader.MDAT; length = in.readInt()) {
                if (length < 2 * Integer.BYTES) {
                    return false;
                }
                in.skipNBytes(length - 2 * Integer.BYTES);
            }
            String start = new String(in.readNBytes(BYTES_TO_SEARCH), StandardCharsets.ISO_8859_1);
            return SETTINGS.matcher(start).find();
        } catch (IOException e) {
            return false;
        }
    }
}
