package com.korvi.morvik.fx;

import static com.korvi.morvik.fx.FxViewObject.ACTION_CANCEL;
import static com.korvi.morvik.fx.FxViewObject.ACTION_DOWN;
import static com.korvi.morvik.fx.FxViewObject.ACTION_OUTSIDE;
import static com.korvi.morvik.fx.FxViewObject.ACTION_POINTER_DOWN;
import static com.korvi.morvik.fx.FxViewObject.ACTION_POINTER_UP;
import static com.korvi.morvik.fx.FxViewObject.ACTION_UP;
import static com.korvi.morvik.fx.FxViewObject.FORMAT_RGBA_8888;
import static com.korvi.morvik.fx.FxViewObject.SENSOR_ALL;
import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertNotNull;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertThrows;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.content.Context;
import android.graphics.Bitmap;
import com.korvi.platform.Screen;
import com.korvi.testing.SteppedHost;
import java.nio.file.Path;
import java.time.Duration;
import java.util.List;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.BeforeEach;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

/**
 * The Java half of tilanofx/src/jni/tests/ViewNativesTest.cpp. Its scene has a picture of 32 by 24 pixels in the top left
 * corner, red above left and white below right, which reports touches and sensors as sound effects.
 */
final class ViewChecks {
    private static final Duration PATIENCE = Duration.ofSeconds(30);
    private static final int RED = 0xffff0000;
    private static final int WHITE = 0xffffffff;
    private static final int BACKGROUND = 0xff204080;

    private final BlockingQueue<Integer> sounds = new LinkedBlockingQueue<>();
    private final FxView javaView = sounds::add;
    private final FxViewObject view = FxViewObject.create(javaView);
    private final Screen screen = new Screen(64, 48);
    private FxScene scene;

    private FxScene createScene(String path) {
        try (FxSceneLoader loader = FxSceneLoader.create(path)) {
            return view.createScene(loader, true);
        }
    }

    private void showOn(Screen target, int width, int height) {
        view.setSurface(target.getSurface(), FORMAT_RGBA_8888, width, height, width, height);
    }

    private static Bitmap nextFrame() throws Exception {
        return FxViewObject.captureNextFrame().get(PATIENCE.toSeconds(), SECONDS);
    }

    private static void assertShowsScene(Bitmap picture) {
        assertEquals(List.of(RED, WHITE, BACKGROUND), List.of(picture.getPixel(4, 4), picture.getPixel(28, 20), picture.getPixel(36, 28)));
    }

    private void loop() {
        scene.playMarker("Loop", PlaybackMode.LOOP, 1, false, 0, Easing.LINEAR);
    }

    @BeforeEach
    void show() throws Exception {
        view.setClearColor(BACKGROUND);
        scene = createScene(System.getProperty("scene.file"));
        showOn(screen, 64, 48);
        nextFrame();
    }

    @AfterEach
    void close() {
        view.close();
        scene.close();
        screen.close();
    }

    @Test
    void theSurfaceAndBothCapturesShowTheScene() throws Exception {
        assertShowsScene(screen.getNewest().bitmap());
        assertShowsScene(nextFrame());
        assertShowsScene(FxViewObject.captureBackBuffer());
    }

    @Test
    void aCaptureEndsEvenIfTheLastViewGoesFirst() throws Exception {
        assertShowsScene(captureAndThen(view::pauseRendering));
        view.resumeRendering();
        assertNull(captureAndThen(view::close));
    }

    private static Bitmap captureAndThen(Runnable change) throws Exception {
        FxFuture<FxFuture<Bitmap>> picture = FxRunAsync.Execute(() -> {
            FxFuture<Bitmap> nextFrame = FxViewObject.captureNextFrame();
            change.run();
            return nextFrame;
        });
        return picture.get().get(PATIENCE.toSeconds(), SECONDS);
    }

