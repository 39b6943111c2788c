// The optional live-preview plug-in.

#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "scene/Dirty.h"
#include "scene/NodeVisitor.h"
#include "scene/TransformNode.h"

namespace morvik::fx {

using namespace tilano;

namespace {

void Tint(const Node* node, const Color& color) {
    if (auto* transformNode = tilano_cast<TransformNode>(const_cast<Node*>(node))) {
        transformNode->Highlight = color;
        Dirty::SetDirty();
    }
}

// The device remembers only the address of the node that it highlights, which may have been destroyed since.
class HighlightRemover final : public NodeVisitor {
public:
    using NodeVisitor::Apply;

    explicit HighlightRemover(const Node* highlighted) : m_highlighted(highlighted) {}

    void Apply(Node* node) override {
        if (node == m_highlighted) {
            Tint(node, Color::None);
        }
    }

private:
    const Node* const m_highlighted;
};

}

void FxHost::LoadDebugHost() {
    constexpr char kLibrary[] = "tilanoNetwork";
    constexpr char kFactory[] = "CreateDebugHost";

    if (!m_debugLibrary.Load(kLibrary, /*failureLevel=*/TraceLevel::Debug)) {
        return;
    }
    const auto create = reinterpret_cast<debug::IDebugHost* (*)()>(m_debugLibrary.GetFunctionAddress(kFactory));
    if (!create) {
        Debug::Trace(TraceLevel::Error, "Unable to find function \"%s\" in %s lib\n", kFactory, kLibrary);
    }
    const Ref<debug::IDebugHost> debugHost = create ? create() : nullptr;
    if (!debugHost) {
        FreeDebugHost();
        return;
    }
    AutoLock lock(m_servicesMutex);
    m_debugHost = debugHost;
}

void FxHost::ShutdownDebugHost() {
    AutoLock lock(m_servicesMutex);
    const Ref<debug::IDebugHost> debugHost = std::move(m_debugHost);
    lock.Unlock();
    if (debugHost) {
        debugHost->ShutdownDebugging();
    }
}

void FxHost::FreeDebugHost() {
    m_debugLibrary.Unload();
}

Ref<debug::IDebugHost> FxHost::GetDebugHost() const {
    AutoLock lock(m_servicesMutex);
    return m_debugHost;
}

bool FxHost::IsDisabled(const Ref<TransformNode>& node, bool visible) {
    const auto debugHost = GetDebugHost();
    return debugHost && debugHost->IsDisabled(node, visible);
}

bool FxHost::IsDisabled(MaterialProperty& property, uint32_t blockId, const Ref<Texture>& texture) {
    const auto debugHost = GetDebugHost();
    return debugHost && debugHost->IsDisabled(property, blockId, texture);
}

bool FxHost::IsOverridden(MaterialProperty& property, BlendMode::Enum mode) {
    const auto debugHost = GetDebugHost();
    return debugHost && debugHost->IsOverridden(property, mode);
}

bool FxHost::IsOverridden(const String& name, void* value) {
    const auto debugHost = GetDebugHost();
    return debugHost && debugHost->IsOverridden(name, value);
}

void FxHost::SetHighlightedNode(const Node* node) {
    constexpr Color kHighlight{1, 0, 0, 0.65f};
    constexpr uint32_t kFrameTimeoutMs = 500;

    AutoHostLock lock;
    if (!m_device) {
        return;
    }
    HighlightRemover remover(m_device->GetHighlightedNode());
    Accept(remover);
    m_device->SetHighlightedNode(nullptr);
    Tint(node, kHighlight);
    lock.Unlock();
    StepRendering(0, kFrameTimeoutMs);
}

}
