package com.korvi.examples.film;

import java.io.IOException;
import java.io.RandomAccessFile;

/** Tells from the lengths in a video's header whether its end is missing. Such a video would end the film half way. */
final class ClipHeader {
    /** Names the box of a movie that holds its pictures and sounds. */
    static final int MDAT = 0x6d646174;

    private static final int RIFF = 0x52494646;
    private static final int EBML = 0x1a45dfa3;
    private static final int SEGMENT = 0x18538067;

    private ClipHeader() {}

    /** False where the header does not tell. */
    static boolean isCutOff(String path) {
        try (RandomAccessFile file = new RandomAccessFile(path, "r")) {
            long end = switch (file.readInt()) {
                case RIFF -> endOfRiff(file);
                case EBML -> endOfMatroska(file);
                default -> endOfMovie(file);
            };
            return end > file.length();
        } catch (IOException e) {
            return false; // whatever ends within its header can't be opened either
        }
    }

    // Some writers count these first 8 bytes too. Those that could not come back to them have left all bits set: open.
    private static long endOfRiff(RandomAccessFile file) throws IOException {
        int length = Integer.reverseBytes(file.readInt());
        return length == -1 ? 0 : Integer.toUnsignedLong(length);
    }

    // A header, and then mostly one segment with all the rest.
    private static long endOfMatroska(RandomAccessFile file) throws IOException {
        long headerLength = readMatroskaLength(file);
        file.seek(file.getFilePointer() + headerLength);
        if (file.readInt() != SEGMENT) {
            return 0;
        }
        long length = readMatroskaLength(file);
        return file.getFilePointer() + length;
    }

    // The zeros before its first one count the bytes that follow the first. A live recording has ones throughout: open.
    private static long readMatroskaLength(RandomAccessFile file) throws IOException {
        int first = file.readUnsignedByte();
        int more = Integer.numberOfLeadingZeros(first) - (Integer.SIZE - Byte.SIZE);
        long length = first & (0x7f >> more);
        boolean open = length == 0x7f >> more;
        for (int i = 0; i < more; i++) {
            int next = file.readUnsignedByte();
            length = length << Byte.SIZE | next;
            open &= next == 0xff;
        }
        return open ? 0 : length;
    }

    // Boxes of a length and a name. One of length 0 reaches to the end.
    private static long endOfMovie(RandomAccessFile file) throws IOException {
        long end = 0;
        while (end < file.length()) {
            file.seek(end);
            long length = Integer.toUnsignedLong(file.readInt());
            boolean holdsPictures = file.readInt() == MDAT;
            if (length == 1) {
                length = file.readLong();
            }
            if (length < 2 * Integer.BYTES) {
                return 0;
            }
            end += length;
            if (holdsPictures && end > file.length()) {
                return end;
            }
        }
        return 0;
    }
}
