package com.korvi.morvik.tilano;

import static org.junit.jupiter.api.Assertions.assertArrayEquals;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertNotNull;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import com.korvi.testing.NinePatches;
import com.korvi.testing.Build;
import java.awt.image.BufferedImage;
import java.awt.image.DataBuffer;
import java.awt.image.Raster;
import java.awt.image.WritableRaster;
import java.io.ByteArrayOutputStream;
import java.io.IOException;
import java.io.PrintStream;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Arrays;
import java.util.HexFormat;
import java.util.Iterator;
import java.util.concurrent.ExecutorService;
import java.util.concurrent.Executors;
import java.util.concurrent.Future;
import java.util.concurrent.atomic.AtomicBoolean;
import java.util.function.Consumer;
import java.util.stream.IntStream;
import javax.imageio.IIOImage;
import javax.imageio.ImageIO;
import javax.imageio.ImageWriteParam;
import javax.imageio.ImageWriter;
import javax.imageio.stream.ImageOutputStream;
import javax.imageio.stream.MemoryCacheImageOutputStream;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;
import org.junit.jupiter.params.ParameterizedTest;
import org.junit.jupiter.params.provider.CsvSource;
import org.junit.jupiter.params.provider.ValueSource;

class BitmapLoaderTest {
    private static final int AFTER_JPEG_START = 2;
    private static final int AFTER_PNG_HEADER = 33;
    private static final int TIFF_PLAIN = 1;
    private static final int TIFF_JPEG = 7;

    @TempDir Path folder;

    /** Runs a shell command in the folder, with the arguments as $0, $1 and so on, and returns what it prints. */
    private String shell(String... commandAndArguments) throws Exception {
        ProcessBuilder builder = new ProcessBuilder("sh", "-c").directory(folder.toFile()).redirectErrorStream(true);
        builder.command().addAll(Arrays.asList(commandAndArguments));
        Process process = builder.start();
        String output = new String(process.getInputStream().readAllBytes());
        assertEquals(0, process.waitFor(), output);
        return output;
    }

    private Path make(String name, String source, String options) throws Exception {
        shell("ffmpeg -v error -f lavfi -i \"$0\" -frames:v 1 $1 $2", source, options, name);
        return folder.resolve(name);
    }

    private Bitmap decode(byte[] file) throws IOException {
        return BitmapLoader.DecodeFile(Files.write(folder.resolve("picture"), file).toString());
    }

    private static byte[] insert(byte[] file, int position, byte[] part) {
        return ByteBuffer.allocate(file.length + part.length)
            .put(file, 0, position)
            .put(part)
            .put(file, position, file.length - position)
            .array();
    }

    private static byte[] jpeg(IIOImage image, int progressiveMode) throws IOException {
        return write("jpeg", image, parameters -> parameters.setProgressiveMode(progressiveMode));
    }

    // With the JDK's own writer, which stores a raster's samples as they are.
    private static byte[] write(String format, IIOImage image, Consumer<ImageWriteParam> adjust) throws IOException {
        Iterator<ImageWriter> writers = ImageIO.getImageWritersByFormatName(format);
        ImageWriter writer = writers.next();
        while (writer.getClass().getModule() != ImageIO.class.getModule()) {
            writer = writers.next();
        }
        ImageWriteParam parameters = writer.getDefaultWriteParam();
        adjust.accept(parameters);
        ByteArrayOutputStream bytes = new ByteArrayOutputStream();
        try (ImageOutputStream out = new MemoryCacheImageOutputStream(bytes)) {
            writer.setOutput(out);
            writer.write(null, image, parameters);
        }
        return bytes.toByteArray();
    }

    private static void assertColor(long expected, int actual, int tolerance) {
        for (int shift = 0; shift < Integer.SIZE; shift += Byte.SIZE) {
            assertEquals(expected >> shift & 0xFF, actual >> shift & 0xFF, tolerance, String.format("%08X", actual));
        }
    }

