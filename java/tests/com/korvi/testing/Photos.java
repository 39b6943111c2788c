package com.korvi.testing;

import java.awt.image.BufferedImage;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.OutputStream;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.HexFormat;
import javax.imageio.ImageIO;

/** Small photos whose colours tell which way up they are. */
public final class Photos {
    private static final int[][] QUARTERS = {{0xff0000, 0x00ff00}, {0x0000ff, 0xffffff}};

    // An APP1 segment: "Exif", a big-endian TIFF header, and a directory whose one entry is the orientation.
    private static final String EXIF_SEGMENT =
            "ffe10022" + "457869660000" + "4d4d002a00000008" + "0001" + "0112000300000001%04x0000" + "00000000";
    private static final int START_MARKER_BYTES = 2;

    private Photos() {}

    /** As stored, the top quarters are red and green, the bottom ones blue and white. */
    public static void write(Path path, int width, int height, int orientation) throws IOException {
        BufferedImage image = new BufferedImage(width, height, BufferedImage.TYPE_INT_RGB);
        for (int y = 0; y < height; y++) {
            for (int x = 0; x < width; x++) {
                image.setRGB(x, y, QUARTERS[2 * y / height][2 * x / width]);
            }
        }
        ByteArrayOutputStream encoded = new ByteArrayOutputStream();
        ImageIO.write(image, "jpeg", encoded);
        byte[] jpeg = encoded.toByteArray();

        try (OutputStream file = Files.newOutputStream(path)) {
            file.write(jpeg, 0, START_MARKER_BYTES);
            file.write(HexFormat.of().parseHex(String.format(EXIF_SEGMENT, orientation)));
            file.write(jpeg, START_MARKER_BYTES, jpeg.length - START_MARKER_BYTES);
        }
    }

    /** For native tests, which pass only strings. */
    public static void write(String path, String width, String height, String orientation) throws IOException {
        write(Path.of(path), Integer.parseInt(width), Integer.parseInt(height), Integer.parseInt(orientation));
    }
}
