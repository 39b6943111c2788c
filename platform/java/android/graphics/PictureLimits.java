package android.graphics;

import java.io.IOException;
import java.util.Iterator;
import java.util.List;
import javax.imageio.ImageIO;
import javax.imageio.ImageReader;
import javax.imageio.plugins.tiff.BaselineTIFFTagSet;
import javax.imageio.plugins.tiff.TIFFDirectory;
import javax.imageio.plugins.tiff.TIFFField;
import javax.imageio.stream.ImageInputStream;

/** What a file may ask of its reader. A few bytes are enough to claim a picture that takes gigabytes and minutes. */
final class PictureLimits {
    /** The sensors of phones have up to 201 million. */
    static final int MOST_PIXELS = 210_000_000;

    /** Of a JPEG that grows finer from each to the next. They have about ten. */
    static final int MOST_PASSES = 25;

    /** A JPEG has at least a bit for every 8 x 8 pixels. */
    private static final int MOST_JPEG_PIXELS_PER_BYTE = Byte.SIZE * 8 * 8;

    /** In bytes. Of a TIFF, readers hold a whole strip, which may be the picture: here one of 100 megapixels. */
    private static final long LARGEST_STRIP = 640_000_000;

    /** That many strips leave room enough in the heap, as each of some ten readers may hold its own twice. */
    private static final int STRIPS_IN_HEAP = 32;

    private static final List<Integer> JPEG_COMPRESSIONS =
            List.of(BaselineTIFFTagSet.COMPRESSION_JPEG, BaselineTIFFTagSet.COMPRESSION_OLD_JPEG);
    private static final List<Integer> JPEG_OFFSETS = List.of(
            BaselineTIFFTagSet.TAG_STRIP_OFFSETS,
            BaselineTIFFTagSet.TAG_TILE_OFFSETS,
            BaselineTIFFTagSet.TAG_JPEG_INTERCHANGE_FORMAT);

    private PictureLimits() {}

    /** Throws when the first picture of the reader's file is beyond them. */
    static void check(ImageReader reader, ImageInputStream file) throws IOException {
        checkSize(reader, file);
        if (isOf("image/tiff", reader)) {
            checkStripSize(reader);
            checkJpegsWithin(reader, file);
        }
    }

    /** Whether the heap may lack room for several such files side by side. */
    static boolean takesMuchMemory(ImageReader reader) throws IOException {
        return isOf("image/tiff", reader) && stripSize(reader) > Runtime.getRuntime().maxMemory() / STRIPS_IN_HEAP;
    }

    private static void checkSize(ImageReader reader, ImageInputStream file) throws IOException {
        long width = reader.getWidth(0);
        long height = reader.getHeight(0);
        boolean isCutShort = isOf("image/jpeg", reader) && width * height / MOST_JPEG_PIXELS_PER_BYTE > file.length();
        if (width * height > MOST_PIXELS || isCutShort) {
            throw new IOException("A picture of " + width + " x " + height + " is too large, or not all there");
        }
    }

    private static void checkStripSize(ImageReader tiff) throws IOException {
        long size = stripSize(tiff);
        if (size > LARGEST_STRIP) {
            throw new IOException("Strips of " + size + " bytes are too large");
        }
    }

    private static long stripSize(ImageReader tiff) throws IOException {
        int pixelBits = tiff.getRawImageType(0).getColorModel().getPixelSize();
        int claimedRows = tiff.getTileHeight(0); // of a strip many files claim more than the picture has
        int rows = tiff.isImageTiled(0) ? claimedRows : Math.min(claimedRows, tiff.getHeight(0));
        return (long) tiff.getTileWidth(0) * rows * pixelBits / Byte.SIZE;
    }

    // Strips may be JPEG files, each with a size of its own.
    private static void checkJpegsWithin(ImageReader tiff, ImageInputStream file) throws IOException {
        TIFFDirectory directory = TIFFDirectory.createFromMetadata(tiff.getImageMetadata(0));
        TIFFField compression = directory.getTIFFField(BaselineTIFFTagSet.TAG_COMPRESSION);
        if (compression == null || !JPEG_COMPRESSIONS.contains(compression.getAsInt(0))) {
            return;
        }
        for (int tag : JPEG_OFFSETS) {
            TIFFField offsets = directory.getTIFFField(tag);
            for (int i = 0; offsets != null && i < offsets.getCount(); i++) {
                checkJpeg(file, offsets.getAsLong(i));
            }
        }
    }

    private static void checkJpeg(ImageInputStream file, long offset) throws IOException {
        file.seek(offset);
        Iterator<ImageReader> readers = ImageIO.getImageReaders(file);
        if (readers.hasNext()) {
            ImageReader reader = readers.next();
            try {
                reader.setInput(file, false, true);
                checkSize(reader, file);
            } finally {
                reader.dispose();
            }
        }
    }

    static boolean isOf(String type, ImageReader reader) {
        return List.of(reader.getOriginatingProvider().getMIMETypes()).contains(type);
    }
}
