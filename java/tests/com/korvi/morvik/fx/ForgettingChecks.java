package com.korvi.morvik.fx;

import static org.junit.jupiter.api.Assertions.assertEquals;

import com.korvi.morvik.fx.controls.FxMesh;
import com.korvi.morvik.fx.controls.FxSceneContainer;
import com.korvi.testing.SteppedHost;
import java.lang.ref.WeakReference;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import java.util.Set;
import java.util.function.Consumer;
import java.util.function.Function;
import org.junit.jupiter.api.AfterEach;
import org.junit.jupiter.api.Test;

/**
 * Whoever can never send again holds nobody. The Java half of tilanofx/src/jni/tests/AnimationNativesTest.cpp, whose
 * scene for this holds the timeline Clip, the containers Left and Right, and the mesh Limb.
 */
final class ForgettingChecks {
    /** Senders that end with the controls of a scene, with the scene itself, and when they have arrived. */
    private static final Map<String, Function<FxScene, FxBase>>
            CONTROLS = Map.of(
                    "a control", ForgettingChecks::clipOf,
                    "its animation", scene -> clipOf(scene).getTimelineAnimationByMarkerName("Loop"),
                    "another animation", scene -> FxTimelineAnimation.createAnimation(clipOf(scene), "Loop"),
                    "a mesh", scene -> ((FxMesh) scene.getChild("Limb")).getMeshAnimationByIndex(0),
                    "a bundle", ForgettingChecks::createBundle),
            SCENES = Map.of(
                    "a scene", scene -> scene,
                    "its animation", scene -> scene.getTimelineAnimationByMarkerName("Loop")),
            GLIDES = Map.of(
                    "a glide to a marker", scene -> scene.createControlAnimation(1, "Loop"),
                    "a glide to a container", ForgettingChecks::createMove);

    private final FxViewObject view = FxViewObject.create(null);
    private final Map<String, WeakReference<Page>> pages = new LinkedHashMap<>();

    /** What an application makes for a scene: it has that in a field, and a sender that it listens to. */
    private final class Page {
        final FxScene scene = FxScene.create(System.getProperty("limb.file"), true);
        final FxBase sender;
        int messages;

        Page(Function<FxScene, FxBase> chooseSender) {
            view.addScene(scene);
            sender = chooseSender.apply(scene);
            listen();
            SteppedHost.step(1f / 32, 1);
        }

        void listen() {
            if (sender instanceof IFxAnimation animation) {
                animation.getStopPlayEventSource().bind(message -> messages++);
            } else {
                ((FxTimelineControl) sender).getPlaybackCompleteSource().bind(message -> messages++);
            }
        }
    }

    private static FxTimelineControl clipOf(FxScene scene) {
        return (FxTimelineControl) scene.getChild("Clip");
    }

    private static FxAnimationBundle createBundle(FxScene scene) {
        FxAnimationBundle bundle = FxAnimationBundle.createAnimationBundle();
        for (String member : List.of("another animation", "a mesh")) {
            IFxAnimation animation = (IFxAnimation) CONTROLS.get(member).apply(scene);
            bundle.addAnimation(animation, FxAnimationBundle.STRETCH, 0, 1, 0, PlaybackMode.ONCE);
        }
        return bundle;
    }

    private static FxControlsAnimation createMove(FxScene scene) {
        FxScene guest = FxScene.create(System.getProperty("guest.file"), true);
        ((FxSceneContainer) scene.getChild("Left")).setScene(guest);
        return ((FxSceneContainer) scene.getChild("Right")).createControlAnimation(1, guest);
    }

    private void close(Page page) {
        view.removeScene(page.scene);
        page.scene.close();
    }

    private void forget(String end, Consumer<Page> finish, Map<String, Function<FxScene, FxBase>> senders) {
        senders.forEach((sender, choose) -> {
            Page page = new Page(choose);
            finish.accept(page);
            SteppedHost.settle();
            page.messages = 0;
            if (page.sender instanceof IFxAnimation animation) {
                page.listen();
                animation.play(0, 1, 1, PlaybackMode.ONCE, Easing.LINEAR);
                animation.stop();
                SteppedHost.settle();
                assertEquals(0, page.messages, sender);
            }
            pages.put(sender + ", " + end, new WeakReference<>(page));
        });
    }

    @AfterEach
    void closeView() {
        view.close();
    }

    @Test
    void whoeverListensIsForgottenWithTheSender() throws InterruptedException {
        for (var senders : List.of(CONTROLS, SCENES, GLIDES)) {
            forget("whose scene was destroyed", page -> page.scene.destroyScene(), senders);
        }
        forget("whose scene was closed", this::close, CONTROLS);
        forget("closed", this::close, SCENES);
        forget("whose scene was unloaded", page -> page.scene.unload(), CONTROLS);
        forget("that was stopped", page -> ((IFxAnimation) page.sender).stop(), GLIDES);

        for (int patience = 0; patience < 100 && !pages.isEmpty(); patience++) {
            System.gc();
            Thread.sleep(20);
            pages.values().removeIf(page -> page.get() == null);
        }
        assertEquals(Set.of(), pages.keySet());
    }
}
