package android.graphics;

import java.io.EOFException;
import java.io.IOException;
import javax.imageio.ImageReadParam;
import javax.imageio.ImageReader;
import javax.imageio.stream.ImageInputStream;

/**
 * The rows of a BMP or a TIFF that a smaller picture does not need. Their readers pass over them, and so do not notice
 * that they are damaged or missing, as they do when the picture is read in its own size.
 */
final class SkippedRows {
    private static final int BMP_START_OF_ROWS = 10;
    private static final int BMP_OLD_HEADER_SIZE = 12; // of files whose rows are always plain
    private static final int BMP_OLD_PIXEL_BITS = 24;
    private static final int BMP_PIXEL_BITS = 28; // and then how the rows are stored
    private static final long BMP_PLAIN = 0;
    private static final long BMP_PLAIN_WITH_MASKS = 3;

    private SkippedRows() {}

    /** Throws when the reader's file lacks some of its first picture, of which only each {@code step}th row is needed. */
    static void check(ImageReader reader, ImageInputStream file, int step) throws IOException {
        if (PictureLimits.isOf("image/bmp", reader)) {
            checkBmp(reader, file);
        } else if (PictureLimits.isOf("image/tiff", reader)) {
            checkTiff(reader, step);
        }
    }

    private static void checkBmp(ImageReader bmp, ImageInputStream file) throws IOException {
        file.seek(BMP_START_OF_ROWS);
        long start = file.readUnsignedInt();
        boolean isOld = file.readUnsignedInt() == BMP_OLD_HEADER_SIZE;
        file.seek(isOld ? BMP_OLD_PIXEL_BITS : BMP_PIXEL_BITS);
        long rowBits = (long) file.readUnsignedShort() * bmp.getWidth(0);
        long storage = isOld ? BMP_PLAIN : file.readUnsignedInt();
        long rowSize = (rowBits + Integer.SIZE - 1) / Integer.SIZE * Integer.BYTES;
        long end = start + rowSize * (bmp.getHeight(0) - 1) + (rowBits + Byte.SIZE - 1) / Byte.SIZE;
        if ((storage == BMP_PLAIN || storage == BMP_PLAIN_WITH_MASKS) && end > file.length()) {
            throw new EOFException();
        }
    }

    // Decodes every strip or tile, and takes a pixel from each of its rows: the last, which also has to be there.
    private static void checkTiff(ImageReader tiff, int step) throws IOException {
        if (isDecodedWhole(tiff, step)) {
            return;
        }
        int width = tiff.getTileWidth(0);
        ImageReadParam parameters = tiff.getDefaultReadParam();
        parameters.setSourceSubsampling(width, 1, (tiff.getWidth(0) - 1) % width, 0);
        tiff.read(0, parameters);
    }

    /** Whether each strip has a row that is needed, for which a compressed one is decoded from start to end. */
    private static boolean isDecodedWhole(ImageReader tiff, int step) throws IOException {
        boolean isCompressed = !tiff.isRandomAccessEasy(0);
        int stripRows = tiff.getTileHeight(0);
        int lastRow = tiff.getHeight(0) - 1;
        boolean isLastStripNeeded = lastRow / step * step >= lastRow / stripRows * stripRows;
        return isCompressed && !tiff.isImageTiled(0) && stripRows >= step && isLastStripNeeded;
    }
}
