package android.graphics;

import static org.junit.jupiter.api.Assertions.assertArrayEquals;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertThrows;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.drawable.BitmapDrawable;
import android.graphics.drawable.Drawable;
import android.graphics.drawable.NinePatchDrawable;
import java.io.IOException;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Arrays;
import java.util.function.IntBinaryOperator;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.params.ParameterizedTest;
import org.junit.jupiter.params.provider.CsvSource;

class BitmapTest {
    private static final int BLACK = 0xFF000000;
    private static final int WHITE = 0xFFFFFFFF;
    private static final int RED = 0xFFFF0000;
    private static final int GREEN = 0xFF00FF00;
    private static final int BLUE = 0xFF0000FF;

    private static Bitmap paint(int width, int height, IntBinaryOperator colorAt) {
        int[] colors = new int[width * height];
        Arrays.setAll(colors, i -> colorAt.applyAsInt(i % width, i / width));
        Bitmap bitmap = Bitmap.createBitmap(width, height, Bitmap.Config.ARGB_8888);
        bitmap.setPixels(colors, 0, width, 0, 0, width, height);
        return bitmap;
    }

    private static int[] colorsOf(Bitmap bitmap) {
        int[] colors = new int[bitmap.getWidth() * bitmap.getHeight()];
        bitmap.getPixels(colors, 0, bitmap.getWidth(), 0, 0, bitmap.getWidth(), bitmap.getHeight());
        return colors;
    }

    @ParameterizedTest
    @CsvSource({"ARGB_8888, 88FF0000", "ARGB_4444, 88FF0000", "RGB_565, FF8C0000", "ALPHA_8, 88000000"})
    void everyConfigKeepsWhatItCanOfAColourThroughScaling(Bitmap.Config config, String expected) {
        Bitmap bitmap = Bitmap.createBitmap(7, 5, config);
        bitmap.eraseColor(0x88FF0000);
        for (boolean filter : new boolean[] {true, false}) {
            Bitmap scaled = Bitmap.createScaledBitmap(bitmap, 3, 11, filter);
            assertEquals(config, scaled.getConfig());
            assertEquals(expected, String.format("%08X", scaled.getPixel(2, 10)));
        }
    }

    @ParameterizedTest
    @CsvSource({"1, 320", "1, 490", "1, 333", "2, 160", "3, 100", "1, 3"})
    void fineStripesScaleToAnEvenGrey(int stripeWidth, int side) {
        Bitmap columns = paint(1000, 8, (x, y) -> x / stripeWidth % 2 == 0 ? BLACK : WHITE);
        Bitmap rows = paint(8, 1000, (x, y) -> y / stripeWidth % 2 == 0 ? BLACK : WHITE);
        for (Bitmap scaled : new Bitmap[] {
                 Bitmap.createScaledBitmap(columns, side, 1, true), Bitmap.createScaledBitmap(rows, 1, side, true)}) {
            int[] colors = colorsOf(scaled);
            for (int i = 1; i < side - 1; i++) {
                assertEquals(128, colors[i] & 0xFF, 16, "pixel " + i); // a plain box is off by 43, two rows by 128
            }
        }
    }

    @ParameterizedTest
    @CsvSource({"70, 45", "333, 401", "200, 37"})
    void scalingLeavesEveryPlaceWhereItWas(int width, int height) {
        Bitmap ramps = paint(200, 200, (x, y) -> BLACK | x << 16 | y);
        Bitmap scaled = Bitmap.createScaledBitmap(ramps, width, height, true);
        int[] colors = colorsOf(scaled);
        for (int i = 0; i < colors.length; i++) {
            assertEquals((i % width + 0.5) * 200 / width - 0.5, colors[i] >> 16 & 0xFF, 1.5);
            assertEquals((i / width + 0.5) * 200 / height - 0.5, colors[i] & 0xFF, 1.5);
            assertEquals(0xFF, colors[i] >>> 24);
        }
    }

    @Test
    void misuseThrows() {
        Bitmap.Config config = Bitmap.Config.ARGB_8888;
        Bitmap bitmap = Bitmap.createBitmap(2, 2, config);
        assertThrows(IllegalArgumentException.class, () -> Bitmap.createBitmap(0, 1, config));
        assertThrows(OutOfMemoryError.class, () -> Bitmap.createBitmap(1 << 30, 1 << 30, config));
        assertThrows(IndexOutOfBoundsException.class, () -> bitmap.getPixel(2, 0));
        assertThrows(IndexOutOfBoundsException.class, () -> bitmap.setPixels(new int[3], 0, 2, 0, 0, 2, 2));
        bitmap.recycle();
        assertThrows(IllegalStateException.class, () -> bitmap.getPixel(0, 0));
    }

    @Test
    void droppedBitmapsGiveTheirMemoryBack() throws IOException {
        long before = residentMegabytes();
        for (int i = 0; i < 1000; i++) {
            Bitmap.createBitmap(1000, 1000, Bitmap.Config.ARGB_8888).eraseColor(RED);
            long growth = residentMegabytes() - before;
            assertTrue(growth < 1000, "grown by " + growth + " MB after " + i + " bitmaps of 4 MB");
        }
    }

    private static long residentMegabytes() throws IOException {
        long pages = Long.parseLong(Files.readString(Path.of("/proc/self/statm")).split(" ")[1]);
        return pages * 4096 >> 20;
    }

    @Test
    void aDrawableIsLaidOverTheCanvasAndCutAtItsEdges() {
        Bitmap target = Bitmap.createBitmap(3, 1, Bitmap.Config.ARGB_8888);
        Canvas canvas = new Canvas(target);
        canvas.drawColor(BLUE);
        Drawable veil = new BitmapDrawable(paint(1, 1, (x, y) -> 0x80FF0000));
        veil.setBounds(-5, -5, 2, 5);
        veil.draw(canvas);
        assertArrayEquals(new int[] {0xFF80007F, 0xFF80007F, BLUE}, colorsOf(target));
    }

    @Test
    void aNinePatchStretchesOnlyItsMiddle() {
        ByteBuffer chunk = ByteBuffer.allocate(48).order(ByteOrder.nativeOrder());
        chunk.put(new byte[] {0, 2, 2, 0}).position(32).putInt(1).putInt(2).putInt(0).putInt(1);
        int[] columns = {RED, GREEN, BLUE};
        Drawable drawable = new NinePatchDrawable(new NinePatch(paint(3, 1, (x, y) -> columns[x]), chunk.array()));
        Bitmap target = Bitmap.createBitmap(5, 1, Bitmap.Config.ARGB_8888);
        drawable.setBounds(0, 0, 5, 1);
        drawable.draw(new Canvas(target));
        assertArrayEquals(new int[] {RED, GREEN, GREEN, GREEN, BLUE}, colorsOf(target));
    }
}
