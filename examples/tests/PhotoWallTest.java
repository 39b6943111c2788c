import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertTrue;

import com.korvi.morvik.fx.FxViewObject;
import com.korvi.testing.Photos;
import java.awt.event.MouseEvent;
import java.awt.image.BufferedImage;
import java.nio.file.Path;
import java.time.Duration;
import java.time.Instant;
import java.util.Arrays;
import java.util.List;
import java.util.function.Predicate;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

/** The wall as its window has it, but without one. */
final class PhotoWallTest {
    private static final Duration PATIENCE = Duration.ofSeconds(60);
    private static final int WIDTH = 1280;
    private static final int HEIGHT = 720;

    // As JPEG has them, when nothing is mixed in.
    private static final int RED = 0xfffe0000;
    private static final int GREEN = 0xff00ff01;
    private static final int BLUE = 0xff0000fe;
    private static final int WHITE = 0xffffffff;
    private static final List<Integer> LYING = List.of(RED, GREEN, BLUE, WHITE);
    private static final List<Integer> TURNED = List.of(BLUE, RED, WHITE, GREEN);

    private PhotoWall wall;

    /** The first frame that looks so, row by row. */
    private int[] await(String what, Predicate<int[]> isShown) throws Exception {
        Instant deadline = Instant.now().plus(PATIENCE);
        while (true) {
            FxViewObject.captureNextFrame().get(PATIENCE.toSeconds(), SECONDS);
            BufferedImage picture = new BufferedImage(WIDTH, HEIGHT, BufferedImage.TYPE_INT_RGB);
            wall.paint(picture.getGraphics());
            int[] pixels = picture.getRGB(0, 0, WIDTH, HEIGHT, null, 0, WIDTH);
            if (isShown.test(pixels)) {
                return pixels;
            }
            assertTrue(Instant.now().isBefore(deadline), what);
        }
    }

    /** The colours around a place, as the quarters of a photo have them. */
    private static List<Integer> around(int x, int y, int reach, int[] pixels) {
        int top = (y - reach) * WIDTH + x;
        int bottom = (y + reach) * WIDTH + x;
        return List.of(pixels[top - reach], pixels[top + reach], pixels[bottom - reach], pixels[bottom + reach]);
    }

    /** Whether something bright stands below a photo at the front. */
    private static boolean hasName(int[] pixels) {
        return Arrays.stream(pixels, 670 * WIDTH, HEIGHT * WIDTH).anyMatch(color -> (color & 0xff) > 200);
    }

    private void click(int x, int y) {
        wall.dispatchEvent(new MouseEvent(wall, MouseEvent.MOUSE_PRESSED, 0, 0, x, y, 1, false));
    }

    @Test
    void aPhotoComesToTheFrontWithItsNameAndGoesBack(@TempDir Path folder) throws Exception {
        Path lying = folder.resolve("lying.jpg");
        Path turned = folder.resolve("Übung.jpg");
        Photos.write(lying, 160, 120, 1);
        Photos.write(turned, 160, 120, 6);
        wall = new PhotoWall(System.getProperty("morvik.build") + "/share/morvik/photo-wall",
                List.of(lying.toFile(), turned.toFile()));
        wall.setSize(WIDTH, HEIGHT);

        int[] before = await("both photos", pixels -> around(342, 360, 50, pixels).equals(LYING)
                && around(938, 360, 50, pixels).equals(TURNED) && !hasName(pixels));
        click(900, 320);
        await("the photo at the front", pixels -> around(640, 360, 200, pixels).equals(TURNED) && hasName(pixels));
        click(10, 10);
        await("the wall as it was", pixels -> Arrays.equals(pixels, before));
    }
}
