package com.korvi.testing;

import java.io.IOException;
import java.nio.ByteBuffer;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.zip.CRC32;

/** Makes nine-patch files as a build tool leaves them: without a marker border, and with an "npTc" chunk. */
public final class NinePatches {
    private static final int AFTER_PNG_HEADER = 33;
    private static final int CHUNK_HEADER_SIZE = 32;

    private NinePatches() {}

    /** The PNG with that "npTc" chunk, whose numbers are big-endian. */
    public static byte[] withChunk(byte[] png, byte[] chunk) {
        return withChunk(png, "npTc", chunk);
    }

    /** The PNG with a chunk of any type. */
    public static byte[] withChunk(byte[] png, String typeName, byte[] chunk) {
        byte[] type = typeName.getBytes();
        CRC32 checksum = new CRC32();
        checksum.update(type);
        checksum.update(chunk);
        return ByteBuffer.allocate(png.length + chunk.length + 3 * Integer.BYTES)
                .put(png, 0, AFTER_PNG_HEADER)
                .putInt(chunk.length)
                .put(type)
                .put(chunk)
                .putInt((int) checksum.getValue())
                .put(png, AFTER_PNG_HEADER, png.length - AFTER_PNG_HEADER)
                .array();
    }

    /** Gives a PNG file one span on each axis. For native tests, which pass only strings. */
    public static void addSpans(String path, String start, String end) throws IOException {
        ByteBuffer chunk = ByteBuffer.allocate(CHUNK_HEADER_SIZE + 4 * Integer.BYTES).put(new byte[] {0, 2, 2, 0});
        chunk.position(CHUNK_HEADER_SIZE);
        while (chunk.hasRemaining()) {
            chunk.putInt(Integer.parseInt(start)).putInt(Integer.parseInt(end));
        }
        Files.write(Path.of(path), withChunk(Files.readAllBytes(Path.of(path)), chunk.array()));
    }
}