    @ParameterizedTest
    @CsvSource({
        "colour.jpg, 0xC86432, -pix_fmt yuvj420p, 0xFFC86432, false",
        "colour.png, 0xC86432, -pix_fmt rgb24, 0xFFC86432, false",
        "alpha.png, 0xC8643280, -pix_fmt rgba, 0x80C86432, true",
        "deep.png, 0xC8643280, -pix_fmt rgba64be, 0x80C86432, true",
        "palette.png, 0xFF0000, -pix_fmt pal8, 0xFFFF0000, false",
        "grey.png, 0x646464, -pix_fmt gray, 0xFF646464, false",
        "deep-grey.png, 0x646464, -pix_fmt gray16be, 0xFF646464, false",
        "grey-alpha.png, 0x64646480, -pix_fmt ya8, 0x80646464, true",
        "lossy.webp, 0xC86432, -pix_fmt yuv420p, 0xFFC86432, false",
        "dark.webp, 0x101010, -pix_fmt yuv420p, 0xFF101010, false",
        "lossy-alpha.webp, 0xC8643280, -pix_fmt yuva420p, 0x80C86432, true",
        "lossless.webp, 0xC8643280, -lossless 1, 0x80C86432, true",
    })
    void decodesEveryKind(String name, String color, String options, long expected, boolean hasAlpha) throws Exception {
        Path file = make(name, "color=" + color + ":s=34x18,format=rgba", options);
        Bitmap bitmap = BitmapLoader.DecodeFile(file.toString());
        assertEquals(34, bitmap.getWidth());
        assertEquals(18, bitmap.getHeight());
        assertColor(expected, bitmap.getPixel(33, 17), 4);
        assertTrue(bitmap.hasAlpha() || !hasAlpha);
        assertEquals(1, BitmapLoader.GetFileRotation(file.toString()));
    }

    @ParameterizedTest
    @ValueSource(ints = {BufferedImage.TYPE_3BYTE_BGR, BufferedImage.TYPE_BYTE_GRAY})
    void decodesProgressiveJpegs(int type) throws IOException {
        BufferedImage image = new BufferedImage(8, 8, type);
        fill(image.getRaster(), 100, 100, 100);
        Bitmap bitmap = decode(jpeg(new IIOImage(image, null, null), ImageWriteParam.MODE_DEFAULT));
        assertColor(0xFF646464, bitmap.getPixel(4, 4), 2);
        assertEquals(false, bitmap.hasAlpha());
    }

    @Test
    void decodesCmykJpegs() throws IOException {
        WritableRaster inks = Raster.createInterleavedRaster(DataBuffer.TYPE_BYTE, 8, 8, 4, null);
        fill(inks, 255, 0, 0, 255); // stored inverted: magenta and yellow
        byte[] file = jpeg(new IIOImage(inks, null, null), ImageWriteParam.MODE_DISABLED);
        byte[] saysCmyk = HexFormat.of().parseHex("FFEE000E41646F626500640000000000");
        int color = decode(insert(file, AFTER_JPEG_START, saysCmyk)).getPixel(4, 4);
        assertColor(0xFFFF0000, color, 50); // which red depends on the machine's ink profile
    }

    private static void fill(WritableRaster raster, int... samples) {
        for (int i = 0; i < raster.getWidth() * raster.getHeight(); i++) {
            raster.setPixel(i % raster.getWidth(), i / raster.getWidth(), samples);
        }
    }

    @ParameterizedTest
    @CsvSource({
        "turned.jpg, 3, 3, false",
        "turned.jpg, 6, 6, false",
        "turned.jpg, 8, 8, false",
        "turned.jpg, 2, 1, true",
        "turned.jpg, 4, 3, true",
        "turned.jpg, 5, 8, true",
        "turned.jpg, 7, 6, true",
        "turned.png, 6, 6, false",
        "turned.jpg, 0, 1, false",
        "turned.jpg, 9, 1, false",
    })
    void undoesAMirroringAndLeavesTheTurnToTheEngine(String name, int orientation, int turn, boolean mirrored)
            throws Exception {
        Path file = make(name, "color=white:s=16x16,pad=32:16", "");
        Files.write(file, withExif(Files.readAllBytes(file), tiff(orientation)));
        assertEquals(turn, BitmapLoader.GetFileRotation(file.toString()));
        assertColor(0xFFFFFFFFL, BitmapLoader.DecodeFile(file.toString()).getPixel(mirrored ? 31 : 0, 15), 4);
    }

