package com.korvi.morvik.fx.controls;

import static com.korvi.morvik.fx.Easing.LINEAR;
import static com.korvi.morvik.fx.PlaybackMode.ONCE;
import static com.korvi.morvik.fx.controls.FxMesh.TEXTURE_MAP_DIFFUSE;
import static java.util.concurrent.TimeUnit.SECONDS;
import static org.junit.jupiter.api.Assertions.assertEquals;
import static org.junit.jupiter.api.Assertions.assertNull;
import static org.junit.jupiter.api.Assertions.assertThrows;

import com.korvi.morvik.fx.FxAnimationPlaybackInfo;
import com.korvi.morvik.fx.FxImage;
import com.korvi.morvik.fx.FxImageManager;
import com.korvi.morvik.fx.FxMeshAnimation;
import com.korvi.morvik.fx.FxTextureBinding;
import java.util.concurrent.CompletableFuture;
import org.junit.jupiter.api.Test;
import org.junit.jupiter.api.function.Executable;

/**
 * The scene has the mesh Limb in its top left corner, 16 by 8 pixels with a blue texture of 2 by 2. Its animation Sink
 * moves it 24 pixels down in the first of its four seconds.
 */
final class MeshChecks extends ShownScene {
    private final FxMesh mesh = (FxMesh) scene.getChild("Limb");
    private final FxTextureBinding binding = mesh.getTextureBindingByType(TEXTURE_MAP_DIFFUSE);

    private static void assertRefused(String message, Executable call) {
        assertEquals(message, assertThrows(IllegalArgumentException.class, call).getMessage());
    }

    @Test
    void anAnimationMovesTheMeshUntilItIsStopped() throws Exception {
        awaitPixel(8, 4, BLUE);
        assertEquals(1, mesh.getMeshAnimationCount());
        try (FxMeshAnimation sink = mesh.getMeshAnimationByName("Sink")) {
            CompletableFuture<FxAnimationPlaybackInfo> end = new CompletableFuture<>();
            sink.getStopPlayEventSource().bind(end::complete);
            sink.setWeightBlendMode(FxMeshAnimation.BLEND_ADDITIVE);
            sink.play(0, 0.5f, 8, ONCE, LINEAR);

            assertEquals(sink, end.get(PATIENCE.toSeconds(), SECONDS).animation());
            awaitPixel(8, 28, BLUE);
            assertEquals(BACKGROUND, pixel(8, 4));

            sink.setWeightEasingParameters(LINEAR, 0, LINEAR, 100);
            sink.stop();
            awaitPixel(8, 0, BLUE);
            awaitRest();
        }
    }

    @Test
    void anImageTakesThePlaceOfTheTextureAndMayScaleTheMesh() {
        try (FxImage wide = FxImageManager.createImage(plain(4, 2, RED));
                FxImage tall = FxImageManager.createImage(plain(2, 8, GREEN))) {
            binding.setImage(wide, FxTextureBinding.SCALE_TO_IMAGE);
            awaitPixel(30, 4, RED);

            assertRefused("Unknown mesh scale mode", () -> binding.setImage(tall, 2));
            awaitPixel(30, 4, GREEN);
            assertEquals(BACKGROUND, pixel(4, 12));

            binding.setImage(null, FxTextureBinding.SCALE_TO_IMAGE);
            binding.setImage(wide, FxTextureBinding.SCALE_RESTORE);
            awaitPixel(4, 4, RED);
            assertEquals(BACKGROUND, pixel(18, 4));
        }
    }

    @Test
    void whatIsNotThereIsNullAndUnknownNumbersThrow() {
        assertNull(mesh.getMeshAnimationByName(null));
        assertNull(mesh.getTextureBindingByType(FxMesh.TEXTURE_MAP_NONE));
        assertNull(binding.convertToStreamingTexture());
        assertNull(binding.convertToVideoTexture());

        assertRefused("Unknown texture mapping", () -> mesh.getTextureBindingByType(1));
        try (FxMeshAnimation sink = mesh.getMeshAnimationByIndex(0)) {
            assertRefused("Unknown interpolation function type", () -> sink.setWeightEasingParameters(41, 0, LINEAR, 0));
        }
    }
}
