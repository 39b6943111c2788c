package com.korvi.brevan.engine;

import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertArrayEquals;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertInstanceOf;
import static org.junit.jupiter.api.Assertions.assertNotEquals;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertSame;
import static org.junit.jupiter.api.Assertions.assertThrows;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.Bitmap;
import com.korvi.brevan.Beat;
import com.korvi.brevan.IExporterListener;
import com.korvi.brevan.IMarshallingCallbacks;
import com.korvi.brevan.IMediaItem;
import com.korvi.brevan.IMusicItem;
import com.korvi.brevan.IPlayerListener;
import com.korvi.platform.Screen;
import com.korvi.testing.Build;
import com.korvi.testing.Photos;
import java.io.IOException;
import java.lang.reflect.Array;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.lang.reflect.Proxy;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Arrays;
import java.util.Collections;
import java.util.List;
import java.util.Map;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.function.Consumer;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.BeforeEach;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.io.TempDir;

/** The highlight engine as an application has it: in the library, with the built-in themes, at its own pace. */
final class HighlightTest {
    private static final int PATIENCE_SECONDS = 60;
    private static final String PHOTO_ID = "photo 🎞";

    private final ThemeManagerWrapper themes =
            ThemeManagerWrapper.New(Build.folder().resolve("share/morvik/content").toString());
    private final GeneratorWrapper generator = GeneratorWrapper.New(themes);
    private final BlockingQueue<String> heard = new LinkedBlockingQueue<>();

    @TempDir
    Path folder;

    private IMediaItem photo;

    @BeforeEach
    void chooseOnePhotoInThePlainTheme() throws IOException {
        Path file = folder.resolve("photo.jpg");
        Photos.write(file, 160, 90, 1);
        photo = answering(IMediaItem.class, Map.of(
                "getMediaItemType", IMediaItem.TYPE_PHOTO,
                "getMediaItemFormat", IMediaItem.FORMAT_LANDSCAPE,
                "getFilename", file.toString(),
                "getId", PHOTO_ID));
        assertTrue(generator.setMediaList(new IMediaItem[] {photo}));
        try (ThemeWrapper theme = themes.findTheme("brevan:theme:zero")) {
            generator.useTheme(theme);
        }
    }

    @AfterEach
    void close() {
        generator.close();
        themes.close();
    }

    @Test
    void everyNativeOfAClosedWrapperThrows() {
        List<ZarvoBaseWrapper> wrappers = List.of(themes.getTheme(0), themes.getMusic(0), generator.getMediaItem(0),
                generator.renderToScript(), PlayerWrapper.New(), ExporterWrapper.New(), generator, themes);
        for (ZarvoBaseWrapper wrapper : wrappers) {
            wrapper.close();
            for (Method method : wrapper.getClass().getDeclaredMethods()) {
                if (Modifier.isPublic(method.getModifiers())
                        && !Modifier.isStatic(method.getModifiers())
                        && !method.getName().equals("close")) {
                    Object[] arguments = Arrays.stream(method.getParameterTypes())
                            .map(type -> type.isArray() ? Array.newInstance(type.componentType(), 0) : zeroOf(type))
                            .toArray();
                    Throwable thrown = assertThrows(
                            InvocationTargetException.class, () -> method.invoke(wrapper, arguments), method::toString);
                    assertInstanceOf(NullPointerException.class, thrown.getCause(), method::toString);
                    assertTrue(thrown.getCause().getMessage().startsWith("NativeId is invalid."));
                }
            }
        }
    }