    @Test
    void framesComeNoFasterThanTheRateAndOnlyWhileSomethingMoves() throws Exception {
        long start = System.nanoTime();
        loop();
        assertTrue(screen.awaitFrames(screen.getFrameCount() + 30, PATIENCE));
        assertTrue(System.nanoTime() - start > Duration.ofMillis(850).toNanos());

        scene.stop();
        nextFrame();
        assertFalse(screen.awaitFrames(screen.getFrameCount() + 3, Duration.ofMillis(400)));
    }

    @Test
    void aViewAtRestShowsThatASceneHasGoneOrCome() throws Exception {
        scene.stop();
        restAndThenAwait(() -> view.removeScene(scene), BACKGROUND);
        restAndThenAwait(() -> view.addScene(scene), RED);
        restAndThenAwait(scene::destroyScene, BACKGROUND);
    }

    private void restAndThenAwait(Runnable change, int topLeft) {
        while (screen.awaitFrames(screen.getFrameCount() + 1, Duration.ofMillis(150))) {}
        long frames = screen.getFrameCount();
        change.run();
        do {
            assertTrue(screen.awaitFrames(++frames, PATIENCE));
        } while (screen.getNewest().bitmap().getPixel(4, 4) != topLeft);
    }

    @Test
    void sizesThatMakeNoSenseDoNoLastingHarm() throws Exception {
        for (int size : new int[] {0, -1}) {
            showOn(screen, size, size);
            view.onTouchEvent(ACTION_DOWN, 0, Float.NaN, 1);
            assertNull(nextFrame());
        }
        showOn(screen, 64, 48);
        assertShowsScene(nextFrame());
    }

    @Test
    void cullingKeepsWhatIsInSight() throws Exception {
        FxViewObject.enableViewportCulling(true);
        assertShowsScene(nextFrame());
        FxViewObject.enableViewportCulling(false);
    }

    @Test
    void trimmedMemoryIsFilledAgain() throws Exception {
        FxHost.TrimMemory();
        SteppedHost.settle();
        assertShowsScene(nextFrame());
    }

    @Test
    void librariesLoadFromAContentFile() {
        assertTrue(view.loadLibraries(System.getProperty("scene.file")));
        assertFalse(view.loadLibraries("/no/such.tln"));
        assertFalse(view.loadLibraries(null));
    }

    @Test
    void withoutItsPlugInTheLivePreviewOnlyNamesTheView() {
        view.setLivePreviewDescription("Stage");
        assertEquals("Stage", view.getName());
        assertFalse(view.initLivePreviewHost(0, 65001));
        view.waitForLivePreviewConnected();
        FxViewObject.shutdownLivePreviewHost();
    }

    @Test
    void surfacesComeChangeSizeAndGo() throws Exception {
        loop();
        try (Screen larger = new Screen(100, 40)) {
            showOn(larger, 100, 40);
            long framesOfFirst = screen.getFrameCount();
            assertTrue(larger.awaitFrames(3, PATIENCE));
            assertShowsScene(larger.getNewest().bitmap());
            assertEquals(BACKGROUND, larger.getNewest().bitmap().getPixel(99, 39));
            assertEquals(framesOfFirst, screen.getFrameCount());

            view.setSurface(null, FORMAT_RGBA_8888, 100, 40, 100, 40);
            long framesOfLarger = larger.getFrameCount();
            nextFrame();
            showOn(screen, 64, 48);
            assertTrue(screen.awaitFrames(framesOfFirst + 3, PATIENCE));
            assertShowsScene(screen.getNewest().bitmap());
            assertEquals(framesOfLarger, larger.getFrameCount());
        }
    }

    @Test
    void aPausedViewDrawsAgainWhenItIsResumed() {
        loop();
        view.pauseRendering();
        view.getChildCount(); // waits for the pause
        long frames = screen.getFrameCount();
        assertFalse(screen.awaitFrames(frames + 1, Duration.ofMillis(200)));

        view.resumeRendering();
        assertTrue(screen.awaitFrames(frames + 3, PATIENCE));
    }

