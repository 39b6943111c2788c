/*
 * Holds texture effects in one process-wide list between the request and the rendering.
 */
#include "gl2/graphics/framebuffers/TextureEffect.h"

#include "core/containers/List.h"

namespace morvik::tilano {
namespace {

List<Ref<TextureEffect>>& PendingEffects() {
    static auto& s_pendingEffects = *new List<Ref<TextureEffect>>;
    return s_pendingEffects;
}

}

void TextureEffect::PushPendingEffect(const Ref<TextureEffect>& effect) {
    PendingEffects().push_back(effect);
}

void TextureEffect::ProcessPending(GraphicsDeviceGL2& device) {
    // The list is emptied before the first effect runs, so one pushed from RenderEffect waits for
    // the next call.
    for (const Ref<TextureEffect>& effect : std::exchange(PendingEffects(), {})) {
        effect->RenderEffect(device);
    }
}

void TextureEffect::ClearPending() {
    PendingEffects().clear();
}

}
