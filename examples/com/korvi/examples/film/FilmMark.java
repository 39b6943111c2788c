package com.korvi.examples.film;

import java.io.IOException;
import java.io.RandomAccessFile;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardOpenOption;
import java.util.Arrays;
import java.util.HexFormat;

/**
 * Tells the films of earlier runs, which a new one may replace, from a person's own videos. It is a box at the end of
 * the file that players pass over, and that is lost when somebody edits the film: then it is a video of their own.
 */
final class FilmMark {
    private static final byte[] BOX =
            HexFormat.of().parseHex("00000018" + "75756964" /* "uuid" */ + "47742F8F87EF46CA8075D670F51C95F3");

    private FilmMark() {}

    static void put(Path film) {
        try {
            Files.write(film, BOX, StandardOpenOption.APPEND);
        } catch (IOException e) {
            // The film is whole all the same, and the next one takes another name.
        }
    }

    static boolean isOn(Path file) {
        if (!Files.isRegularFile(file)) {
            return false;
        }
        try (RandomAccessFile in = new RandomAccessFile(file.toFile(), "r")) {
            byte[] end = new byte[BOX.length];
            in.seek(Math.max(in.length() - end.length, 0));
            in.readFully(end);
            return Arrays.equals(end, BOX);
        } catch (IOException e) {
            return false;
        }
    }
}
