package com.korvi.morvik.fx.controls;

import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.Bitmap;
import android.graphics.SurfaceTexture;
import android.view.Surface;
import com.korvi.morvik.fx.FxFuture;
import java.util.List;
import org.junit.jupiter.api.Test;

/** The scene has two blue sprites of 24 by 16 pixels: Streaming at the left, and Video 32 pixels further right. */
final class SurfaceControlChecks extends ShownScene {
    private final FxStreamingTexture streaming = (FxStreamingTexture) scene.getChild("Streaming");
    private final FxVideoTexture video = (FxVideoTexture) scene.getChild("Video");

    /** Of that colour, but for a white top left corner. */
    private static boolean post(SurfaceTexture texture, int color) {
        Bitmap picture = plain(24, 16, color);
        picture.setPixels(new int[] {WHITE}, 0, 1, 0, 0, 1, 1);
        Surface surface = new Surface(texture, 24, 16);
        boolean taken = surface.post(picture, 0);
        surface.release();
        return taken;
    }

    private void assertPicturesWakeTheHost(SurfaceTexture texture, int left) {
        for (int color : List.of(RED, GREEN)) {
            awaitRest();
            assertTrue(post(texture, color));
            awaitPixel(left + 12, 8, color);
            assertEquals(List.of(WHITE, color), List.of(pixel(left, 0), pixel(left + 23, 15)));
        }
    }

    @Test
    void neitherShowsAnythingAtFirst() {
        awaitRest();
        assertEquals(List.of(BACKGROUND, BACKGROUND), List.of(pixel(12, 8), pixel(44, 8)));
    }

    @Test
    void aStreamingTextureShowsPicturesUntilItIsReleasedAndCanStartAgain() {
        assertPicturesWakeTheHost(streaming.getSurfaceTexture(), 0);
        streaming.releaseSurfaceTexture();
        awaitPixel(12, 8, BACKGROUND);
        assertPicturesWakeTheHost(streaming.getSurfaceTexture(), 0);
    }

    @Test
    void aVideoTextureShowsPicturesUntilItIsReleasedAndCanStartAgain() {
        awaitRest();
        assertPicturesWakeTheHost(video.getSurfaceTexture(), 32);
        assertTrue(video.releaseSurfaceTexture());
        assertFalse(video.releaseSurfaceTexture());
        awaitFrame(() -> pixel(44, 8) != GREEN, () -> "the last picture stays");
        assertPicturesWakeTheHost(video.getSurfaceTexture(), 32);
    }

    @Test
    void whatIsBehindShowsThroughTheirPictures() {
        awaitRest();
        assertShowsThrough(streaming.getSurfaceTexture(), 0);
        assertShowsThrough(video.getSurfaceTexture(), 32);
    }

    private void assertShowsThrough(SurfaceTexture texture, int left) {
        post(texture, 0);
        awaitPixel(left, 0, WHITE);
        assertEquals(BACKGROUND, pixel(left + 12, 8));

        post(texture, 0x80ff0000);
        awaitFrame(() -> pixel(left + 12, 8) != BACKGROUND, () -> "half-clear red does not show");
        int red = pixel(left + 12, 8) >> 16 & 0xff;
        assertEquals((0xff + (BACKGROUND >> 16 & 0xff)) / 2, red, 2);
    }

    @Test
    void aPictureOfTheSceneIsBackAsItWasAfterItsTextureHasStreamed() {
        FxStreamingTexture borrower = (FxStreamingTexture) scene.getChild("Borrower");
        awaitRest();
        int halfClearRed = pixel(44, 32);
        assertEquals(halfClearRed, pixel(12, 32));

        post(borrower.getSurfaceTexture(), GREEN);
        awaitPixel(44, 32, GREEN);
        borrower.releaseSurfaceTexture();
        awaitFrame(() -> pixel(44, 32) != GREEN, () -> "the last picture stays");
        assertEquals(List.of(halfClearRed, halfClearRed), List.of(pixel(12, 32), pixel(44, 32)));
    }

    @Test
    void unloadingTheSceneCutsTheProducerOff() {
        SurfaceTexture texture = streaming.getSurfaceTexture();
        Surface surface = new Surface(texture, 24, 16);
        scene.unload();
        awaitRest();
        assertFalse(surface.post(plain(24, 16, RED), 0));
        surface.release();
    }

    @Test
    void theBackBufferIsBlankAndAsLargeAsTheSprite() {
        Bitmap buffer = streaming.getBackbuffer();
        assertEquals(List.of(24, 16, 0), List.of(buffer.getWidth(), buffer.getHeight(), buffer.getPixel(1, 1)));
        assertEquals(Bitmap.Config.ARGB_8888, buffer.getConfig());
    }

    @Test
    void aSwapIsAnsweredByAHostAtRestWhenThePictureIsOnScreen() throws Exception {
        SurfaceTexture texture = streaming.getSurfaceTexture();
        awaitRest();
        FxFuture<Boolean> first = new FxFuture<>();
        FxFuture<Boolean> second = new FxFuture<>();
        post(texture, RED);
        assertTrue(streaming.swap(null, null));
        assertTrue(streaming.swap(first, second));

        assertTrue(first.get(PATIENCE.toSeconds(), SECONDS));
        assertTrue(second.get(PATIENCE.toSeconds(), SECONDS));
        assertEquals(RED, pixel(12, 8));
        awaitRest();
    }

    @Test
    void aViewThatDoesNotRenderGivesNoVideoSurface() {
        view.pauseRendering();
        awaitRest();
        assertNull(video.getSurfaceTexture());
    }
}
