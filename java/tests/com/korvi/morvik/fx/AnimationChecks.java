package com.korvi.morvik.fx;

import static com.korvi.morvik.fx.Easing.LINEAR;
import static com.korvi.morvik.fx.FxAnimationBundle.KEEP_DURATION;
import static com.korvi.morvik.fx.FxAnimationBundle.STRETCH;
import static com.korvi.morvik.fx.FxAnimationPlaybackInfo.NONE;
import static com.korvi.morvik.fx.FxAnimationPlaybackInfo.PAUSE;
import static com.korvi.morvik.fx.FxAnimationPlaybackInfo.PROCEED;
import static com.korvi.morvik.fx.FxAnimationPlaybackInfo.RESET;
import static com.korvi.morvik.fx.FxAnimationPlaybackInfo.STOP;
import static com.korvi.morvik.fx.PlaybackMode.LOOP;
import static com.korvi.morvik.fx.PlaybackMode.NOT_SET;
import static com.korvi.morvik.fx.PlaybackMode.ONCE;
import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertArrayEquals;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertNotNull;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertSame;
import static org.junit.jupiter.api.Assertions.assertThrows;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.graphics.Bitmap;
import com.korvi.morvik.Point3F;
import com.korvi.morvik.fx.controls.FxSceneContainer;
import com.korvi.platform.Screen;
import com.korvi.testing.SteppedHost;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.CopyOnWriteArrayList;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.BeforeEach;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.function.Executable;

/**
 * The Java half of tilanofx/src/jni/tests/AnimationNativesTest.cpp. Its stage holds the timeline Clip, and the
 * containers Left and Right, 16 pixels wide, at x = 0 and 48. The guest is a red square that fills one of them.
 */
final class AnimationChecks {
    private static final float FRAME = 1f / 32;
    private static final int RED = 0xffff0000;

    private final FxViewObject view = FxViewObject.create(null);
    private final Screen screen = new Screen(64, 48);
    private final FxScene stage = FxScene.create(System.getProperty("stage.file"), true);
    private final FxScene guest = FxScene.create(System.getProperty("guest.file"), true);
    private final FxTimelineControl clip = (FxTimelineControl) stage.getChild("Clip");
    private final FxSceneContainer left = (FxSceneContainer) stage.getChild("Left");
    private final FxSceneContainer right = (FxSceneContainer) stage.getChild("Right");

    private final List<IFxAnimation> watched = new ArrayList<>();
    private final List<FxAnimationPlaybackInfo> heard = new CopyOnWriteArrayList<>();

    private static void stepFrames(int frames) {
        SteppedHost.step(FRAME, frames);
    }

    /** Notes its messages, and lets go of it after the check. */
    private <T extends IFxAnimation> T watch(T animation) {
        animation.getStartPlayEventSource().bind(heard::add);
        animation.getStopPlayEventSource().bind(heard::add);
        animation.getPingPongLoopedEventSource().bind(heard::add);
        watched.add(animation);
        return animation;
    }

    private List<Integer> actionsOf(IFxAnimation animation) {
        SteppedHost.settle();
        return heard.stream().filter(info -> info.animation().equals(animation)).map(info -> info.action()).toList();
    }

    /** Where the guest begins in the next frame on the screen. */
    private static int leftEdgeOfGuest() throws Exception {
        FxFuture<Bitmap> frame = FxViewObject.captureNextFrame();
        stepFrames(1);
        Bitmap picture = frame.get(30, SECONDS);
        int x = 0;
        while (picture.getPixel(x, 8) != RED) {
            x++;
        }
        return x;
    }

    private static void assertRefused(String message, Executable call) {
        assertEquals(message, assertThrows(IllegalArgumentException.class, call).getMessage());
    }

    @BeforeEach
    void showStage() {
        view.setSurface(screen.getSurface(), FxViewObject.FORMAT_RGBA_8888, 64, 48, 64, 48);
        view.addScene(stage);
        view.resumeRendering();
        left.setScene(guest);
        stepFrames(1);
    }

    @AfterEach
    void destroyAll() {
        watched.forEach(IFxAnimation::dispose);
        if (stage.isValid()) {
            stage.destroyScene();
        }
        view.close();
    }

    @Test
    void aMarkerIsPlayedAndItsEndHeardOnce() {
        FxTimelineAnimation loop = watch(clip.getTimelineAnimationByMarkerName("Loop"));
        assertEquals("[Clip/Loop]", loop.getName());
        assertSame(loop.getStopPlayEventSource(), loop.getStopPlayEventSource());
        assertNull(clip.getTimelineAnimationByMarkerName("Nothing"));

        loop.play(1, 0, 2, ONCE, Easing.OUT_SINE);
        stepFrames(8);

        assertEquals(10, clip.getFrame());
        assertEquals(
                List.of(
                        new FxAnimationPlaybackInfo(loop, 2, ONCE, Easing.OUT_SINE, NONE),
                        new FxAnimationPlaybackInfo(loop, -2, ONCE, Easing.OUT_SINE, STOP)),
                heard);
    }