    @ParameterizedTest
    @ValueSource(
            strings = {
                "4D4D002A00000008000101120003000000010006000000000000",
                "4D4D002A00000008000101120001000000010600000000000000", // as a byte
                "49492A0008000000010012010300010000000600000000000000",
                "524946460000000057454250" + "494343500300000000000000" + "455849461A000000" // ICCP, EXIF
                    + "4D4D002A00000008000101120003000000010006000000000000",
                "524946460000000057454250" + "4558494620000000" + "457869660000" // as in a JPEG
                    + "4D4D002A00000008000101120003000000010006000000000000"
            })
    void aTiffOfEitherByteOrderAndAWebpHaveAnOrientationToo(String hex) throws IOException {
        Path file = Files.write(folder.resolve("turned"), HexFormat.of().parseHex(hex));
        assertEquals(6, BitmapLoader.GetFileRotation(file.toString()));
    }

    // Big-endian, with that one entry.
    private static String tiff(int orientation) {
        return "4D4D002A000000080001" + String.format("011200030000000100%02X000000000000", orientation);
    }

    private static byte[] withExif(byte[] photo, String hex) {
        byte[] exif = HexFormat.of().parseHex(hex);
        if (photo[0] == (byte) 0x89) {
            return NinePatches.withChunk(photo, "eXIf", exif);
        }
        // Stray bytes, which decoders pass over, and "Exif".
        byte[] start = HexFormat.of().parseHex(String.format("00FF00FFE1%04X457869660000", exif.length + 8));
        return insert(insert(photo, AFTER_JPEG_START, exif), AFTER_JPEG_START, start);
    }

    @ParameterizedTest
    @ValueSource(strings = {"odd.jpg", "odd.png"})
    void saysNothingOfMalformedExif(String name) throws Exception {
        Path file = make(name, "color=s=4x4", "");
        Files.write(file, withExif(Files.readAllBytes(file), "4D4D002B"));
        PrintStream usual = System.err;
        ByteArrayOutputStream printed = new ByteArrayOutputStream();
        System.setErr(new PrintStream(printed));
        try {
            assertEquals(1, BitmapLoader.GetFileRotation(file.toString()));
        } finally {
            System.setErr(usual);
        }
        assertEquals("", printed.toString());
    }

    @Test
    void aDamagedJpegIsShownUnlessItLacksPixels() throws Exception {
        Path file = make("whole.jpg", "testsrc=s=160x120", "");
        byte[] plain = Files.readAllBytes(file);
        IIOImage image = new IIOImage(ImageIO.read(file.toFile()), null, null);
        byte[] progressive = jpeg(image, ImageWriteParam.MODE_DEFAULT);
        int lastScan = new String(progressive, StandardCharsets.ISO_8859_1).lastIndexOf("\u00FF\u00DA");
        String text = new String(plain, StandardCharsets.ISO_8859_1);
        byte[] arithmetic = Arrays.copyOf(plain, text.indexOf("\u00FF\u00DA") + 20); // just into the scan
        arithmetic[text.indexOf("\u00FF\u00C0") + 1] = (byte) 0xC9;
        byte[] flat = Files.readAllBytes(make("flat.jpg", "color=s=160x120", ""));
        byte[] noCode = HexFormat.of().parseHex("FF00".repeat(20));
        System.arraycopy(noCode, 0, flat, flat.length - 100, noCode.length);
        byte[] profile = HexFormat.of().parseHex("FFE20092" + "4943435F50524F46494C45000101" // "ICC_PROFILE"
            + "00001000" + "00".repeat(32) + "61637370" + "00".repeat(88)); // says that it has 4096 bytes

        assertShown(true, insert(plain, AFTER_JPEG_START, profile), "an ICC profile that is cut short");
        assertShown(true, Arrays.copyOf(plain, plain.length - 2), "no end marker");
        assertShown(true, Arrays.copyOf(progressive, progressive.length - 2), "no end marker after many scans");
        assertShown(true, flat, "damage that takes up the data of later pixels");
        assertShown(false, Arrays.copyOf(progressive, lastScan), "no last scan");
        assertShown(false, arithmetic, "an arithmetic code that is cut");
        assertShown(false, Arrays.copyOf(Arrays.copyOf(plain, plain.length / 2), plain.length), "zeros at the end");
    }

