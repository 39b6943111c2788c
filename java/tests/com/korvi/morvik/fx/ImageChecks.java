package com.korvi.morvik.fx;

import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertThrows;

import android.graphics.Bitmap;
import android.graphics.drawable.Drawable;
import com.korvi.testing.Photos;
import com.korvi.testing.SolidDrawable;
import java.io.IOException;
import java.nio.file.Path;
import java.util.Arrays;
import java.util.List;
import java.util.Objects;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

/** Run by tilanofx/src/jni/tests/ViewNativesTest.cpp, which provides the host. */
final class ImageChecks {
    private static final int RED = 0xffff0000;

    private static Bitmap filled(int color) {
        Bitmap bitmap = Bitmap.createBitmap(8, 8, Bitmap.Config.ARGB_8888);
        bitmap.eraseColor(color);
        return bitmap;
    }

    /** Which of the images there are; they are closed. */
    private static List<Boolean> made(FxImage[] images) {
        Arrays.stream(images).filter(Objects::nonNull).forEach(FxImage::close);
        return Arrays.stream(images).map(Objects::nonNull).toList();
    }

    @AfterEach
    void leavesNoImage() {
        assertEquals(0, FxImageManager.getHashSize());
    }

    @Test
    void equalPicturesShareAnImageUntilItsLastPeerIsClosed() {
        FxImage first = FxImageManager.createImage(filled(RED));
        try (FxImage drawn = FxImageManager.createImage(new SolidDrawable(8, 8, RED));
                FxImage other = FxImageManager.createImage(filled(0xff00ff00))) {
            assertEquals(2, FxImageManager.getHashSize());
            first.close();
            first.close();

            assertEquals(2, FxImageManager.getHashSize());
            assertEquals(1, drawn.applyStaticAntiAlias(3));
            assertEquals(0, other.applyStaticAntiAlias(4));
            assertThrows(NullPointerException.class, () -> first.applyStaticAntiAlias(1));
        }
    }

    @Test
    void whatCannotBeReadLeavesAGap(@TempDir Path folder) throws IOException {
        Bitmap recycled = filled(RED);
        recycled.recycle();
        Path photo = folder.resolve("photo.jpg");
        Photos.write(photo, 16, 8, 1);
        List<Boolean> expected = List.of(false, true, false);

        assertEquals(expected, made(FxImageManager.createImageFromBitmaps(new Bitmap[] {null, filled(RED), recycled})));
        assertEquals(expected, made(FxImageManager.createImageFromDrawables(new Drawable[] {null, new SolidDrawable(2, 2, RED), new SolidDrawable(2, 2, 0)})));
        assertEquals(expected, made(FxImageManager.createImageFromPaths(new String[] {null, photo.toString(), folder.toString()})));
        assertNull(FxImageManager.createImageFromPaths(null));
        assertNull(FxImageManager.createImage((String) null));
    }
}
