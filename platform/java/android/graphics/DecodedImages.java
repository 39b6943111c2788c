package android.graphics;

import java.awt.color.ColorSpace;
import java.awt.image.BufferedImage;
import java.awt.image.ColorModel;
import java.awt.image.DataBufferByte;

/** Moves what an image reader has decoded into a bitmap. */
final class DecodedImages {
    private static final int OPAQUE = 0xFF;

    private DecodedImages() {}

    static Bitmap toBitmap(BufferedImage image) {
        Bitmap bitmap = Bitmap.createBitmap(image.getWidth(), image.getHeight(), Bitmap.Config.ARGB_8888);
        bitmap.setHasAlpha(image.getColorModel().hasAlpha());
        if (isPlainBytes(image)) {
            bitmap.setInterleaved(bytesOf(image), image.getRaster().getNumBands());
        } else {
            copyRows(image, bitmap);
        }
        return bitmap;
    }

    // The layouts of nearly all photos, which native code converts many times as fast.
    private static boolean isPlainBytes(BufferedImage image) {
        return switch (image.getType()) {
            case BufferedImage.TYPE_BYTE_GRAY, BufferedImage.TYPE_3BYTE_BGR, BufferedImage.TYPE_4BYTE_ABGR ->
                bytesOf(image).length == image.getWidth() * image.getHeight() * image.getRaster().getNumBands();
            default -> false;
        };
    }

    private static byte[] bytesOf(BufferedImage image) {
        return ((DataBufferByte) image.getRaster().getDataBuffer()).getData();
    }

    private static void copyRows(BufferedImage image, Bitmap bitmap) {
        int width = image.getWidth();
        int[] colors = new int[width];
        boolean grey = image.getColorModel().getColorSpace().getType() == ColorSpace.TYPE_GRAY;
        for (int y = 0; y < image.getHeight(); y++) {
            if (grey) {
                readGreyRow(image, y, colors);
            } else {
                image.getRGB(0, y, width, 1, colors, 0, width);
            }
            bitmap.setPixels(colors, 0, width, 0, y, width, 1);
        }
    }

    // getRGB takes grey samples for linear light, and would make the picture too bright.
    private static void readGreyRow(BufferedImage image, int y, int[] colors) {
        for (int x = 0; x < colors.length; x++) {
            int grey = eightBitSample(image, x, y, 0);
            int alpha = image.getColorModel().hasAlpha() ? eightBitSample(image, x, y, 1) : OPAQUE;
            colors[x] = alpha << 24 | grey << 16 | grey << 8 | grey;
        }
    }

    private static int eightBitSample(BufferedImage image, int x, int y, int band) {
        ColorModel model = image.getColorModel();
        long largest = (1L << model.getComponentSize(band)) - 1;
        return (int) (image.getRaster().getSample(x, y, band) * 255L / largest);
    }
}
