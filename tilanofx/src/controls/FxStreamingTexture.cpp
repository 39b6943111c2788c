/*
 * Gives Java a surface texture to draw into and shows it through the node's sprite. Changes are
 * posted through ChangeSprite, while calls with a result wait for theirs. PostLoad notes the
 * scene's own texture, GetSurfaceTexture puts a streamed one in its place, and
 * ReleaseSurfaceTexture brings the noted one back.
 */
#include "controls/FxStreamingTexture.h"

#include "controls/SpriteSurface.h"
#include "graphics/BlankBitmap.h"
#include "host/HostCalls.h"
#include "object/TypeRegistry.h"
#include "scene/Dirty.h"
#include "view/FxView.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

const TypeRegistration<FxStreamingTexture> registration;

constexpr TextureFormat kFormat = TextureFormat::RGBA8888;

}

Ref<FxStreamingTexture> FxStreamingTexture::CreateInstance(FxObject* parent) {
    return CreateControl<FxStreamingTexture>(parent);
}

template <class Change>
void FxStreamingTexture::ChangeSprite(Rule rule, Change change) {
    // The sprite is looked up when the change runs, not when it is posted, so a change that meets
    // no sprite by then does nothing and asks for no redraw.
    PostWhileHeld(rule, this, [this, change] {
        if (const Ref<Sprite> sprite = GetSprite()) {
            change(*sprite);
            Dirty::SetDirty();
        }
    });
}

// ---- The picture

Ref<Texture> FxStreamingTexture::GetTexture() const {
    return CallAndWait(Rule::HostLock, [this] {
        const Ref<Sprite> sprite = GetSprite();
        return sprite ? sprite->GetTexture() : nullptr;
    });
}

JavaSurfaceTexture FxStreamingTexture::GetSurfaceTexture() {
    return CallAndWait(Rule::RenderThread, [this] { return OpenSurface(EnsureTexture(GetSprite(), kFormat)); });
}

void FxStreamingTexture::ReleaseSurfaceTexture() {
    ChangeSprite(Rule::RenderThread, [this](Sprite& sprite) {
        if (const Ref<Texture> texture = sprite.GetTexture()) {
            texture->Demote();
            sprite.SetTexture(m_stubTexture);
        }
    });
}

JavaBitmap FxStreamingTexture::GetBackbuffer() const {
    return CallAndWait(Rule::RenderThread, [this] {
        const Ref<Sprite> sprite = GetSprite();
        if (!sprite) {
            return JavaBitmap();
        }
        const auto [width, height] = sprite->Size.Value();
        return CreateBlankBitmap(width, height, kFormat);
    });
}

void FxStreamingTexture::Swap(const FrameCallback& first, const FrameCallback& second) {
    // Swaps no buffers itself: on the render thread it finds the view and passes on both callbacks
    // in turn.
    PostWhileHeld(Rule::RenderThread, this, [this, first, second] {
        const Ref<FxView> view = GetView();
        CallWhenShown(view, first);
        CallWhenShown(view, second);
    });
}

// ---- Place

void FxStreamingTexture::SetSize(const SizeI& size) {
    ChangeSprite(Rule::HostLock, [size](Sprite& sprite) { sprite.Size.SetConstant(size); });
}

void FxStreamingTexture::SetPosition(const Vector3& position) {
    ChangeSprite(Rule::HostLock, [position](Sprite& sprite) { sprite.Position.SetConstant(position); });
}

void FxStreamingTexture::SetPivotPosition(const Vector3& position) {
    ChangeSprite(Rule::HostLock, [position](Sprite& sprite) { sprite.PivotPosition.SetConstant(position); });
}

// ---- The life of a scene

void FxStreamingTexture::PostLoad() {
    FxNodeControl::PostLoad();
    const Ref<Sprite> sprite = GetSprite();
    // Has to be read before a surface is opened, or the streamed picture would later be restored
    // as the scene's own.
    m_stubTexture = sprite ? sprite->GetTexture() : nullptr;
    if (sprite && !m_stubTexture) {
        sprite->SetColor(Color::None);
    }
}

void FxStreamingTexture::OnUnload() {
    // Done before the base class unloads, since GetTexture finds the texture through the node.
    if (const Ref<Texture> texture = GetTexture()) {
        texture->Demote();
    }
    m_stubTexture = nullptr;
    FxNodeControl::OnUnload();
}

}