    @Test
    void missingArgumentsAreRefused() {
        ThemeWrapper closed = themes.getTheme(0);
        closed.close();
        assertThrows(IllegalArgumentException.class, () -> generator.useTheme(closed));
        assertThrows(IllegalArgumentException.class, () -> GeneratorWrapper.New(null));
        try (PlayerWrapper player = PlayerWrapper.New()) {
            assertThrows(IllegalArgumentException.class, () -> player.setScript(null));
            player.setPlayerListener(null);
            player.getSnapshotAsync(null);
            player.setSurface(null, PlayerWrapper.FORMAT_RGB888, 16, 9);
            player.startPlayback();
        }

        assertFalse(generator.setMediaList(null));
        assertFalse(generator.setMediaList(new IMediaItem[] {photo, null}));
        assertFalse(generator.setMediaList(Collections.nCopies(101, photo).toArray(IMediaItem[]::new)));
        assertEquals(1, generator.getMediaItemCount());
        assertNull(generator.getMediaItem(-1));
        assertNull(themes.getTheme(themes.getThemeCount()));
        assertNull(themes.findTheme(null));
        assertFalse(themes.hasMusic(null));
    }

    @Test
    void musicOfTheCatalogueStaysWhenItsWrapperIsClosed() {
        String id;
        try (ThemeWrapper theme = themes.findTheme("brevan:theme:drift")) {
            id = theme.getRecommendedMusicUris()[0];
        }
        assertTrue(themes.hasMusic(id));
        try (MusicItemWrapper music = themes.getMusic(id)) {
            generator.setMusic(music);
        }
        try (ScriptWrapper script = generator.renderToScript();
                MusicItemWrapper music = script.getMusicItem()) {
            assertEquals(id, music.getId());
            assertTrue(Files.exists(Path.of(music.getFilename())));
            assertTrue(music.getBeats()[1].getTimeMs() > 0);
        }
    }

    @Test
    void itemsOfTheApplicationAreReadBackWhateverTheyAnswer() {
        Beat[] beats = {new Beat(Beat.MINOR, 900), null, new Beat(Beat.MAIN, 450)};
        IMusicItem track = answering(IMusicItem.class, Map.of(
                "getBeats", beats,
                "getGenres", new int[] {IMusicItem.GENRE_ROCK, 77},
                "getId", "",
                "getEndTimeMs", new IllegalStateException("on purpose")));
        try (MusicItemWrapper music = MusicItemWrapper.New(track);
                MusicItemWrapper nothing = MusicItemWrapper.New(null)) {
            assertEquals(List.of("1 at 900", "0 at 450"), Arrays.stream(music.getBeats())
                    .map(beat -> beat.getType() + " at " + beat.getTimeMs())
                    .toList());
            assertArrayEquals(new int[] {IMusicItem.GENRE_ROCK, 77}, music.getGenres());
            assertNull(music.getId());
            assertEquals(0, music.getEndTimeMs());
            assertEquals(0, nothing.getBeats().length);
        }
        try (MediaItemWrapper first = generator.getMediaList()[0];
                MediaItemWrapper second = generator.getMediaItem(0);
                MediaItemWrapper own = MediaItemWrapper.New(photo)) {
            assertNotEquals(first, second);
            assertSame(photo, first.getJavaImpl());
            assertEquals(PHOTO_ID, second.getId());
            assertEquals(photo.getFilename(), own.getFilename());
        }
    }

    @Test
    void aStoredScriptComesBackWithItsItemsAndEmoji() {
        IMusicItem track = answering(IMusicItem.class, Map.of("getId", "own track", "getEndTimeMs", 60_000));
        generator.setMusic(track);
        generator.setTitle("Sommer 🌞");
        String text;
        try (ScriptWrapper script = generator.renderToScript()) {
            text = script.serialize();
        }
        IMarshallingCallbacks callbacks = new IMarshallingCallbacks() {
            @Override
            public IMediaItem loadMediaItem(String id) {
                return id.equals(PHOTO_ID) ? photo : null;
            }

            @Override
            public IMusicItem loadMusicItem(String id) {
                return id.equals(track.getId()) ? track : null;
            }
        };
        assertNull(generator.initializeFromScript(text, null));
        try (ScriptWrapper script = generator.initializeFromScript(text, callbacks);
                MusicItemWrapper music = script.getMusicItem()) {
            assertEquals(text, script.serialize());
            assertEquals(track.getId(), music.getId());
            assertEquals(PHOTO_ID, script.getMediaItemContentSelectionId(0));
            assertNull(script.getMediaItemContentSelectionId(-1));
        }
    }

