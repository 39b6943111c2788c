package com.korvi.brevan.engine;

import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.Bitmap;
import com.korvi.brevan.IMediaItem;
import com.korvi.brevan.IPlayerListener;
import com.korvi.morvik.fx.FxAnimationBundle;
import com.korvi.morvik.fx.FxImageManager;
import com.korvi.morvik.fx.FxRunAsync;
import com.korvi.morvik.fx.FxScene;
import com.korvi.morvik.fx.FxSceneLoader;
import com.korvi.morvik.fx.FxTimelineAnimation;
import com.korvi.morvik.fx.FxViewObject;
import com.korvi.morvik.fx.NativeId;
import com.korvi.platform.Screen;
import com.korvi.testing.Build;
import java.nio.file.Path;
import java.time.Duration;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.CountDownLatch;
import java.util.concurrent.atomic.AtomicInteger;
import java.util.function.Supplier;
import org.junit.jupiter.api.Test;

/** An application closes things whenever it likes: also under a lock that one of its listeners takes. */
final class ClosingTest {
    private static final int PATIENCE_SECONDS = 3;
    private static final Path CONTENT = Build.folder().resolve("share/morvik/content");
    private static final String SCENE = CONTENT.resolve("endplates/endplate.android.tln").toString();

    private final ThemeManagerWrapper themes = ThemeManagerWrapper.New(CONTENT.toString());

    @Test
    void nothingThatIsClosedWaitsForAListener() throws Exception {
        FxScene scene = FxScene.create(SCENE, true);
        List<Supplier<AutoCloseable>> kinds = List.of(
                () -> FxViewObject.create(null),
                () -> FxScene.create(SCENE, true),
                () -> FxSceneLoader.create(SCENE),
                () -> scene.getChildIterator(),
                () -> scene.beginLayoutSession(),
                () -> FxTimelineAnimation.createAnimation(scene, "any"),
                () -> FxAnimationBundle.createAnimationBundle(),
                () -> FxImageManager.createImage(Bitmap.createBitmap(1, 1, Bitmap.Config.ARGB_8888)),
                () -> themes.getTheme(0),
                () -> themes.getMusic(0),
                () -> ThemeManagerWrapper.New(CONTENT.toString()),
                () -> GeneratorWrapper.New(themes),
                () -> renderScript(new Photo()),
                () -> MediaItemWrapper.New(null),
                PlayerWrapper::New,
                ExporterWrapper::New);
        List<String> waited = new ArrayList<>();
        for (Supplier<AutoCloseable> kind : kinds) {
            AutoCloseable closed = kind.get();
            CompletableFuture<Boolean> listener = holdUpTheRenderThread();
            closed.close();
            if (!listener.complete(true)) {
                waited.add("to close " + closed);
            }
            if (kind.get() instanceof NativeId disposed) {
                listener = holdUpTheRenderThread();
                disposed.dispose();
                if (!listener.complete(true)) {
                    waited.add("to dispose of " + disposed);
                }
            }
        }
        assertEquals(List.of(), waited);
    }

    @Test
    void aCallDoesNotWaitBecauseItsObjectIsClosedMeanwhile() {
        CompletableFuture<CompletableFuture<Boolean>> listener = new CompletableFuture<>();
        CompletableFuture<ScriptWrapper> open = new CompletableFuture<>();
        ScriptWrapper script = renderScript(new Photo() {
            @Override
            public int getTrimmedOffsetMs() {
                if (!listener.isDone()) {
                    open.join().close();
                    FxRunAsync.Execute(() -> null).join();
                    listener.complete(holdUpTheRenderThread());
                }
                return 0;
            }
        });
        open.complete(script);
        script.updateForTrimmedMedia();
        assertTrue(listener.join().complete(true));
    }

    @Test
    void aClosedPlayerIsSilentAtOnceAndOffItsSurfaceSoon() throws InterruptedException {
        AtomicInteger calls = new AtomicInteger();
        CountDownLatch playing = new CountDownLatch(3);
        try (Screen screen = new Screen(160, 90);
                ScriptWrapper script = renderScript(new Photo())) {
            PlayerWrapper player = PlayerWrapper.New();
            player.setPlayerListener(new IPlayerListener() {
                @Override
                public void onTimeUpdate(long timeMs) {
                    calls.incrementAndGet();
                    playing.countDown();
                }
            });
            player.setSurface(screen.getSurface(), PlayerWrapper.FORMAT_RGB888, 160, 90);
            player.setScript(script);
            player.startPlayback();
            assertTrue(playing.await(60, SECONDS));

            CompletableFuture<Boolean> listener = holdUpTheRenderThread();
            player.close();
            int heard = calls.get();
            assertTrue(listener.complete(true));
            FxRunAsync.Execute(() -> null).join();
            long drawn = screen.getFrameCount();
            assertFalse(screen.awaitFrames(drawn + 1, Duration.ofMillis(200)));
            assertEquals(heard, calls.get());
        }
    }

    private ScriptWrapper renderScript(IMediaItem photo) {
        try (GeneratorWrapper generator = GeneratorWrapper.New(themes);
                ThemeWrapper theme = themes.findTheme("brevan:theme:zero")) {
            generator.useTheme(theme);
            generator.setMediaList(new IMediaItem[] {photo});
            return generator.renderToScript();
        }
    }

    /** With a callback that returns when the future is completed. When its patience ends, it completes it with false. */
    private static CompletableFuture<Boolean> holdUpTheRenderThread() {
        CompletableFuture<Void> begun = new CompletableFuture<>();
        CompletableFuture<Boolean> end = new CompletableFuture<>();
        FxRunAsync.Execute(() -> {
            begun.complete(null);
            return end.completeOnTimeout(false, PATIENCE_SECONDS, SECONDS).join();
        });
        begun.join();
        return end;
    }

    /** One that cannot be loaded. */
    private static class Photo implements IMediaItem {
        @Override
        public int getMediaItemType() {
            return TYPE_PHOTO;
        }

        @Override
        public int getMediaItemFormat() {
            return FORMAT_LANDSCAPE;
        }

        @Override
        public String getFilename() {
            return "missing.jpg";
        }

        @Override
        public int getDurationMs() {
            return 0;
        }

        @Override
        public String getId() {
            return "missing";
        }

        @Override
        public int getTrimmedOffsetMs() {
            return 0;
        }
    }
}
