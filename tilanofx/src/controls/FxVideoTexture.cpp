/*
 * Lends a sprite's texture to a Java player as a surface. Loading and Reset strip the sprite of
 * texture and colour, and the next request for a texture makes a new one.
 */
#include "controls/FxVideoTexture.h"

#include "controls/SpriteSurface.h"
#include "object/TypeRegistry.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

const TypeRegistration<FxVideoTexture> registration;

}

Ref<FxVideoTexture> FxVideoTexture::CreateInstance(FxObject* parent) {
    return CreateControl<FxVideoTexture>(parent);
}

Ref<Texture> FxVideoTexture::GetTexture() {
    return CallAndWait(Rule::HostLock, [this] { return EnsureTexture(GetSprite(), TextureFormat::NotSet); });
}

JavaSurfaceTexture FxVideoTexture::GetSurfaceTexture() {
    constexpr uint32_t kLongestWaitMs = 1000;

    // The wait may end before the call has run, so the call holds a Ref of its own and not a bare
    // pointer.
    return CallAndWaitAtMost(kLongestWaitMs, Rule::RenderDispatcher,
                             [self = Ref(this)] { return OpenSurface(self->GetTexture()); });
}

bool FxVideoTexture::ReleaseSurfaceTexture() {
    return CallAndWait(Rule::RenderThread, [this] {
        const Ref<Texture> texture = GetTexture();
        // GetTexture may only just have made this texture; one that was never promoted answers
        // false without a Demote.
        return texture && texture->IsPromoted() && texture->Demote();
    });
}

void FxVideoTexture::PostLoad() {
    FxNodeControl::PostLoad();
    Clean();
}

void FxVideoTexture::Reset() {
    FxNodeControl::Reset();
    Clean();
}

// Without a texture, a sprite would show its colour.
void FxVideoTexture::Clean() {
    if (const Ref<Sprite> sprite = GetSprite()) {
        sprite->SetTexture(nullptr);
        sprite->SetColor(Color::None);
    }
}

}
