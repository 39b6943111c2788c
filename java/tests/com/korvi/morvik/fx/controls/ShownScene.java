package com.korvi.morvik.fx.controls;

import static com.korvi.morvik.fx.FxViewObject.FORMAT_RGBA_8888;
import static org.junit.jupiter.api.Assertions.assertTrue;
import static org.junit.jupiter.api.Assertions.fail;

import android.graphics.Bitmap;
import com.korvi.morvik.fx.FxScene;
import com.korvi.morvik.fx.FxViewObject;
import com.korvi.platform.Screen;
import java.time.Duration;
import java.time.Instant;
import java.util.function.BooleanSupplier;
import java.util.function.Supplier;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.BeforeEach;

/** Shows the scene of tilanofx/src/jni/tests/ControlNativesTest.cpp on a screen of 64 by 48 pixels. */
abstract class ShownScene {
    static final Duration PATIENCE = Duration.ofSeconds(30);
    static final int RED = 0xffff0000;
    static final int GREEN = 0xff00ff00;
    static final int BLUE = 0xff0000ff;
    static final int WHITE = 0xffffffff;
    static final int BACKGROUND = 0xff204080;

    final FxViewObject view = FxViewObject.create(null);
    final FxScene scene = FxScene.create(System.getProperty("scene.file"), true);
    private final Screen screen = new Screen(64, 48);

    static Bitmap plain(int width, int height, int color) {
        Bitmap bitmap = Bitmap.createBitmap(width, height, Bitmap.Config.ARGB_8888);
        bitmap.eraseColor(color);
        return bitmap;
    }

    @BeforeEach
    void show() {
        view.setClearColor(BACKGROUND);
        view.addScene(scene);
        view.setSurface(screen.getSurface(), FORMAT_RGBA_8888, 64, 48, 64, 48);
        assertTrue(screen.awaitFrames(1, PATIENCE));
    }

    @AfterEach
    void close() {
        scene.destroyScene();
        view.close();
        screen.close();
    }

    int pixel(int x, int y) {
        return screen.getNewest().bitmap().getPixel(x, y);
    }

    /** Asks for no frame: the host must draw one by itself. */
    void awaitPixel(int x, int y, int color) {
        awaitFrame(() -> pixel(x, y) == color, () -> "(%d, %d) is %08x, not %08x".formatted(x, y, pixel(x, y), color));
    }

    void awaitFrame(BooleanSupplier isAwaited, Supplier<String> failure) {
        Instant deadline = Instant.now().plus(PATIENCE);
        for (long seen = screen.getFrameCount(); !isAwaited.getAsBoolean(); ++seen) {
            if (Instant.now().isAfter(deadline) || !screen.awaitFrames(seen + 1, PATIENCE)) {
                fail(failure);
            }
        }
    }

    /** Until no more frames come. */
    void awaitRest() {
        Instant deadline = Instant.now().plus(PATIENCE);
        while (screen.awaitFrames(screen.getFrameCount() + 1, Duration.ofMillis(200))) {
            assertTrue(Instant.now().isBefore(deadline), "the host does not come to rest");
        }
    }
}
