package com.korvi.morvik.fx.controls;

import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertThrows;

import android.graphics.Bitmap;
import android.graphics.NinePatch;
import android.graphics.PointF;
import android.graphics.Rect;
import android.graphics.drawable.Drawable;
import android.graphics.drawable.NinePatchDrawable;
import com.korvi.morvik.fx.FxImage;
import com.korvi.morvik.fx.FxImageManager;
import com.korvi.testing.Photos;
import com.korvi.testing.SolidDrawable;
import java.lang.reflect.Field;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.nio.file.Path;
import java.util.List;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

/**
 * The scene has two dynamic images whose stubs are blue squares of 24 pixels: Plain, at the left, with a sprite inside
 * another timeline, and Patched, 32 pixels further right, with a nine-patch.
 */
final class DynamicImageChecks extends ShownScene {
    private final FxDynamicImage plain = (FxDynamicImage) scene.getChild("Plain");
    private final FxDynamicImage patched = (FxDynamicImage) scene.getChild("Patched");

    /** Green, in a red border of 2 pixels that does not stretch. */
    private static Drawable framed() throws ReflectiveOperationException {
        Bitmap bitmap = plain(8, 8, RED);
        bitmap.setPixels(new int[] {GREEN, GREEN, GREEN, GREEN}, 0, 0, 2, 2, 4, 4);
        ByteBuffer chunk = ByteBuffer.allocate(48).order(ByteOrder.nativeOrder());
        chunk.put(new byte[] {0, 2, 2, 0}).position(32).putInt(3).putInt(5).putInt(3).putInt(5);
        Field decodedChunk = Bitmap.class.getDeclaredField("mNinePatchChunk");
        decodedChunk.setAccessible(true);
        decodedChunk.set(bitmap, chunk.array());
        return new NinePatchDrawable(new NinePatch(bitmap, chunk.array()));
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
    void aNinePatchKeepsItsBorderOnEitherKindOfStub() throws Exception {
        for (FxDynamicImage image : List.of(plain, patched)) {
            int left = image == plain ? 0 : 32;
            image.setImage(framed());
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
