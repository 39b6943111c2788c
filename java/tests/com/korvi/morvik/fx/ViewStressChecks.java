package com.korvi.morvik.fx;

import static org.junit.jupiter.api.Assertions.assertEquals;

import com.korvi.platform.Screen;
import java.util.List;
import java.util.Queue;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.ConcurrentLinkedQueue;
import java.util.concurrent.ThreadLocalRandom;
import java.util.concurrent.TimeUnit;
import java.util.concurrent.atomic.AtomicInteger;
import java.util.concurrent.atomic.AtomicReferenceArray;
import java.util.stream.Stream;
import org.junit.jupiter.api.Test;

/**
 * Threads, and callbacks on the render thread, use and end one another's views and scenes at random while frames are
 * drawn. The scene is that of {@link ViewChecks}. It passes when nothing hangs, crashes or throws what it should not.
 */
final class ViewStressChecks {
    private static final int THREADS = 4;
    private static final int LEAST_ROUNDS = 400;
    private static final int LEAST_FRAMES = 60;
    private static final int LEAST_CALLBACKS = 50;
    private static final int SLOTS = 3;
    private static final int SIDE = 32;

    private final AtomicReferenceArray<FxViewObject> views = new AtomicReferenceArray<>(SLOTS);
    private final AtomicReferenceArray<FxScene> scenes = new AtomicReferenceArray<>(SLOTS);
    private final Screen screen = new Screen(SIDE, SIDE);
    private final Queue<Throwable> faults = new ConcurrentLinkedQueue<>();
    private final AtomicInteger callbacks = new AtomicInteger();
    private final FxView javaView = this::onSound;
    private volatile boolean running = true;

    private final List<Runnable> actions = List.of(
            () -> replace(views, createView()),
            () -> replace(scenes, createScene()),
            () -> any(views).addScene(any(scenes)),
            () -> any(views).removeScene(any(scenes)),
            () -> show(any(views)),
            () -> any(views).setSurface(null, FxViewObject.FORMAT_RGBA_8888, SIDE, SIDE, SIDE, SIDE),
            () -> any(views).pauseRendering(),
            () -> any(views).resumeRendering(),
            () -> any(views).onTouchEvent(random(2) == 0 ? FxViewObject.ACTION_DOWN : random(7), random(2), 5, 5),
            () -> any(views).onSensorChanged(FxViewObject.SENSOR_ALL, new float[] {1}),
            () -> any(views).treeDispose(),
            () -> any(scenes).playMarker("End", PlaybackMode.ONCE, 1, true, 0, Easing.LINEAR),
            () -> any(scenes).playMarker("Loop", PlaybackMode.LOOP, 1, true, 0, Easing.LINEAR),
            () -> any(scenes).unload(),
            () -> any(scenes).destroyScene(),
            () -> FxViewObject.captureNextFrame().thenRun(this::onCallback),
            FxViewObject::captureBackBuffer,
            FxHost::TrimMemory);

    private static int random(int bound) {
        return ThreadLocalRandom.current().nextInt(bound);
    }

    private static <T> T any(AtomicReferenceArray<T> slots) {
        return slots.get(random(SLOTS));
    }

    private static <T extends NativeId> void replace(AtomicReferenceArray<T> slots, T object) {
        close(slots.getAndSet(random(SLOTS), object));
    }

    private static void close(NativeId object) {
        if (object != null) {
            object.close();
        }
    }

    private void show(FxViewObject view) {
        view.setSurface(screen.getSurface(), FxViewObject.FORMAT_RGBA_8888, SIDE, SIDE, SIDE, SIDE);
    }

    private FxViewObject createView() {
        FxViewObject view = FxViewObject.create(javaView);
        show(view);
        return view;
    }

    private FxScene createScene() {
        try (FxSceneLoader loader = FxSceneLoader.create(System.getProperty("scene.file"))) {
            FxScene scene = any(views).createScene(loader, true);
            scene.getPlaybackCompleteSource().bind(info -> onCallback());
            return scene;
        }
    }

    /** The scene reports sensors with larger numbers, and their handlers must not wait for the render thread. */
    private void onSound(int effect) {
        if (effect < 10) {
            onCallback();
        }
    }

    private void onCallback() {
        callbacks.incrementAndGet();
        if (running && random(2) == 0) {
            doAnything();
        }
    }

    private void doAnything() {
        try {
            actions.get(random(actions.size())).run();
        } catch (NullPointerException | IllegalArgumentException expected) {
            // The slot was empty, another thread has ended the object, or the scene is shown elsewhere.
        } catch (Throwable fault) {
            faults.add(fault);
        }
    }

    private void work() {
        for (int round = 0; running && (round < LEAST_ROUNDS || screen.getFrameCount() < LEAST_FRAMES || callbacks.get() < LEAST_CALLBACKS); ++round) {
            doAnything();
        }
    }

    @Test
    void nothingHangsOrCrashes() throws Exception {
        CompletableFuture<?>[] workers = Stream.generate(() -> CompletableFuture.runAsync(this::work, work -> new Thread(work).start()))
                .limit(THREADS)
                .toArray(CompletableFuture[]::new);
        try {
            CompletableFuture.allOf(workers).get(3, TimeUnit.MINUTES);
        } finally {
            running = false;
        }

        FxRunAsync.Execute(() -> null).get(); // no callback is under way after this
        for (int slot = 0; slot < SLOTS; ++slot) {
            close(views.get(slot));
            close(scenes.get(slot));
        }
        screen.close();
        assertEquals(List.of(), List.copyOf(faults));
    }
}
