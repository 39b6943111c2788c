/*
 * Holds a device with an 8 by 8 surface and the one property that tests fill in. A test first
 * chooses a material, then sets switches and parameters, then draws; Use resets the property, so
 * the order matters. DrawQuad sets position and UV itself.
 */
#pragma once

#include "gl2/material/MaterialRenderScopeGL2.h"
#include "graphics/Texture.h"
#include "testing/CapturedTraces.h"
#include "testing/TemporaryFolder.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Materials.h"
#include "testing/engine/Sprites.h"

#include <GLES2/gl2.h>
#include <gtest/gtest.h>

namespace morvik::tilano {

using test::MakeTexture;

// Draws one quad over the whole of a small surface.
class MaterialDrawing : public testing::Test {
protected:
    static constexpr int kSize = 8;

    void UseSolid(const Color& color) {
        Use(materials::kSolid);
        property.SetFragmentParameter(blocks::kDiffuseColor, color);
    }

    void UseTexture(const Ref<Texture>& texture) {
        Use(materials::kTexture);
        property.SetTexture(blocks::kDiffuseMap, texture);
    }

    void Use(uint32_t materialId) {
        property.Reset();
        // A failed assertion leaves this function alone; the caller still carries on.
        ASSERT_TRUE(property.SetMaterial(materialId));
        test::SwitchStandardStagesOff(property);
    }

    bool DrawQuad(MaterialProperty& material) {
        static constexpr Vector3 kCorners[] = {{-1, -1, 0}, {1, -1, 0}, {-1, 1, 0}, {1, 1, 0}};
        // v is 1 at the lower corners, which puts the texture's first row at the top.
        static constexpr Vector2 kUVs[] = {{0, 1}, {1, 1}, {0, 0}, {1, 0}};
        material.SetPerVertexAttribute<Vector3>(blocks::kPosition, kCorners);
        material.SetPerVertexAttribute<Vector2>(blocks::kUV, kUVs);
        // The scope must outlive the draw call. It is false when the material could not be made
        // ready.
        const MaterialRenderScopeGL2 scope(engine.Device(), material);
        if (scope) {
            glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        }
        return bool(scope);
    }

    test::Picture Draw(const Color& backdrop = {0, 0, 0, 1}) {
        return engine.Draw([&] {
            engine.Device().ClearBuffers(GL_COLOR_BUFFER_BIT, backdrop);
            EXPECT_TRUE(DrawQuad(property));
        });
    }

    // Looks at a single pixel near the centre, so uneven pictures need Draw and Shows.
    testing::AssertionResult Draws(uint32_t rgba, const Color& backdrop = {0, 0, 0, 1}) {
        return Draw(backdrop).Shows(kSize / 2, kSize / 2, rgba);
    }

    test::CapturedTraces traces;
    // Comes before the engine, which takes its path and must be gone before the folder is.
    test::TemporaryFolder cacheFolder;
    test::GraphicsEngine engine{kSize, kSize, DeviceFormat::RGBA8888, cacheFolder.Path().string()};
    MaterialProperty property;
};

}
