/*
 * Fills the class factory with the engine's classes, each under a name by which it can be created
 * without knowing its type. Initialize calls it at each start, because Shutdown releases the
 * factory and the registrations with it. Material classes come from a function of their own,
 * called in between.
 */
#include "tilano/EngineTypes.h"

#include "content/SharedAsset.h"
#include "core/registry/ClassFactory.h"
#include "drawables/Sprite.h"
#include "drawables/effects/AntiAliasWipeEffect.h"
#include "drawables/effects/ColorAdjustEffect.h"
#include "drawables/effects/ColorBlendEffect.h"
#include "drawables/effects/ColorCurveEffect.h"
#include "drawables/effects/GaussianBlurEffect.h"
#include "drawables/effects/LayerBlendEffect.h"
#include "drawables/effects/LinearWipeEffect.h"
#include "drawables/meshes/SkeletalMeshInstance.h"
#include "drawables/meshes/StaticMeshInstance.h"
#include "drawables/ninepatch/NinePatchSprite.h"
#include "drawables/particles/ParticleSystemInstance.h"
#include "graphics/RenderObject.h"
#include "graphics/ShaderPolicyManager.h"
#include "graphics/Texture.h"
#include "material/MaterialTypes.h"
#include "media/MediaEffect.h"
#include "media/Sound.h"
#include "scene/Camera.h"
#include "scene/LinkNode.h"
#include "scene/Null.h"
#include "scene/lights/AmbientLight.h"
#include "scene/lights/ParallelLight.h"
#include "scene/timeline/Timeline.h"
#include "text/Text.h"
#include "text/fonts/BitmapFont.h"
#include "text/fonts/FontTTFData.h"

namespace morvik::tilano {

// The strings are what content refers to, so they must stay as they are even if a C++ class is
// renamed. A new class that content should be able to name needs its own entry here.
void RegisterEngineTypes(IClassFactory& factory) {
    // The scene graph
    factory.AddType<Timeline>(u"Timeline");
    factory.AddType<TransformNode>(u"TransformNode");
    // An ordinary scene node whose class happens to be called Null. The name does not stand for a
    // missing object.
    factory.AddType<Null>(u"Null");
    factory.AddType<Camera>(u"Camera");
    factory.AddType<AmbientLight>(u"AmbientLight");
    factory.AddType<ParallelLight>(u"ParallelLight");

    // Drawables, text, assets and media
    factory.AddType<Sprite>(u"Sprite");
    factory.AddType<Text>(u"Text");
    // The one entry in this function whose name differs from its class: content says "Font" and
    // gets a BitmapFont.
    factory.AddType<BitmapFont>(u"Font");
    factory.AddType<Texture>(u"Texture");
    factory.AddType<Media>(u"Media");
    factory.AddType<MediaClip>(u"MediaClip");
    factory.AddType<MediaEffect>(u"MediaEffect");
    factory.AddType<Sound>(u"Sound");
    factory.AddType<SoundClip>(u"SoundClip");

    // Effects
    factory.AddType<LayerBlendEffect>(u"LayerBlendEffect");
    factory.AddType<ColorAdjustEffect>(u"ColorAdjustEffect");
    factory.AddType<ColorCurveEffect>(u"ColorCurveEffect");
    factory.AddType<ColorBlendEffect>(u"ColorBlendEffect");
    factory.AddType<GaussianBlurEffect>(u"GaussianBlurEffect");
    factory.AddType<LinearWipeEffect>(u"LinearWipeEffect");
    factory.AddType<AntiAliasWipeEffect>(u"AntiAliasWipeEffect");

    // Meshes, font data, nine-patches and links
    factory.AddType<StaticMesh>(u"StaticMesh");
    // Meshes and their instances are registered separately, here and for the skeletal kind below,
    // since the one is an asset and the other a node that shows it.
    factory.AddType<StaticMeshInstance>(u"StaticMeshInstance");
    factory.AddType<SkeletalMesh>(u"SkeletalMesh");
    factory.AddType<SkeletalMeshInstance>(u"SkeletalMeshInstance");
    factory.AddType<FontTTFData>(u"FontTTFData");
    factory.AddType<NinePatchSprite>(u"NinePatchSprite");
    factory.AddType<LinkNode>(u"LinkNode");

    // Materials and their blocks
    RegisterMaterialTypes(factory);

    // Render objects
    factory.AddType<ShaderPolicyManager>(u"ShaderPolicyManager");
    // These are the neutral forms. Graphics::Initialize later hands the same factory to the
    // graphics library, which may put its own classes in their place. With null graphics or
    // without a host that step is skipped and these stay in use.
    factory.AddType<VertexData>(u"VertexData");
    factory.AddType<TextRenderObject>(u"TextRenderObject");
    factory.AddType<SpriteRenderObject>(u"SpriteRenderObject");

    // Skeletons, particles, nine-patch data and shared assets
    factory.AddType<Skeleton>(u"Skeleton");
    factory.AddType<SkeletalAnimation>(u"SkeletalAnimation");
    factory.AddType<ParticleEmitter>(u"ParticleEmitter");
    factory.AddType<ParticleSystem>(u"ParticleSystem");
    factory.AddType<ParticleSystemInstance>(u"ParticleSystemInstance");
    // The data behind nine-patch sprites, kept apart from the NinePatchSprite that is placed in a
    // scene.
    factory.AddType<NinePatchInfo>(u"NinePatchInfo");
    factory.AddType<SharedAsset>(u"SharedAsset");
}

}