    @Test
    void aVideoIsShownInPartOrWholeWithoutWhatHasBeenTrimmed() {
        IMediaItem video = answering(IMediaItem.class, Map.of(
                "getMediaItemType", IMediaItem.TYPE_VIDEO,
                "getMediaItemFormat", IMediaItem.FORMAT_LANDSCAPE,
                "getDurationMs", 60_000,
                "getTrimmedOffsetMs", 10));
        generator.clearMediaItemList();
        assertNull(generator.renderToScript());
        IMediaItem[] media = Collections.nCopies(100, photo).toArray(IMediaItem[]::new);
        media[0] = video;
        assertTrue(generator.setMediaList(media));
        generator.shuffleMedia(/* keepFirst= */ true, /* keepLast= */ false); // has the video start at a random place
        try (ScriptWrapper part = generator.renderToScript()) {
            assertEquals(100, part.getMediaItemContentSelectionCount());
            assertTrue(part.getMediaItemContentSelectionDurationMs(0) < 10_000);
            int startMs = part.getMediaItemContentSelectionStartMs(0);
            part.updateForTrimmedMedia();
            assertEquals(Math.max(startMs - 10, 0), part.getMediaItemContentSelectionStartMs(0));
        }
        generator.setUseFullVideo(true);
        try (ScriptWrapper whole = generator.renderToScript()) {
            assertEquals(60_000, whole.getMediaItemContentSelectionDurationMs(0));
        }
    }

    @Test
    void aPlayerShowsThePhotoAndCompletesAlthoughItsListenerThrows() throws Exception {
        try (Screen screen = new Screen(160, 90);
                PlayerWrapper player = PlayerWrapper.New();
                ScriptWrapper script = generator.renderToScript()) {
            player.setPlayerListener(new IPlayerListener() {
                @Override
                public void onPlaybackStarted() {
                    heard.add("started");
                    throw new IllegalStateException("on purpose");
                }

                @Override
                public void onComplete() {
                    heard.add("complete");
                }
            });
            player.setSurface(screen.getSurface(), PlayerWrapper.FORMAT_RGB888, 160, 90);
            player.setScript(script);
            player.startPlayback();
            player.pausePlayback();
            player.seekToTimeMs(500);
            CompletableFuture<Bitmap> snapshot = new CompletableFuture<>();
            player.getSnapshotAsync(snapshot::complete);
            Bitmap picture = snapshot.get(PATIENCE_SECONDS, SECONDS);
            assertEquals(160, picture.getWidth());
            int topLeft = picture.getPixel(picture.getWidth() / 4, picture.getHeight() / 4);
            assertEquals(0xf00000, topLeft & 0xf0f0f0);
            assertEquals(500, player.getCurrentPlaybackPositionMs());

            player.seekToTimeMs((int) player.getPlaybackTimeMs() - 100);
            player.startPlayback();
            expectToHear("started", "started", "complete");

            player.clearSurface();
            long drawn = screen.getFrameCount();
            player.startPlayback();
            expectToHear("started");
            player.waitRendering();
            assertEquals(drawn, screen.getFrameCount());
        }
    }

    @Test
    void aPlayerTellsOfAMissingScriptAndOfTheDelayByAnExport() throws Exception {
        try (PlayerWrapper player = PlayerWrapper.New();
                ExporterWrapper exporter = ExporterWrapper.New();
                ScriptWrapper script = generator.renderToScript()) {
            player.setPlayerListener(new IPlayerListener() {
                @Override
                public void onError(String message) {
                    heard.add(message);
                }

                @Override
                public void onPlaybackDelay() {
                    heard.add("delay");
                }

                @Override
                public void onPlaybackDelayResolved() {
                    heard.add("resolved");
                }
            });
            player.startPlayback();
            expectToHear("no script set on player");
            exporter.startExport(script, false, folder.resolve("film.mp4").toString());
            expectToHear("delay", "resolved");
        }
    }