    @Test
    @SuppressWarnings("deprecation")
    void anAnimationIsSteered() {
        FxTimelineAnimation loop = watch(FxTimelineAnimation.createAnimation(clip, "Loop"));
        loop.setPlaybackPercentage(0.5f);
        assertEquals(0.5f, loop.getPlaybackPercentage(), 1e-5);
        loop.proceed();
        loop.pause();
        loop.stop();
        loop.reset();
        assertTrue(loop.complete());

        assertEquals(List.of(PROCEED, PAUSE, PAUSE, STOP, RESET, STOP), actionsOf(loop));
        assertNull(FxTimelineAnimation.createAnimation(null, "Loop"));
        loop.dispose();
        assertThrows(NullPointerException.class, loop::pause);
    }

    @Test
    void badNumbersThrowOnceAndTheCallGoesOn() {
        FxTimelineAnimation loop = watch(clip.getTimelineAnimationByMarkerName("Loop"));
        assertRefused("Unknown FxAnimationPlayMode", () -> loop.play(0, 1, 1, 7, 41));
        assertRefused("Unknown interpolation function type", () -> loop.play(0, 1, 1, LOOP, 41));
        SteppedHost.settle();
        assertEquals(
                List.of(
                        new FxAnimationPlaybackInfo(loop, 1, NOT_SET, LINEAR, NONE),
                        new FxAnimationPlaybackInfo(loop, 1, LOOP, LINEAR, NONE)),
                heard);

        loop.reset();
        FxAnimationBundle bundle = watch(FxAnimationBundle.createAnimationBundle());
        assertRefused("Unknown FxAnimationBundleAddMode", () -> bundle.addAnimation(loop, 2, 0, 1, 0, 7));
        bundle.play(0, 1, 1, ONCE, LINEAR);
        stepFrames(2);
        assertEquals(0, bundle.getPlaybackPercentage(), 1e-5);
    }

    @Test
    void aSceneIsSeenGlidingFromOneContainerToAnother() throws Exception {
        FxControlsAnimation move = watch(right.createControlAnimation(4 * FRAME, guest));
        assertEquals(0, leftEdgeOfGuest());

        move.play(0, 1, 1, ONCE, LINEAR);
        for (int x : new int[] {12, 24, 36, 48, 48, 48}) {
            assertEquals(x, leftEdgeOfGuest());
        }
        assertEquals(List.of(NONE, STOP), actionsOf(move));
        assertEquals(right, guest.getParent());

        assertNull(right.createControlAnimation(1, (FxScene) null));
        assertNull(FxControlsAnimation.createAnimation());
        assertFalse(move.beginAnimation(new FxControlsAnimation.AnimationParameters()));
    }

    @Test
    void aBundlePlaysAMarkerAndAMoveAsOne() throws Exception {
        FxAnimationBundle bundle = watch(FxAnimationBundle.createAnimationBundle());
        bundle.addAnimation(watch(right.createControlAnimation(5 * FRAME, guest)), STRETCH, 0, 1, 0, ONCE);
        bundle.addAnimation(watch(clip.getTimelineAnimationByMarkerName("Loop")), KEEP_DURATION, 0, 1, FRAME, ONCE);
        bundle.addAnimation(null, KEEP_DURATION, 0, 1, 0, ONCE);

        bundle.play(0, 1, 1, NOT_SET, LINEAR);
        stepFrames(4);
        assertEquals(24, leftEdgeOfGuest());
        assertEquals(14, clip.getFrame());
        stepFrames(8);
        assertEquals(List.of(NONE, STOP), actionsOf(bundle));
    }

    @Test
    void aSceneThatWasAnimatedAndSnapshottedCanBeDestroyedWhenItsAnimationEnds() throws Exception {
        watch(stage.createControlAnimation(1, "Loop")).play(0, 1, 1, LOOP, LINEAR);
        FxTimelineAnimation intro = watch(stage.getTimelineAnimationByMarkerName("Intro"));
        intro.getStopPlayEventSource().bind(info -> stage.destroyScene());
        intro.play(0, 1, 3, ONCE, LINEAR);
        assertNotNull(stage.getSnapshot(null, 1).get(30, SECONDS));
        stepFrames(4);

        assertFalse(stage.isValid() || guest.isValid());
        assertEquals(List.of(NONE, STOP), actionsOf(intro));
    }

    @Test
    void whatALayoutSessionSetsOutlastsIt() throws Exception {
        FxLayoutSession session = left.beginLayoutSession();
        session.setDeltaSize(new Point3F(4, 5, 6));
        session.setDeltaSize(null);
        session.setDeltaPosition(new Point3F(7, 0, 0));
        session.close();
        assertThrows(NullPointerException.class, session::getDeltaSize);

        assertEquals(7, leftEdgeOfGuest());
        try (FxLayoutSession next = left.beginLayoutSession()) {
            assertArrayEquals(new float[] {7, 5}, new float[] {next.getDeltaPosition().x, next.getDeltaSize().y});
        }
        try (FxScene empty = FxScene.create(System.getProperty("guest.file"), true)) {
            empty.unload();
            assertNull(empty.beginLayoutSession());
        }
    }
}
