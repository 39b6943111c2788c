/*
 * Checks which classes ClassFactory makes for names that mention no graphics API. One engine with
 * graphics runs first and one without it second, and the same list of names is put to both. Each
 * name must yield its expected class under the first engine and not under the second. The engines
 * run one after the other because both are seen through the same singletons, the factory and the
 * shader policy manager.
 */
#include "core/registry/ClassFactory.h"
#include "gl2/drawables/NinePatchSpriteGL2.h"
#include "gl2/drawables/ParticleSystemGL2.h"
#include "gl2/drawables/SpriteGL2.h"
#include "gl2/drawables/meshes/SkeletalMeshGL2.h"
#include "gl2/drawables/meshes/StaticMeshGL2.h"
#include "gl2/graphics/buffers/VertexDataGL2.h"
#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "gl2/graphics/policies/ShaderPolicyManagerGL2.h"
#include "gl2/material/MaterialGL2.h"
#include "gl2/scene/CameraGL2.h"
#include "gl2/scene/ParallelLightGL2.h"
#include "gl2/scene/TimelineGL2.h"
#include "gl2/text/TextGL2.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/ToolEngine.h"

namespace morvik::tilano {
namespace {

template <class T>
bool Yields(const char* name) {
    // The factory is asked by the hash of the name, and a null result becomes false, which is how
    // a name without a T shows up.
    return ClassFactory::Instance().Create<T>(NameHash(name));
}

void ExpectGLES2Classes(bool expected) {
    EXPECT_EQ(Yields<TimelineGL2>("Timeline"), expected);
    EXPECT_EQ(Yields<CameraGL2>("Camera"), expected);
    EXPECT_EQ(Yields<SpriteGL2>("Sprite"), expected);
    EXPECT_EQ(Yields<NinePatchSpriteGL2>("NinePatchSprite"), expected);
    EXPECT_EQ(Yields<StaticMeshGL2>("StaticMesh"), expected);
    EXPECT_EQ(Yields<SkeletalMeshGL2>("SkeletalMesh"), expected);
    EXPECT_EQ(Yields<ParallelLightGL2>("ParallelLight"), expected);
    EXPECT_EQ(Yields<ParticleSystemGL2>("ParticleSystem"), expected);
    EXPECT_EQ(Yields<TextureGL2>("Texture"), expected);
    EXPECT_EQ(Yields<TextGL2>("Text"), expected);
    EXPECT_EQ(Yields<Framebuffer>("Framebuffer"), expected);
    EXPECT_EQ(Yields<MaterialGL2>("Material"), expected);
    EXPECT_EQ(Yields<VertexDataGL2>("VertexData"), expected);
    EXPECT_EQ(Yields<SpriteRenderObjectGL2>("SpriteRenderObject"), expected);
    EXPECT_EQ(Yields<TextRenderObjectGL2>("TextRenderObject"), expected);
    // Instance() returns a reference, so there is a manager in either engine, and only its dynamic
    // type tells the two apart.
    EXPECT_EQ(dynamic_cast<ShaderPolicyManagerGL2*>(&ShaderPolicyManager::Instance()) != nullptr, expected);
}

TEST(GraphicsLibTest, neutralNamesYieldGLES2ClassesOnlyInAnEngineWithGraphics) {
    {
        // The inner block destroys this engine before the next one starts.
        const test::GraphicsEngine withGraphics;
        ExpectGLES2Classes(true);
    }
    // Declared before the engine that gets its address, so that it is destroyed after it.
    test::TestHost host;
    const test::ToolEngine nullGraphics(&host);
    ExpectGLES2Classes(false);
}

}
}