    @Test
    void aListenerMayStartTheNextExportWhenOneHasEnded() {
        try (ExporterWrapper exporter = ExporterWrapper.New();
                ScriptWrapper script = generator.renderToScript()) {
            exporter.setExporterListener(new IExporterListener() {
                @Override
                public void onExportComplete() {
                    heard.add("complete");
                }

                @Override
                public void onError(int error, String message) {
                    heard.add("error");
                    exporter.setExporterListener(this);
                    exporter.startExport(script, false, folder.resolve("film.mp4").toString());
                }
            });
            exporter.startExport(script, false, folder.resolve("missing/film.mp4").toString());
            assertEquals(List.of("error", "complete"), List.copyOf(heard));
        }
    }

    @Test
    void anotherThreadPausesResumesAndCancelsAnExport() throws Exception {
        Path film = folder.resolve("film.mp4");
        try (ExporterWrapper exporter = ExporterWrapper.New();
                ScriptWrapper script = generator.renderToScript()) {
            exporter.setExporterListener(new IExporterListener() {
                @Override
                public void onExportStarted(String path) {
                    exporter.pauseExport();
                    heard.add("started " + path);
                }

                @Override
                public void onExportPaused() {
                    heard.add("paused");
                }

                @Override
                public void onExportResumed() {
                    exporter.pauseExport();
                    heard.add("resumed");
                }

                @Override
                public void onExportComplete() {
                    heard.add("complete");
                }

                @Override
                public void onError(int error, String message) {
                    heard.add(error + " " + message);
                }
            });
            Runnable export = () -> exporter.startExport(script, false, film.toString());
            CompletableFuture<Void> running = CompletableFuture.runAsync(export);
            expectToHear("started " + film, "paused");
            assertThrows(IllegalStateException.class, export::run);
            exporter.resumeExport();
            expectToHear("resumed", "paused");
            exporter.cancelExport();
            running.get(PATIENCE_SECONDS, SECONDS);
            assertEquals(List.of("3 Cancelled!"), List.copyOf(heard));
            assertFalse(Files.exists(film));
        }
    }

    @Test
    void lettingGoOfAnExporterEndsItsPausedExport() throws Exception {
        expectToEndAPausedExport(ExporterWrapper::close);
        expectToEndAPausedExport(ExporterWrapper::dispose);
    }

    private void expectToEndAPausedExport(Consumer<ExporterWrapper> letGo) throws Exception {
        Path film = folder.resolve("film.mp4");
        ExporterWrapper exporter = ExporterWrapper.New();
        exporter.setExporterListener(new IExporterListener() {
            @Override
            public void onExportStarted(String path) {
                exporter.pauseExport();
            }

            @Override
            public void onExportPaused() {
                heard.add("paused");
            }

            @Override
            public void onExportComplete() {
                heard.add("complete");
            }

            @Override
            public void onError(int error, String message) {
                heard.add(error + " " + message);
            }
        });
        try (ScriptWrapper script = generator.renderToScript()) {
            CompletableFuture<Void> running =
                    CompletableFuture.runAsync(() -> exporter.startExport(script, false, film.toString()));
            expectToHear("paused");
            letGo.accept(exporter);
            running.get(PATIENCE_SECONDS, SECONDS);
            expectToHear("3 Cancelled!");
        }
    }

    private void expectToHear(String... events) throws InterruptedException {
        for (String event : events) {
            assertEquals(event, heard.poll(PATIENCE_SECONDS, SECONDS));
        }
    }

    /** An item that gives, or throws, the answer under a method's name, and otherwise null or 0. */
    private static <T> T answering(Class<T> type, Map<String, Object> answers) {
        return type.cast(Proxy.newProxyInstance(type.getClassLoader(), new Class<?>[] {type}, (self, method, unused) -> {
            Object answer = answers.getOrDefault(method.getName(), zeroOf(method.getReturnType()));
            if (answer instanceof RuntimeException exception) {
                throw exception;
            }
            return answer;
        }));
    }

    private static Object zeroOf(Class<?> type) {
        return Array.get(Array.newInstance(type, 1), 0);
    }
}
