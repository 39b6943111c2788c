package android.graphics;

import java.io.DataInputStream;
import java.io.IOException;
import java.io.InputStream;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;

/**
 * The "npTc" chunk of a PNG, which says where the picture stretches. Bytes 1 to 3 count the x divisions, the y
 * divisions and the colours; all from byte 4 on is 32-bit numbers, and those three lists follow the header.
 */
final class NinePatchChunk {
    private static final long PNG_SIGNATURE = 0x89504E470D0A1A0AL;
    private static final int TYPE_NINE_PATCH = 0x6E705463; // "npTc"
    private static final int TYPE_END = 0x49454E44; // "IEND"
    private static final int CHECKSUM_SIZE = 4;
    private static final int HEADER_SIZE = 32;
    private static final int LARGEST_SIZE = HEADER_SIZE + 3 * 255 * Integer.BYTES;

    private NinePatchChunk() {}

    /** The file's chunk in this machine's byte order; null when it is no PNG or has no whole chunk. */
    static byte[] read(InputStream file) throws IOException {
        DataInputStream in = new DataInputStream(file);
        if (in.readLong() != PNG_SIGNATURE) {
            return null;
        }
        while (true) {
            long size = Integer.toUnsignedLong(in.readInt());
            int type = in.readInt();
            if (type == TYPE_END) {
                return null;
            }
            if (type == TYPE_NINE_PATCH) {
                byte[] chunk = in.readNBytes((int) Math.min(size, LARGEST_SIZE));
                return isWhole(chunk) ? toNativeOrder(chunk) : null;
            }
            in.skipNBytes(size + CHECKSUM_SIZE);
        }
    }

    static boolean isWhole(byte[] chunk) {
        return chunk != null
                && chunk.length >= HEADER_SIZE
                && chunk.length >= HEADER_SIZE + Integer.BYTES * (xCount(chunk) + yCount(chunk) + colorCount(chunk));
    }

    /** The columns at which stretching starts and ends, by turns. */
    static int[] xDivisions(byte[] chunk) {
        return numbers(chunk, 0, xCount(chunk));
    }

    /** The same for rows. */
    static int[] yDivisions(byte[] chunk) {
        return numbers(chunk, xCount(chunk), yCount(chunk));
    }

    private static int xCount(byte[] chunk) {
        return Byte.toUnsignedInt(chunk[1]);
    }

    private static int yCount(byte[] chunk) {
        return Byte.toUnsignedInt(chunk[2]);
    }

    private static int colorCount(byte[] chunk) {
        return Byte.toUnsignedInt(chunk[3]);
    }

    private static int[] numbers(byte[] chunk, int first, int count) {
        int[] numbers = new int[count];
        ByteBuffer.wrap(chunk).order(ByteOrder.nativeOrder()).position(HEADER_SIZE).asIntBuffer().get(first, numbers);
        return numbers;
    }

    private static byte[] toNativeOrder(byte[] chunk) {
        ByteBuffer stored = ByteBuffer.wrap(chunk).order(ByteOrder.BIG_ENDIAN);
        ByteBuffer turned = ByteBuffer.wrap(chunk).order(ByteOrder.nativeOrder());
        for (int at = Integer.BYTES; at + Integer.BYTES <= chunk.length; at += Integer.BYTES) {
            turned.putInt(at, stored.getInt(at));
        }
        return chunk;
    }
}
