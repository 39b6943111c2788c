#include "media/MediaEffect.h"

#include "content/LibraryManager.h"
#include "drawables/SpriteTextureLocation.h"
#include "graphics/RenderableNodeTextureLocation.h"
#include "scene/RenderableNode.h"

#include "core/diagnostics/Trace.h"

namespace morvik::tilano {

MediaEffect::MediaEffect() {
    RegisterProperties();
}

void MediaEffect::RegisterProperties() {
    m_properties.Register("MediaClipID", &MediaClipID);
    m_properties.Register("MaterialTextureNameID", &MaterialTextureNameID);
    m_properties.Register("MediaNode", &MediaNode);
}

bool MediaEffect::InternalLoad() {
    if (!GetHostInterface()) {
        return true;
    }
    m_mediaClip = LibraryManager::Instance().GetCurrentMediaClipLibrary().FindRef(MediaClipID.Value());
    if (!m_mediaClip) {
        Debug::Trace(TraceLevel::Warning, "Material: MediaClip ID is non-Zero, but library lookup failed. %x\n",
                     MediaClipID.Value());
        return false;
    }
    if (const Ref<Media>& media = MediaNode.Value()) {
        media->SetParent(GetNode());
        InitializeTextureLocation(*media);
    }
    return true;
}

void MediaEffect::InitializeTextureLocation(Media& media) {
    media.SetMediaClip(m_mediaClip);
    media.BindToTexture(CreateTextureLocation());
    media.Load();  // if this fails, its updates try again
}

// It must not hold the node, which holds it through this effect and the media node.
Ref<TextureLocation> MediaEffect::CreateTextureLocation() const {
    constexpr bool holdNode = false;
    if (auto* sprite = tilano_cast<Sprite>(GetNode())) {
        return MakeRef<SpriteTextureLocation>(sprite, holdNode);
    }
    if (auto* renderable = tilano_cast<RenderableNode>(GetNode())) {
        return MakeRef<RenderableNodeTextureLocation>(renderable, MaterialTextureNameID.Value(), holdNode);
    }
    return nullptr;
}

void MediaEffect::Update(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) {
    if (const Ref<Media>& media = MediaNode.Value()) {
        media->Update(device, dt, frame, synchronous);
    }
}

}
