package com.korvi.morvik.tilano;

import java.io.DataInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;

/**
 * Finds the orientation in the EXIF data of a JPEG, PNG, WebP or TIFF file. It passes over all else, however large, and
 * so needs no memory for it.
 */
final class PhotoExif {
    private static final int JPEG = 0xFFD8;
    private static final int JPEG_SCAN = 0xDA;
    private static final int JPEG_APP1 = 0xE1;
    private static final long EXIF_NAME = 0x457869660000L; // "Exif" and two zeros, in six bytes

    private static final long PNG = 0x89504E470D0A1A0AL;
    private static final int PNG_EXIF = 0x65584966; // "eXIf"
    private static final int PNG_CHECKSUM_SIZE = 4;

    private static final int RIFF = 0x52494646;
    private static final int WEBP_EXIF = 0x45584946; // "EXIF"

    private static final int BIG_ENDIAN_TIFF = 0x4D4D002A;
    private static final int LITTLE_ENDIAN_TIFF = 0x49492A00;
    private static final int TIFF_HEADER_SIZE = 8;
    private static final int TIFF_ENTRY_SIZE = 12;
    private static final int TIFF_ORIENTATION = 0x0112;
    private static final int TIFF_BYTE = 1; // a type, as the next; all others are read as shorts
    private static final int TIFF_LONG = 4;

    private PhotoExif() {}

    /** The orientation as the file has it; null when it has none. Throws when the file ends too early to tell. */
    static Integer readOrientation(InputStream file) throws IOException {
        DataInputStream in = new DataInputStream(file);
        in.mark(Long.BYTES);
        long start = in.readLong();
        if (start == PNG) {
            return readPng(in);
        }
        if (start >>> Integer.SIZE == RIFF) {
            return readWebp(in);
        }
        in.reset();
        if (start >>> Long.SIZE - Short.SIZE == JPEG) {
            return readJpeg(in);
        }
        return readTiff(in);
    }

    private static Integer readJpeg(DataInputStream in) throws IOException {
        in.skipNBytes(Short.BYTES);
        while (true) {
            int marker = in.readUnsignedByte();
            while (marker != 0xFF) { // some files have stray bytes between their segments
                marker = in.readUnsignedByte();
            }
            while (marker == 0xFF) { // one or more of these come first
                marker = in.readUnsignedByte();
            }
            if (marker == 0) { // stray bytes as well
                continue;
            }
            if (marker == JPEG_SCAN) {
                return null;
            }
            int size = in.readUnsignedShort() - Short.BYTES;
            if (marker == JPEG_APP1 && size >= Long.BYTES) {
                if (readName(in) == EXIF_NAME) {
                    return readTiff(in);
                }
                size -= Integer.BYTES + Short.BYTES;
            }
            in.skipNBytes(size);
        }
    }

    private static long readName(DataInputStream in) throws IOException {
        return (long) in.readInt() << Short.SIZE | in.readUnsignedShort();
    }

    private static Integer readPng(DataInputStream in) throws IOException {
        while (true) {
            long size = Integer.toUnsignedLong(in.readInt());
            if (in.readInt() == PNG_EXIF) {
                return readTiff(in);
            }
            in.skipNBytes(size + PNG_CHECKSUM_SIZE);
        }
    }

    private static Integer readWebp(DataInputStream in) throws IOException {
        in.skipNBytes(Integer.BYTES); // "WEBP"
        while (true) {
            int type = in.readInt();
            long size = Integer.toUnsignedLong(Integer.reverseBytes(in.readInt()));
            if (type == WEBP_EXIF) {
                in.mark(Long.BYTES);
                if (readName(in) != EXIF_NAME) { // which some tools take over from a JPEG
                    in.reset();
                }
                return readTiff(in);
            }
            in.skipNBytes(size + size % 2);
        }
    }

    // EXIF data is a TIFF file without a picture. The orientation stands in the first directory.
    private static Integer readTiff(DataInputStream in) throws IOException {
        int start = in.readInt();
        if (start != BIG_ENDIAN_TIFF && start != LITTLE_ENDIAN_TIFF) {
            return null;
        }
        ByteOrder order = start == BIG_ENDIAN_TIFF ? ByteOrder.BIG_ENDIAN : ByteOrder.LITTLE_ENDIAN;
        in.skipNBytes(Integer.toUnsignedLong(read(in, Integer.BYTES, order).getInt()) - TIFF_HEADER_SIZE);
        int count = Short.toUnsignedInt(read(in, Short.BYTES, order).getShort());
        for (int i = 0; i < count; i++) {
            ByteBuffer entry = read(in, TIFF_ENTRY_SIZE, order);
            if (entry.getShort() == TIFF_ORIENTATION) {
                short type = entry.getShort();
                entry.getInt(); // how many values follow
                return switch (type) {
                    case TIFF_BYTE -> (int) entry.get();
                    case TIFF_LONG -> entry.getInt();
                    default -> (int) entry.getShort();
                };
            }
        }
        return null;
    }

    private static ByteBuffer read(DataInputStream in, int count, ByteOrder order) throws IOException {
        byte[] bytes = new byte[count];
        in.readFully(bytes);
        return ByteBuffer.wrap(bytes).order(order);
    }
}