    private void assertShown(boolean expected, byte[] file, String what) throws IOException {
        assertEquals(expected, decode(file) != null, what);
    }

    @ParameterizedTest
    @ValueSource(strings = {"cut.jpg", "cut.png", "cut.webp"})
    void aCutFileGivesNull(String name) throws Exception {
        byte[] whole = Files.readAllBytes(make(name, "testsrc=s=160x120", ""));
        for (int length : new int[] {0, 20, whole.length / 2, whole.length * 9 / 10}) {
            assertNull(decode(Arrays.copyOf(whole, length)), length + " bytes");
        }
    }

    // Readers pass over the rows that it doesn't need, but the picture in its own size needs them all.
    @Test
    void aCutFileGivesNoSmallerPictureEither() throws Exception {
        byte[] bmp = Files.readAllBytes(make("plain.bmp", "color=s=16x16", "-pix_fmt bgr24"));
        byte[] masks = Files.readAllBytes(make("masks.bmp", "color=s=15x16", "-pix_fmt rgb565le"));
        byte[] tiff = tiffOf(TIFF_PLAIN, new byte[16 * 16]);
        BitmapFactory.Options options = new BitmapFactory.Options();
        options.inMaxPixels = 64;
        for (byte[] whole : new byte[][] {bmp, masks, tiff}) {
            String path = Files.write(folder.resolve("picture"), whole).toString();
            assertNotNull(BitmapFactory.decodeFile(path, options));
            Files.write(folder.resolve("picture"), Arrays.copyOf(whole, whole.length - 3));
            assertNull(BitmapFactory.decodeFile(path, options));
        }
    }

    @Test
    void aDamagedStripGivesNoSmallerPictureEither() throws Exception {
        Path noise = make("noise.png", "color=s=160x120,noise=alls=100", "");
        byte[] tiff = write("tiff", new IIOImage(ImageIO.read(noise.toFile()), null, null), parameters -> {
            parameters.setCompressionMode(ImageWriteParam.MODE_EXPLICIT);
            parameters.setCompressionType("Deflate");
        });
        String path = Files.write(folder.resolve("strips.tif"), tiff).toString();
        BitmapFactory.Options options = new BitmapFactory.Options();
        options.inMaxPixels = 4; // and so two rows, for which two of the strips are needed
        assertNotNull(BitmapFactory.decodeFile(path, options));
        Arrays.fill(tiff, tiff.length / 4, tiff.length / 3, (byte) 0);
        Files.write(folder.resolve("strips.tif"), tiff);
        assertNull(BitmapFactory.decodeFile(path, options));
    }

    @Test
    void anAnimatedWebpGivesItsFirstPictureAtTheSizeAllowed() throws Exception {
        Path file = make("moving.webp", "color=red:s=90x60,fade=out:0:2", "-frames:v 3 -lossless 1");
        BitmapFactory.Options options = new BitmapFactory.Options();
        options.inMaxPixels = 1000;
        Bitmap bitmap = BitmapFactory.decodeFile(file.toString(), options);
        assertEquals("30 x 20", bitmap.getWidth() + " x " + bitmap.getHeight());
        assertColor(0xFFFF0000L, bitmap.getPixel(29, 19), 4);
    }

