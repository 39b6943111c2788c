#pragma once

#include "core/containers/List.h"
#include "core/math/Vector3.h"
#include "core/memory/Ref.h"
#include "graphics/Framebuffer.h"

namespace morvik::tilano {

// The process-wide pool of framebuffers that were given back. Render thread, or under the host lock.
class FramebufferManager {
public:
    static FramebufferManager& Instance();

    // Whether the framebuffer has the target's shape and, within 15 %, its width times `ratio`.
    static bool MatchFrameForTargetSize(const Ref<Framebuffer>& framebuffer, const Vector3& target, RealFloat ratio);

    // A pooled one that matches, whatever its depth option and format, or else a new one. Null on failure.
    Ref<Framebuffer> Obtain(const Vector3& target, RealFloat ratio, const Framebuffer::InitParams& params);
    // Takes the caller's reference. A full pool drops its oldest.
    void Recyle(Ref<Framebuffer>& framebuffer);
    void TrimMemory();

private:
    List<Ref<Framebuffer>> m_pool;  // the most recent first
};

}
