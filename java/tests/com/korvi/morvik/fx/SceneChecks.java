package com.korvi.morvik.fx;

import static com.korvi.morvik.fx.Easing.LINEAR;
import static com.korvi.morvik.fx.PlaybackMode.ONCE;
import static com.korvi.morvik.fx.PlaybackMode.PING_PONG;
import static org.junit.jupiter.api.Assertions.assertArrayEquals;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertFalse;
import static org.junit.jupiter.api.Assertions.assertInstanceOf;
import static org.junit.jupiter.api.Assertions.assertNotNull;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertThrows;
import static org.junit.jupiter.api.Assertions.assertTrue;

import android.content.Context;
import android.content.res.AssetManager;
import android.graphics.Bitmap;
import android.graphics.Rect;
import com.korvi.morvik.Point3F;
import com.korvi.morvik.fx.controls.FxSceneContainer;
import com.korvi.morvik.fx.controls.moveSceneContainer;
import com.korvi.testing.SteppedHost;
import java.lang.ref.Reference;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.concurrent.TimeUnit;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.BeforeEach;
import org.junit.jupiter.api.Test;

/**
 * The Java half of tilanofx/src/jni/tests/SceneNativesTest.cpp. Its scene holds the timeline Clip, at (10, 20) and with
 * the node Leaf and a square of 20 pixels in it, red above left and white below right, and the containers
 * Left and Right.
 */
final class SceneChecks {
    private static final String FILE = System.getProperty("scene.file");

    private final FxScene scene = FxScene.create(FILE, true);
    private final FxTimelineControl clip = (FxTimelineControl) scene.getChild("Clip");

    /** Puts it into the test's view. */
    private static native void show(FxScene scene);

    private static void stepFrames(int frames) {
        SteppedHost.step(1f / 32, frames);
    }

    @BeforeEach
    void showScene() {
        show(scene);
        stepFrames(1);
    }

    @AfterEach
    void destroyScene() {
        scene.destroyScene();
    }

    @Test
    void controlsAreFoundByNameAndType() {
        FxObject leaf = scene.getDescendant("leaf");
        assertEquals(FxNodeControl.class, leaf.getClass());
        assertEquals(clip, leaf.getParent());
        assertTrue(leaf.getFullID().endsWith("/Clip#Segment#0/Leaf#morvik::fx::FxNodeControl#0"));
        assertEquals(scene.getParent(), clip.getViewObject());

        assertArrayEquals(new FxObject[] {clip, null, null}, scene.getChildren(new String[] {"Clip", "Leaf", null}));
        assertArrayEquals(new FxObject[] {leaf}, scene.getDescendants(new String[] {"Leaf"}));
        assertEquals(List.of(3, 4), List.of(scene.getChildCount(), scene.getDescendantCount()));
        assertEquals(3, scene.getChildCountByType(FxTimelineControl.class));
        assertEquals(4, scene.getDescendantCountByType(FxControl.class));
        assertEquals("Right", scene.getChildByType(FxSceneContainer.class, 1).getName());
        assertEquals(leaf, scene.getDescendantByType(FxNodeControl.class, 1));
        assertNull(scene.getChildByType(FxNodeControl.class, -1));
    }

    @Test
    void badSearchesThrow() {
        class Stranger extends FxBase {
            Stranger() {
                super(0, 0, false);
            }
        }
        String message = assertThrows(FxException.class, () -> scene.getChildByType(Stranger.class, 0)).getMessage();
        assertTrue(message.startsWith("Class not found in type registry: ") && message.endsWith("Stranger"), message);
        assertThrows(FxException.class, () -> scene.getChildCountByType(null));
        assertThrows(NullPointerException.class, () -> scene.getChildren(null));
    }