    @Test
    void withoutOptionsAPictureKeepsItsSize() throws Exception {
        String path = make("whole.png", "color=s=40x30", "").toString();
        assertEquals(40, BitmapFactory.decodeFile(path, null).getWidth());
    }

    @Test
    void whatIsNoPictureGivesNull() throws Exception {
        shell("echo not a picture > text.jpg; mkfifo pipe.jpg");
        for (String name : new String[] {"text.jpg", "pipe.jpg", "missing.jpg", "."}) {
            assertNull(BitmapLoader.DecodeFile(folder + "/" + name), name);
        }
    }

    @Test
    void turnsTheNinePatchChunkIntoNativeOrder() throws Exception {
        byte[] png = Files.readAllBytes(make("frame.png", "color=s=4x4", ""));
        assertNull(decode(png).getNinePatchChunk());
        Bitmap bitmap = decode(NinePatches.withChunk(png, ninePatch(ByteOrder.BIG_ENDIAN)));
        assertArrayEquals(ninePatch(ByteOrder.nativeOrder()), bitmap.getNinePatchChunk());
    }

    // A left padding of 7, two divisions across, none down, and one colour.
    private static byte[] ninePatch(ByteOrder order) {
        ByteBuffer chunk = ByteBuffer.allocate(44).order(order).put(new byte[] {0, 2, 0, 1}).putInt(12, 7);
        return chunk.position(32).putInt(1).putInt(3).putInt(0xFF102030).array();
    }

    @ParameterizedTest
    @ValueSource(strings = {"-pix_fmt yuvj420p", "-pix_fmt gray -c:v tiff -compression_algo raw"}) // 100 MB
    void aHugePhotoWithAForeignNameLoadsInASmallHeapUnderAnyLocale(String kind) throws Exception {
        make("huge.jpg", "color=red:s=12000x8400", kind);
        String rename = "mv huge.jpg \"$(printf '\\303\\251\\360\\237\\230\\200.jpg')\"";
        String copy = "cp -r \"$1\" lib"; // the path of the build may have letters that this JVM cannot read
        String run = "LC_ALL=C \"$0/bin/java\" -Xmx96m -Djava.library.path=lib -cp lib/morvik-tests.jar \"$2\"";
        String output = shell(rename + " && " + copy + " && " + run + "; status=$?; rm *.jpg; exit $status",
            System.getProperty("java.home"), Build.folder() + "/lib", PrintSize.class.getName());
        assertEquals("4000 x 2800", output.strip());
    }

    static final class PrintSize {
        public static void main(String[] arguments) {
            Bitmap bitmap = BitmapLoader.DecodeFile("é😀.jpg");
            System.out.println(bitmap.getWidth() + " x " + bitmap.getHeight());
        }
    }

    // Each used to take gigabytes, or minutes.
    @Test
    void whatClaimsMoreThanItHoldsIsRefusedInASmallHeap() throws Exception {
        byte[] jpeg = Files.readAllBytes(make("small.jpg", "color=s=16x16", "-pix_fmt yuvj420p"));
        int header = new String(jpeg, StandardCharsets.ISO_8859_1).indexOf("\u00FF\u00C0");
        jpeg[header + 1] = (byte) 0xC2; // progressive, and so decoded as a whole
        ByteBuffer.wrap(jpeg).putInt(header + 5, 0xFFDCFFDC);
        Files.write(folder.resolve("size.jpg"), jpeg);

        byte[] png = Files.readAllBytes(make("small.png", "color=s=16x16", ""));
        byte[] claimed = NinePatches.withChunk(png, "tEXt", new byte[0]);
        ByteBuffer.wrap(claimed).putInt(AFTER_PNG_HEADER, Integer.MAX_VALUE);
        Files.write(folder.resolve("chunk.png"), claimed);

        byte[] tiff = Files.readAllBytes(make("small.tif", "color=s=16x16", "-compression_algo deflate"));
        claimMost(tiff, "\u0016"); // rows in a strip, which means that there is one
        Files.write(folder.resolve("small.tif"), tiff);
        claimMost(tiff, "\u0017"); // bytes in it
        Files.write(folder.resolve("strip.tif"), tiff);

        IIOImage grey = new IIOImage(new BufferedImage(16, 16, BufferedImage.TYPE_BYTE_GRAY), null, null);
        byte[] strip = jpeg(grey, ImageWriteParam.MODE_DEFAULT);
        int size = new String(strip, StandardCharsets.ISO_8859_1).indexOf("\u00FF\u00C2") + 5;
        ByteBuffer.wrap(strip).putInt(size, 0x4E204E20);
        Files.write(folder.resolve("jpeg.tif"), tiffOf(TIFF_JPEG, strip));

        String run = "\"$0/bin/java\" -Xmx96m -Djava.library.path=\"$1\" -cp \"$1/morvik-tests.jar\" \"$2\"";
        String output = shell(run + " size.jpg chunk.png strip.tif jpeg.tif small.tif", System.getProperty("java.home"),
            Build.folder() + "/lib", PrintWhatIsShown.class.getName());
        assertEquals("small.tif", output.strip());
    }

