// The optional live-preview plug-in.

#include "core/diagnostics/Trace.h"
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "scene/Dirty.h"
#include "scene/TransformNode.h"

namespace morvik::fx {

using namespace tilano;

namespace {

// In this order: the object's code, its destructor too, lies in the library.
struct PlugIn {
    std::shared_ptr<DynamicLibrary> library;
    Ref<debug::IDebugHost> debugHost;
};

// A null node is passed over, so callers can hand in an empty previous highlight or a failed cast.
// Marking the scene dirty asks for a frame that shows the change.
void Tint(TransformNode* node, const Color& color) {
    if (node) {
        node->Highlight = color;
        Dirty::SetDirty();
    }
}

}

// Every failure leaves m_debugHost empty, and the queries below then answer false.
void FxHost::LoadDebugHost() {
    constexpr char kLibrary[] = "tilanoNetwork";
    constexpr char kFactory[] = "CreateDebugHost";

    const auto library = std::make_shared<DynamicLibrary>();
    if (!library->Load(kLibrary, /*failureLevel=*/TraceLevel::Debug)) {
        return;
    }
    const auto create = reinterpret_cast<debug::IDebugHost* (*)()>(library->GetFunctionAddress(kFactory));
    if (!create) {
        Debug::Trace(TraceLevel::Error, "Unable to find function \"%s\" in %s lib\n", kFactory, kLibrary);
        return;
    }
    if (const Ref<debug::IDebugHost> debugHost = create()) {
        // This extra reference keeps the library loaded until FreeDebugHost(), even after the last
        // user of the plug-in object has let go.
        m_debugLibrary = library;
        AutoLock lock(m_servicesMutex);
        // The pointer shares ownership of the whole PlugIn but points at the interface, so each
        // copy from GetDebugHost() keeps both object and library alive.
        m_debugHost = {std::make_shared<PlugIn>(PlugIn{library, debugHost}), debugHost.get()};
    }
}

void FxHost::ShutdownDebugHost() {
    AutoLock lock(m_servicesMutex);
    // Moving empties the member under the mutex, so later GetDebugHost() calls return null. The
    // plug-in is then called without the mutex, and may itself end up in code that takes it.
    const auto debugHost = std::move(m_debugHost);
    lock.Unlock();
    if (debugHost) {
        debugHost->ShutdownDebugging();
    }
}

void FxHost::FreeDebugHost() {
    m_highlightedNode.reset();
    m_debugLibrary.reset();
}

std::shared_ptr<debug::IDebugHost> FxHost::GetDebugHost() const {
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
    // The old tint goes first, so highlighting the same node again leaves it tinted. If the cast
    // yields null, the highlight is just removed.
    Tint(m_highlightedNode, Color::None);
    m_highlightedNode = tilano_cast<TransformNode>(const_cast<Node*>(node));
    Tint(m_highlightedNode, kHighlight);
    // The render thread takes the host lock for its pass, so it must be free before a frame is
    // requested. The zero step shows the new tint without advancing time.
    lock.Unlock();
    StepRendering(0, kFrameTimeoutMs);
}

}
