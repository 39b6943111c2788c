package com.korvi.morvik.fx.controls;

import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertThrows;

import android.graphics.Bitmap;
import android.graphics.BitmapFactory;
import android.graphics.NinePatch;
import android.graphics.PointF;
import android.graphics.Rect;
import android.graphics.drawable.Drawable;
import android.graphics.drawable.NinePatchDrawable;
import com.korvi.morvik.fx.FxImage;
import com.korvi.morvik.fx.FxImageManager;
import com.korvi.testing.NinePatches;
import com.korvi.testing.Photos;
import com.korvi.testing.SolidDrawable;
import java.awt.image.BufferedImage;
import java.io.IOException;
import java.nio.file.Path;
import java.util.List;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import javax.imageio.ImageIO;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

/**
 * The scene has two dynamic images whose stubs are blue squares of 24 pixels: Plain, at the left, with a sprite inside
 * another timeline, and Patched, 32 pixels further right, with a nine-patch whose top row is white.
 */
final class DynamicImageChecks extends ShownScene {
    private final FxDynamicImage plain = (FxDynamicImage) scene.getChild("Plain");
    private final FxDynamicImage patched = (FxDynamicImage) scene.getChild("Patched");

    /** Green, in a red border of 2 pixels that does not stretch. */
    private static Drawable framed(Path file) throws IOException {
        BufferedImage picture = new BufferedImage(8, 8, BufferedImage.TYPE_INT_ARGB);
        for (int y = 0; y < 8; ++y) {
            for (int x = 0; x < 8; ++x) {
                picture.setRGB(x, y, Math.min(x, y) < 2 || Math.max(x, y) >= 6 ? RED : GREEN);
            }
        }
        ImageIO.write(picture, "png", file.toFile());
        NinePatches.addSpans(file.toString(), "3", "5");
        Bitmap bitmap = BitmapFactory.decodeFile(file.toString(), new BitmapFactory.Options());
        return new NinePatchDrawable(new NinePatch(bitmap, bitmap.getNinePatchChunk()));
    }

    @Test
    void everyKindOfSourceShowsAndWhatCannotBeReadBringsBackTheStub(@TempDir Path folder) throws Exception {
        awaitPixel(12, 12, BLUE);
        plain.setImage(plain(3, 5, RED));
        awaitPixel(12, 12, RED);
        plain.setImage(new SolidDrawable(4, 4, GREEN));
        awaitPixel(12, 12, GREEN);
        plain.setImage((Drawable) null);
        awaitPixel(12, 12, BLUE);

        try (FxImage image = FxImageManager.createImage(plain(1, 1, WHITE))) {
            plain.setImage(image);
            patched.setImageWithRange(image, new Rect(0, 0, 1, 1));
        }
        awaitPixel(12, 12, WHITE);
        assertEquals(BLUE, pixel(44, 12));
        plain.setImage(folder.resolve("missing.jpg").toString());
        awaitPixel(12, 12, BLUE);

        Path photo = folder.resolve("upside down.jpg");
        Photos.write(photo, 64, 64, 3);
        plain.setImage(photo.toString());
        awaitPixel(4, 4, WHITE);
    }

    @Test
    void aNinePatchKeepsItsBorderOnEitherKindOfStub(@TempDir Path folder) throws Exception {
        for (FxDynamicImage image : List.of(plain, patched)) {
            int left = image == plain ? 0 : 32;
            image.setImage(framed(folder.resolve("frame.9.png")));
            awaitPixel(left + 12, 12, GREEN);
            assertEquals(
                    List.of(RED, GREEN, GREEN, RED, BACKGROUND),
                    List.of(1, 2, 21, 22, 24).stream().map(x -> pixel(left + x, 12)).toList());
            PointF size = image.getSize();
            assertEquals(List.of(24f, 24f), List.of(size.x, size.y));

            image.setImage(plain(2, 2, WHITE));
            awaitPixel(left + 1, 12, WHITE);
            image.setImage((Bitmap) null);
            awaitPixel(left + 1, 12, BLUE);
        }
    }

    @Test
    void aClearedStubIsCutAsItWasAtFirst(@TempDir Path folder) throws Exception {
        awaitPixel(44, 20, BLUE);
        int belowTheTopRow = pixel(44, 1);

        patched.setImage(framed(folder.resolve("frame.9.png")));
        awaitPixel(44, 20, GREEN);
        patched.setImage((Bitmap) null);
        awaitPixel(44, 20, BLUE);
        assertEquals(belowTheTopRow, pixel(44, 1));
    }

    @Test
    void loadingLoopsUntilItFails() throws Exception {
        awaitRest();
        BlockingQueue<String> ends = new LinkedBlockingQueue<>();
        plain.getPlaybackCompleteSource().bind(info -> ends.add(info.markerName()));

        plain.setLoading();
        for (String marker : List.of("unloaded_to_loading", "loading_loop", "loading_loop")) {
            assertEquals(marker, ends.poll(PATIENCE.toSeconds(), SECONDS));
        }
        plain.setFailed();
        awaitFrame(() -> plain.getFrame() >= 40, () -> "the marker of failure does not play");
    }

    @Test
    void aControlThatIsGoneThrows() {
        plain.close();
        assertThrows(NullPointerException.class, () -> plain.setImage(plain(1, 1, RED)));
        assertThrows(NullPointerException.class, plain::getSize);
    }
}