    @Test
    void touchesReachTheControlUnderThem() throws Exception {
        final int down = 1;
        final int move = 2;
        final int up = 3;
        final int cancel = 4;
        assertFalse(view.onTouchEvent(7, 0, 10, 10));
        assertFalse(view.onTouchEvent(-1, 0, 10, 10));
        view.onTouchEvent(ACTION_DOWN, 0, 50, 40);
        view.onTouchEvent(ACTION_UP, 0, 10, 10);
        for (int action : new int[] {ACTION_POINTER_DOWN, ACTION_OUTSIDE, ACTION_POINTER_UP, ACTION_DOWN, ACTION_CANCEL}) {
            assertTrue(view.onTouchEvent(action, 0, 10, 10));
        }

        for (int expected : new int[] {down, move, up, down, cancel}) {
            assertEquals(expected, sounds.poll(PATIENCE.toSeconds(), SECONDS));
        }
    }

    @Test
    void sensorsHaveOneToThreeValues() {
        assertFalse(view.onSensorChanged(0, new float[] {1}));
        assertFalse(view.onSensorChanged(9, new float[] {1}));
        assertFalse(view.onSensorChanged(SENSOR_ALL, null));
        assertFalse(view.onSensorChanged(SENSOR_ALL, new float[4]));
        assertTrue(view.onSensorChanged(SENSOR_ALL, new float[] {1, 2}));
        assertTrue(view.onSensorChanged(SENSOR_ALL, new float[] {1, 2, 3}));
        view.clearJavaView();
        assertTrue(view.onSensorChanged(SENSOR_ALL, new float[] {1}));

        assertEquals(List.of(9120, 9123), List.copyOf(sounds));
    }

    @Test
    void aSceneIsInOneViewAtATime() throws Exception {
        try (FxViewObject other = FxViewObject.create(null)) {
            assertThrows(IllegalArgumentException.class, () -> other.addScene(scene));
            assertEquals(1, view.getChildCount());

            view.removeScene(scene);
            other.addScene(scene);
            assertEquals(1, other.getChildCount());
            assertEquals(BACKGROUND, nextFrame().getPixel(4, 4));
        }
    }

    @Test
    void scenesAreFoundInThePackages() {
        String folder = System.getProperty("scene.package");
        view.setJavaContext(null);
        assertNull(createScene("main.tln"));
        FxViewObject.setPackageResourcePath(folder);
        assertNotNull(createScene("main.tln"));
        view.setJavaContext(new Context(Path.of(folder)));
        assertNotNull(createScene("MAIN.tln"));
    }

    @Test
    void aClosedViewThrowsUnlessItIsBeingTakenDown() {
        view.close();
        SteppedHost.settle(); // a frame that is under way still holds the view
        assertFalse(scene.isFileLoaded());
        view.pauseRendering();
        view.clearJavaView();
        assertThrows(NullPointerException.class, view::resumeRendering);
        assertThrows(NullPointerException.class, () -> showOn(screen, 64, 48));
        assertThrows(NullPointerException.class, () -> view.addScene(scene));
    }

    @Test
    void aPerformanceLogIsWrittenAndSummedUp(@TempDir Path folder) throws Exception {
        String log = folder.resolve("frames.txt").toString();
        assertTrue(FxPerfLog.setLoggingFile(log));
        assertEquals(log, FxPerfLog.getLoggingFile());
        assertTrue(FxPerfLog.startLogging());
        loop();
        assertTrue(screen.awaitFrames(screen.getFrameCount() + 5, PATIENCE));
        FxPerfLog.stopLogging();

        String draws = "Graphics Draw Calls";
        assertTrue(FxPerfLog.openFileForSummary(log));
        FxPerfLog.includeFramesWithBoundaries(draws, 1, 100);
        FxPerfLog.addColumnToProcess(draws);
        FxPerfLog.process();
        assertEquals(1, FxPerfLog.getAverage(draws));
        assertEquals(-1, FxPerfLog.getStandardDeviation("No such column"));
        assertTrue(FxPerfLog.writeSummaryFile(folder.resolve("summary.txt").toString()));
    }
}