    @Test
    void anIteratorWalksTheChildrenUntilItIsClosed() {
        FxObject.ChildIterator children = scene.getChildIterator();
        List<String> names = new ArrayList<>();
        for (; !children.isEnd(); children.next()) {
            names.add(children.get().getName());
        }
        assertEquals(List.of("Clip", "Left", "Right"), names);
        children.goToBeginning();
        children.previous();
        assertTrue(children.isBeginning());
        children.goToEnd();
        assertNull(children.get());

        children.close();
        assertThrows(NullPointerException.class, children::get);
    }

    @Test
    void aNodeIsMovedTintedAndHidden() {
        FxNodeControl leaf = (FxNodeControl) clip.getChild("Leaf");
        FxFuture<Boolean> set = new FxFuture<>();
        FxFuture<Boolean> shown = new FxFuture<>();
        leaf.setPosition(new Point3F(1, 2, 3));
        assertEquals(3, leaf.getPosition().z);
        leaf.setPosition(new Point3F(1, 2, 0));
        leaf.setPosition(null);
        leaf.setHighlight(0x80FF0000);
        leaf.setTouchFilter(true);
        leaf.sendToBack();
        leaf.sendToFront();
        leaf.setVisibility(true, set, shown);
        stepFrames(3);

        Point3F world = leaf.getWorldPosition();
        assertArrayEquals(new float[] {11, 22, 0}, new float[] {world.x, world.y, world.z});
        assertArrayEquals(new float[] {200, 100}, new float[] {clip.getSize().x, clip.getSize().y});
        assertEquals(0x80FF0000, leaf.getHighlight());
        assertTrue(leaf.getTouchFilter() && set.getNow(false) && shown.getNow(false));
        leaf.setVisibility(false);
        assertFalse(leaf.getVisibility());
    }

    @Test
    void playbackIsHeardOfOncePerEnd() {
        List<FxPlaybackInfo> heard = new CopyOnWriteArrayList<>();
        clip.getPlaybackCompleteSource().bind(heard::add);

        clip.playMarker("loop", ONCE, -3, true, 1, LINEAR);
        stepFrames(2);
        assertEquals(16, clip.getFrame());
        stepFrames(5);
        clip.playWithName("Swing", FxTimelineControl.CURRENT_FRAME, 13, PING_PONG, 2, true, 0, Easing.OUT_SINE);
        stepFrames(2);
        clip.stop();
        SteppedHost.settle();

        assertEquals(
                List.of(
                        new FxPlaybackInfo("Loop", ONCE, -3, LINEAR, FxPlaybackInfo.COMPLETED),
                        new FxPlaybackInfo("Swing", PING_PONG, -2, Easing.OUT_SINE, FxPlaybackInfo.COMPLETED),
                        new FxPlaybackInfo("Swing", PING_PONG, -2, Easing.OUT_SINE, FxPlaybackInfo.STOPPED)),
                heard);
        assertTrue(clip.continuePlay() && clip.isPlaying());
    }

    @Test
    void badNumbersThrowOnceAndStillPlay() {
        Exception thrown = assertThrows(IllegalArgumentException.class, () -> clip.playFrames(2, 3, 9, 1, false, 0, 99));
        assertEquals("Unknown playback mode", thrown.getMessage());
        stepFrames(3);
        assertEquals(5, clip.getFrame());
    }

    @Test
    void setAsyncStopsAtTheFrameThatWasSet() {
        clip.playFrames(0, 50, ONCE, 1, false, 0, LINEAR);
        clip.setFrame(7);
        clip.setAsync(true);
        stepFrames(1);
        assertEquals(7, clip.getFrame());
    }

    @Test
    void markersAreCopiedOut() {
        Marker marker = clip.getMarker("LOOP");
        assertEquals(List.of("Loop", 10, 19), List.of(marker.Name, marker.StartFrame, marker.EndFrame));
        assertEquals(20, clip.getMarker("End").EndFrame);
        assertNull(clip.getMarker("Nothing"));
        assertFalse(clip.containsMarker(null));
    }

