/*
 * Ties the GLES2 back end to the rest of the engine. Initialize enters its classes in a registry
 * under neutral names, so that a request for u"Sprite" yields a SpriteGL2 and the asker needs no
 * GLES2 header. The render objects go to ClassFactory::Instance(), all else to the factory that
 * the caller passes. CreateDevice builds the device and hands it a table of set-up and shutdown
 * functions, through which the drawables get the resources they share.
 */
#include "gl2/GraphicsLib.h"

#include "core/registry/ClassFactory.h"
#include "gl2/drawables/NinePatchSpriteGL2.h"
#include "gl2/drawables/ParticleSystemGL2.h"
#include "gl2/drawables/SpriteGL2.h"
#include "gl2/drawables/meshes/SkeletalMeshGL2.h"
#include "gl2/drawables/meshes/StaticMeshGL2.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/buffers/VertexDataGL2.h"
#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "gl2/graphics/policies/RenderObjectsGL2.h"
#include "gl2/graphics/policies/ShaderPolicyManagerGL2.h"
#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/material/MaterialTypesGL2.h"
#include "gl2/material/ShaderProgramGL2.h"
#include "gl2/media/SurfaceTexture.h"
#include "gl2/scene/CameraGL2.h"
#include "gl2/scene/ParallelLightGL2.h"
#include "gl2/scene/TimelineGL2.h"
#include "gl2/text/TextGL2.h"

namespace morvik::tilano {
namespace {

// Each name is the key by which its class is looked up, so a changed string here breaks whatever
// asks for the old one.
void RegisterSceneTypes(IClassFactory& factory) {
    factory.AddType<TimelineGL2>(u"Timeline");
    factory.AddType<CameraGL2>(u"Camera");
    factory.AddType<SpriteGL2>(u"Sprite");
    factory.AddType<NinePatchSpriteGL2>(u"NinePatchSprite");
    factory.AddType<TextureGL2>(u"Texture");
    factory.AddType<TextGL2>(u"Text");
    factory.AddType<FramebufferGL2>(u"Framebuffer");
    factory.AddType<StaticMeshGL2>(u"StaticMesh");
    factory.AddType<SkeletalMeshGL2>(u"SkeletalMesh");
    factory.AddType<ParallelLightGL2>(u"ParallelLight");
}

void RegisterRenderObjects(IClassFactory& factory) {
    factory.AddType<ShaderPolicyManagerGL2>(u"ShaderPolicyManager");
    factory.AddType<VertexDataGL2>(u"VertexData");
    factory.AddType<TextRenderObjectGL2>(u"TextRenderObject");
    factory.AddType<SpriteRenderObjectGL2>(u"SpriteRenderObject");
}

}

// `factory` must not be null: it is dereferenced at once.
bool GraphicsLib::Initialize(IClassFactory* factory) {
    RegisterSceneTypes(*factory);
    RegisterMaterialTypesGL2(*factory);
    factory->AddType<ShaderProgramGL2>(u"ShaderProgramGL2");  // the shader cache file names it
    RegisterRenderObjects(ClassFactory::Instance());
    factory->AddType<ParticleSystemGL2>(u"ParticleSystem");
    // Passes the function itself, so no surface texture is made here.
    TextureGL2::SetSurfaceTextureFactory(SurfaceTexture::Create);
    return true;
}

GraphicsDevice* GraphicsLib::CreateDevice() {
    // In the order of set-up: nine-patches, sprites, text, particles.
    std::vector<StaticResources> drawables = {
        {&NinePatchSpriteGL2::StaticInit, nullptr},
        {&SpriteGL2::StaticInit, &SpriteGL2::StaticShutdown},
        {&TextGL2::StaticInit, &TextGL2::StaticShutdown},
        {&ParticleSystemGL2::StaticInit, &ParticleSystemGL2::StaticShudown},
    };
    // The table moves into the device. The nine-patch entry has a null shutdown, which must be
    // tested for before a call.
    return new GraphicsDeviceGL2(std::move(drawables));
}

}
