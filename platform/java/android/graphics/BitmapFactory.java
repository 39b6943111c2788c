package android.graphics;

import android.util.Log;
import com.korvi.platform.DeviceFile;
import java.awt.image.BufferedImage;
import java.io.IOException;
import java.io.InputStream;
import java.util.Iterator;
import java.util.concurrent.atomic.AtomicBoolean;
import javax.imageio.ImageIO;
import javax.imageio.ImageReadParam;
import javax.imageio.ImageReader;
import javax.imageio.stream.ImageInputStream;

/** Decodes JPEG, PNG, WebP, GIF, BMP and TIFF files as they are stored, without turning them upright. */
public final class BitmapFactory {
    /** How to decode. */
    public static final class Options {
        /** A picture with more pixels is read at a half, a third and so on of its size, until it has no more. */
        public int inMaxPixels = Integer.MAX_VALUE;
    }

    /** Held while a file is read that takes much of the heap. */
    private static final Object MUCH_MEMORY = new Object();

    private BitmapFactory() {}

    /** An ARGB_8888 bitmap; null for a file that is missing, cut short or no picture. The options may be null. */
    public static Bitmap decodeFile(String path, Options options) {
        if (options == null) {
            return decodeFile(path, new Options());
        }
        // The WebP readers that exist for ImageIO are many times as slow as the native one, and shift the colours.
        Bitmap webp = Bitmap.decodeWebp(path, options.inMaxPixels, PictureLimits.MOST_PIXELS);
        return webp != null ? webp : decodeWithImageIo(path, options);
    }

    private static Bitmap decodeWithImageIo(String path, Options options) {
        try {
            Bitmap bitmap = DecodedImages.toBitmap(readImage(path, options));
            try (InputStream file = DeviceFile.open(path)) {
                bitmap.setNinePatchChunk(NinePatchChunk.read(file));
            }
            return bitmap;
        } catch (IOException | RuntimeException | OutOfMemoryError e) { // the readers' answers to false files
            Log.d("BitmapFactory", "Can't decode " + path + ": " + e);
            return null;
        }
    }

    private static BufferedImage readImage(String path, Options options) throws IOException {
        try (ImageInputStream in = DeviceFile.openImage(path)) {
            Iterator<ImageReader> readers = ImageIO.getImageReaders(in);
            if (!readers.hasNext()) {
                throw new IOException("Unknown format");
            }
            // Not disposed of, as that resets the JDK's JPEG reader. In 17.0.19 and before, it then allocates while it
            // holds off the collector, and a full heap hangs the JVM. The collector frees what the reader has.
            ImageReader reader = readers.next();
            reader.setInput(in, false, true);
            PictureLimits.check(reader, in);
            synchronized (PictureLimits.takesMuchMemory(reader) ? MUCH_MEMORY : reader) {
                ImageReadParam parameters = subsampled(reader, options);
                int step = parameters.getSourceYSubsampling();
                if (step > 1) {
                    SkippedRows.check(reader, in, step);
                }
                return readWhole(reader, parameters, path);
            }
        }
    }

    private static ImageReadParam subsampled(ImageReader reader, Options options) throws IOException {
        double pixels = (double) reader.getWidth(0) * reader.getHeight(0);
        int step = (int) Math.ceil(Math.sqrt(pixels / options.inMaxPixels));
        ImageReadParam parameters = reader.getDefaultReadParam();
        parameters.setSourceSubsampling(step, step, 0, 0);
        parameters.setSourceProgressivePasses(0, PictureLimits.MOST_PASSES);
        return parameters;
    }

    // The JPEG reader fills what a cut file lacks with grey, and only warns, as it does of much that is harmless.
    private static BufferedImage readWhole(ImageReader reader, ImageReadParam parameters, String path)
            throws IOException {
        AtomicBoolean warned = new AtomicBoolean();
        reader.addIIOReadWarningListener((source, warning) -> warned.set(true));
        BufferedImage image = reader.read(0, parameters);
        if (warned.get() && Bitmap.lacksPixels(path, PictureLimits.MOST_PASSES)) {
            throw new IOException("The file ends too early");
        }
        return image;
    }
}
