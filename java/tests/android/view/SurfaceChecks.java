package android.view;

import static org.junit.jupiter.api.Assertions.assertArrayEquals;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.Bitmap;
import android.graphics.SurfaceTexture;
import com.korvi.platform.Screen;
import java.time.Duration;
import java.util.concurrent.atomic.AtomicInteger;
import org.junit.jupiter.api.Test;

/** Surfaces between Java and native drawing. The natives are in the platform's window tests. */
class SurfaceChecks {
    private static final int RED = 0xFFFF0000;
    private static final int BLUE = 0xFF0000FF;

    static {
        System.loadLibrary("zarvojni");
    }

    @Test
    void aScreenGetsTheDrawnPictureUprightWithItsTime() {
        try (Screen screen = new Screen(6, 4)) {
            AtomicInteger announced = new AtomicInteger();
            screen.setListener(announced::incrementAndGet);
            assertNull(screen.getNewest());
            assertFalse(screen.awaitFrames(1, Duration.ZERO));

            assertTrue(drawRedOverBlue(screen.getSurface(), 5_000_000_000L));
            assertTrue(screen.awaitFrames(1, Duration.ZERO));
            assertEquals(1, announced.get());
            Screen.Picture picture = screen.getNewest();
            assertEquals(5_000_000_000L, picture.timeNanos());
            assertEquals(RED, picture.bitmap().getPixel(5, 0));
            assertEquals(BLUE, picture.bitmap().getPixel(0, 3));

            screen.getSurface().release();
            assertFalse(drawRedOverBlue(screen.getSurface(), 0));
        }
    }

    @Test
    void aPostedBitmapIsSampledThroughAnExternalTexture() {
        Bitmap bitmap = Bitmap.createBitmap(1, 2, Bitmap.Config.RGB_565);
        bitmap.setPixels(new int[] {RED, BLUE}, 0, 1, 0, 0, 1, 2);
        SurfaceTexture texture = new SurfaceTexture();
        AtomicInteger announced = new AtomicInteger();
        texture.setOnFrameAvailableListener(source -> announced.incrementAndGet());
        Surface surface = new Surface(texture, 4, 4);

        assertTrue(surface.post(bitmap, 0));
        assertEquals(1, announced.get());
        assertArrayEquals(new int[] {0xFF0000FF, 0x0000FFFF}, sample(texture::updateTexImage));

        texture.release();
        assertFalse(surface.post(bitmap, 0));
    }

    private static native boolean drawRedOverBlue(Surface surface, long timeNanos);

    private static native int[] sample(Runnable latch);
}