    private static void claimMost(byte[] tiff, String tag) {
        int entry = new String(tiff, StandardCharsets.ISO_8859_1).lastIndexOf(tag + "\u0001\u0004\0\u0001\0\0\0");
        ByteBuffer.wrap(tiff).order(ByteOrder.LITTLE_ENDIAN).putInt(entry + 8, Integer.MAX_VALUE);
    }

    // Grey, of 16 x 16 pixels, in one strip.
    private static byte[] tiffOf(int compression, byte[] strip) {
        byte[] header = HexFormat.of().parseHex("4D4D002A000000080007"
            + "010000030000000100100000" + "010100030000000100100000" // the size
            + "010200030000000100080000" + String.format("0103000300000001%04X0000", compression)
            + "010600030000000100010000" // black is 0
            + "011100040000000100000062" + "0117000400000001" + String.format("%08X", strip.length)
            + "00000000");
        return insert(strip, 0, header);
    }

    static final class PrintWhatIsShown {
        public static void main(String[] files) {
            for (String file : files) {
                if (BitmapLoader.GetFileRotation(file) == 1 && BitmapLoader.DecodeFile(file) != null) {
                    System.out.println(file);
                }
            }
        }
    }

    @Test
    void photosBeyondTheHeapDoNotHangIt() throws Exception {
        make("large.jpg", "color=s=4000x3000", "-pix_fmt yuvj420p");
        String run = "timeout -s KILL 30 \"$0/bin/java\" -Xmx32m -XX:+UseG1GC"
            + " -Djava.library.path=\"$1\" -cp \"$1/morvik-tests.jar\" \"$2\"";
        shell(run, System.getProperty("java.home"), Build.folder() + "/lib", ReadLargePhotos.class.getName());
    }

    static final class ReadLargePhotos {
        static volatile byte[] garbage;

        public static void main(String[] none) {
            Thread other = new Thread(() -> {
                while (true) {
                    garbage = new byte[4000]; // which keeps the collector busy
                }
            });
            other.setDaemon(true);
            other.start();
            IntStream.range(0, 100).parallel().forEach(i -> assertNull(BitmapLoader.DecodeFile("large.jpg")));
        }
    }

    @Test
    void aPhotoMayBeSavedAnewWhileItIsRead() throws Exception {
        Path file = make("edited.webp", "color=s=640x480,format=rgb24,noise=alls=100", "-lossless 1");
        byte[] photo = Files.readAllBytes(file);
        AtomicBoolean isOver = new AtomicBoolean();
        ExecutorService editor = Executors.newSingleThreadExecutor();
        Future<?> edits = editor.submit(() -> {
            while (!isOver.get()) {
                Files.write(file, photo); // after making it empty
            }
            return null;
        });
        for (int i = 0; i < 20; i++) {
            BitmapLoader.DecodeFile(file.toString());
        }
        isOver.set(true);
        edits.get();
        editor.shutdown();
        assertNotNull(BitmapLoader.DecodeFile(file.toString()));
    }
}
