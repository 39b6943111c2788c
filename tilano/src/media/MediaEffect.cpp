/*
 * Shows a media clip on the node that the effect belongs to. Loading looks the clip up by its ID
 * and gives the media node its parent, clip and texture location; updates are then passed on to
 * it. A clone takes over the clip at once, but is bound to its own node only by its first update.
 */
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

// The library drops a clip that nobody holds, and a clone may wait long for its first update.
void MediaEffect::CopyFrom(const MediaEffect& other) {
    Effect::CopyFrom(other);
    m_mediaClip = other.m_mediaClip;
}

bool MediaEffect::InternalLoad() {
    // Without a host no clip is looked up, and the load still counts as done.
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
        InitializeTextureLocation(*media);
        media->LoadForLater();  // if this fails, its updates try again
    }
    return true;
}

void MediaEffect::InitializeTextureLocation(Media& media) {
    // All three must be set before the media opens its player, which reads the clip and the
    // location only then.
    media.SetParent(GetNode());
    media.SetMediaClip(m_mediaClip);
    media.BindToTexture(CreateTextureLocation());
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
    // For other nodes the media opens its player without a picture binding.
    return nullptr;
}

void MediaEffect::Update(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous) {
    if (const Ref<Media>& media = MediaNode.Value()) {
        // Binding sets the parent, so this runs once and not in each update.
        if (m_mediaClip && media->GetParent() != GetNode()) {  // a clone
            InitializeTextureLocation(*media);
            media->Reposition();
        }
        media->Update(device, dt, frame, synchronous);
    }
}

}
