package com.korvi.brevan.engine;

import static com.korvi.morvik.fx.FxViewObject.FORMAT_RGBA_8888;
import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertNotNull;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.Bitmap;
import com.korvi.morvik.fx.FxImage;
import com.korvi.morvik.fx.FxImageManager;
import com.korvi.morvik.fx.FxObject;
import com.korvi.morvik.fx.FxRunAsync;
import com.korvi.morvik.fx.FxScene;
import com.korvi.morvik.fx.FxTextureLibrary;
import com.korvi.morvik.fx.FxTimelineControl;
import com.korvi.morvik.fx.FxViewObject;
import com.korvi.morvik.fx.controls.FxDynamicImage;
import com.korvi.morvik.fx.controls.FxTextLabel;
import com.korvi.platform.Screen;
import java.util.List;
import java.util.concurrent.CompletableFuture;
import java.util.stream.Stream;
import org.junit.jupiter.api.Test;

/**
 * An application that uses the scene layer beside the highlight engine. highlight/jni/tests/SceneLayerTest.cpp tells
 * what its scene holds.
 */
final class SceneLayerChecks {
    private static final int PATIENCE_SECONDS = 30;
    private static final int ROUNDS = 100;
    private static final int WIDTH = 200;
    private static final int HEIGHT = 100;

    private static void readAndCloseTheThemes() {
        for (int round = 0; round < ROUNDS; ++round) {
            try (ThemeManagerWrapper themes = ThemeManagerWrapper.New(System.getProperty("content.folder"))) {
                assertTrue(themes.getThemeCount() > 0);
            }
        }
    }

    private static FxScene load() {
        FxScene scene = FxScene.create(System.getProperty("scene.file"), true);
        assertNotNull(scene);
        FxObject[] controls = scene.getDescendants(new String[] {"Stage", "Label", "Picture"});
        assertEquals(List.of(true, true, true), Stream.of(controls).map(control -> control != null).toList());
        return scene;
    }

    private static FxImage red() {
        Bitmap bitmap = Bitmap.createBitmap(4, 4, Bitmap.Config.ARGB_8888);
        bitmap.eraseColor(0xffff0000);
        return FxImageManager.createImage(bitmap);
    }

    @Test
    void whatIsMadeWhileTheLastHighlightObjectEndsIsWhole() throws Exception {
        CompletableFuture<Void> highlights = CompletableFuture.runAsync(SceneLayerChecks::readAndCloseTheThemes);
        while (!highlights.isDone()) {
            FxScene scene = load();
            FxTextLabel label = (FxTextLabel) scene.getDescendant("Label");
            label.setString("new");
            assertEquals("new", label.getString());
            assertNotNull(red());
            assertEquals(7, FxRunAsync.Execute(() -> 7).get(PATIENCE_SECONDS, SECONDS));
            scene.destroyScene();
        }
        highlights.join();
    }

    @Test
    void whatWasMadeBeforeShowsAfterwards() throws Exception {
        assertTrue(FxTextureLibrary.addLibraryFromFile(System.getProperty("library.file"), 0));
        FxScene scene = load();
        FxImage image = red();
        List<String> all = List.of("text", "blur", "soft edges", "library", "image");
        assertEquals(all, seenIn(scene, image));
        readAndCloseTheThemes();

        assertEquals(all, seenIn(scene, image));
        assertEquals(all, seenIn(load(), image));
    }

    /** What shows its colour. */
    private static List<String> seenIn(FxScene scene, FxImage image) throws Exception {
        try (Screen screen = new Screen(WIDTH, HEIGHT);
                FxViewObject view = FxViewObject.create(null)) {
            view.setSurface(screen.getSurface(), FORMAT_RGBA_8888, WIDTH, HEIGHT, WIDTH, HEIGHT);
            view.addScene(scene);
            ((FxDynamicImage) scene.getDescendant("Picture")).setImage(image);
            FxTimelineControl stage = (FxTimelineControl) scene.getChild("Stage");
            Bitmap picture = stage.getSnapshot(null, 1).get(PATIENCE_SECONDS, SECONDS);
            view.removeScene(scene);
            record Spot(String what, int x, int y, int color) {}
            return Stream.of(
                            new Spot("text", 47, 22, 0xffffffff),
                            new Spot("blur", 10, 60, 0xff00ff00),
                            new Spot("soft edges", 40, 60, 0xff0000ff),
                            new Spot("library", 70, 60, 0xffffff00),
                            new Spot("image", 100, 60, 0xffff0000))
                    .filter(spot -> picture.getPixel(spot.x, spot.y) == spot.color)
                    .map(Spot::what)
                    .toList();
        }
    }
}