    @Test
    void aSnapshotShowsTheTimelineTheRightWayUp() throws Exception {
        Bitmap whole = clip.getSnapshot(null, 1).get(20, TimeUnit.SECONDS);
        assertEquals(List.of(200, 100), List.of(whole.getWidth(), whole.getHeight()));
        assertEquals(List.of(0xFFFF0000, 0xFFFFFFFF), List.of(whole.getPixel(4, 4), whole.getPixel(15, 15)));

        Bitmap corner = clip.getSnapshot(new Rect(10, 10, 20, 20), 1).get(20, TimeUnit.SECONDS);
        assertEquals(List.of(10, 0xFFFFFFFF), List.of(corner.getWidth(), corner.getPixel(4, 4)));
    }

    @Test
    void aFreezeIsWaitedForUntilItsPictureIsTaken() {
        clip.freeze(1);
        assertFalse(clip.waitForPendingFreezes(0));
        stepFrames(1);
        assertTrue(clip.waitForPendingFreezes(0));
        clip.pulseFreeze();
        assertFalse(clip.waitForPendingFreezes(0));
        clip.thaw(false);
        SteppedHost.settle();
        assertFalse(clip.getTouchFilter());
    }

    @Test
    void aSceneCanBeDestroyedWhenItsPlaybackCompletes() {
        scene.getPlaybackCompleteSource().bind(info -> scene.destroyScene());
        scene.playFrames(0, 2, ONCE, 1, true, 0, LINEAR);
        stepFrames(3);

        assertFalse(scene.isValid() || clip.isValid());
        assertThrows(NullPointerException.class, clip::getFrame);
        assertThrows(NullPointerException.class, scene::unload);
    }

    @Test
    void aSceneIsUnloadedAndLoadedAgain() {
        assertFalse(scene.load(FILE, true));
        scene.unload();
        assertFalse(scene.isFileLoaded());
        assertEquals("", scene.getLoadedFile());
        assertFalse(scene.load(null, true));
        assertTrue(scene.load(FILE, true));
        assertEquals(FILE, scene.getLoadedFile());
    }

    @Test
    void aLoaderReadsFromAPackageOrFails() {
        AssetManager assets = new Context(Path.of(System.getProperty("scene.package"))).getAssets();
        FxSceneLoader loader = FxSceneLoader.createFromAsset(assets, "scenes/Main.tln");
        assertTrue(loader.preLoad());
        Reference.reachabilityFence(assets);
        try (FxScene hidden = FxScene.create(loader, false)) {
            assertNotNull(hidden.getChild("Clip"));
            assertFalse(hidden.getVisibility());
        }

        loader.close();
        assertNull(FxScene.create(loader, true));
        assertThrows(NullPointerException.class, loader::preLoad);
        assertFalse(FxSceneLoader.create(FILE + ".missing").preLoad());
    }

    @Test
    void containersHandASceneOn() throws Exception {
        FxSceneContainer left = assertInstanceOf(FxSceneContainer.class, scene.getChild("Left"));
        FxSceneContainer right = assertInstanceOf(FxSceneContainer.class, scene.getChild("Right"));
        FxScene guest = FxScene.create(FILE, true);

        left.setScene(guest);
        left.moveScene(right);
        assertEquals(guest, right.getScene());
        FxSceneContainer.batchMoveScenes(new FxSceneContainer[] {null, right}, new FxObject[] {null, left});
        assertEquals(left, guest.getParent());
        FxSceneContainer.batchRemoveScenes(new FxSceneContainer[] {left});
        assertNull(guest.getParent());
        FxSceneContainer.batchSetScenes(new FxSceneContainer[] {right, left}, new FxScene[] {guest});
        FxSceneContainer.batchSetScenes(null, null);
        assertEquals(right, guest.getParent());

        new moveSceneContainer(right).setScene(left);
        assertEquals(left, guest.getParent());

        left.removeScene();
        assertNull(left.getScene());
        guest.close();
    }
}
