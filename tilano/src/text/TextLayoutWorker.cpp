#include "text/TextLayoutWorker.h"

#include "text/Text.h"
#include "text/glyphs/GlyphCache.h"
#include "text/layout/LayoutICU.h"

#include "content/IHostInterface.h"
#include "scene/Dirty.h"

#include "core/diagnostics/TraceScope.h"

namespace morvik::tilano {
namespace {

// The bit of the shutdown event in the thread's event group.
constexpr uint32_t kShutdown = 1;

// Null when it fails.
Ref<ListGlyphLayout> ComputeLayout(const RichTextSpan& root, const LayoutParameters& parameters) {
    const Ref<RichTextLayoutRuns> runs = root.GetLayoutRuns();
    const auto layout = MakeRef<ListGlyphLayout>(runs->GetText().size());
    return LayoutICU::Layout(*layout, *runs, parameters) ? layout : nullptr;
}

}

TextLayoutWorker& TextLayoutWorker::Instance() {
    static TextLayoutWorker& instance = *new TextLayoutWorker;
    return instance;
}

// ---- Start and stop

bool TextLayoutWorker::Initialize() {
    constexpr int kPriority = -1;
    if (m_active || !GetHostInterface()) {
        return m_active;
    }
    // The group sees only what is signalled after it was made.
    m_shutdownEvent.Reset();
    m_layoutQueue.CancelAllOperations();
    const auto wake = MakeRef<EventGroup>(List<Event*>{&m_shutdownEvent, &m_layoutQueue.GetNotEmptyEvent()});
    m_layoutQueue.EnableDispatcher();
    m_thread = new Thread([this, wake] { return ThreadFunction(*wake); }, u"TextLayoutThread");
    m_thread->Start();
    m_thread->SetPriority(kPriority);  // it needs a privilege, and the thread works as well without
    m_active = true;
    return true;
}

void TextLayoutWorker::Shutdown() {
    if (!m_active.exchange(false)) {
        return;
    }
    m_layoutQueue.ShutdownDispatcher();
    m_shutdownEvent.Signal();
    {
        const TraceScope trace(TraceLevel::Debug, "TextLayoutWorker::Shutdown() - waiting for thread", __FILE__,
                               __LINE__);
        m_thread->WaitForFinish();
    }
    m_thread.reset();
    m_resultQueue.CancelAllOperations();
}

int TextLayoutWorker::ThreadFunction(const EventGroup& wake) {
    const TraceScope trace(TraceLevel::Debug, "TextLayoutWorker::ThreadFunction()", __FILE__, __LINE__);
    while (!(wake.Wait() & kShutdown)) {
        m_layoutQueue.ExecuteEnqueuedOperations();
        GlyphCache::ProcessAll_LayoutThread();
    }
    return 0;
}

void TextLayoutWorker::Enqueue(std::function<void()> work, const void* key) {
    const AutoLock lock(m_layoutQueue.GetMutex());
    m_newestWork = m_layoutQueue.Enqueue(std::move(work), key);
}

// ---- Layouts

bool TextLayoutWorker::TakesRequests() const {
    return m_active && !IsHostInMode(HOST_MODE_SECOND_LIBRARIES);
}

void TextLayoutWorker::EnqueueLayout(const Ref<Text>& node) {
    if (TakesRequests()) {
        node->LayoutString();
    }
}

void TextLayoutWorker::Layout(Request request) {
    if (!TakesRequests()) {
        return;
    }
    const Text* key = request.node;
    m_layoutQueue.CancelOperationsByKey(key);
    Enqueue([this, request = std::move(request)]() mutable { LayoutImplementation(std::move(request)); }, key);
}

void TextLayoutWorker::LayoutImplementation(Request request) {
    const Text* key = request.node;
    Ref<ListGlyphLayout> layout = ComputeLayout(*request.root, request.parameters);
    SoftShadow shadow;
    if (layout) {
        shadow = SoftShadow::BuildShadowBuffer(*layout, request.parameters.m_horzAlignment, request.shadowSoftness);
        m_resultQueue.CancelOperationsByKey(key);
    }
    // The request goes back even without a layout, and its result cannot run before this thread has let go of it.
    AutoLock lock(m_resultQueue.GetMutex());
    m_resultQueue.Enqueue(
        [request = std::move(request), layout = std::move(layout), shadow = std::move(shadow)] {
            if (layout) {
                GlyphCache::ProcessAll_RenderThread();  // its glyphs may be newer than the frame's own commit
                request.node->SetLayout(*layout, shadow);
            }
        },
        key);
    lock.Unlock();
    Dirty::SetDirty();
}

bool TextLayoutWorker::WaitForLayouts(uint32_t timeoutMs) {
    AutoLock lock(m_layoutQueue.GetMutex());
    const bool isIdle = !m_newestWork || m_newestWork->IsDone();
    lock.Unlock();
    return isIdle || !m_active || m_layoutQueue.EnqueueNoOp()->Wait(timeoutMs);
}

void TextLayoutWorker::Process_RenderThread() {
    m_resultQueue.ExecuteEnqueuedOperations();
}

// ---- Collecting

void TextLayoutWorker::GarbageCollectionGlyphAtlas() {
    if (TakesRequests()) {
        Enqueue([] {});  // the thread collects after any work
    }
}

// Nothing is cancelled: requests hold their nodes, so one that waits after the last node has gone is a new node's.
void TextLayoutWorker::ForceClearAllAtlas() {
    if (m_active) {
        Enqueue([] { GlyphCache::ForceClearAllAtlas_LayoutThread(); });
    }
}

void TextLayoutWorker::DecreaseTextNode() {
    if (--m_textNodeCount == 0) {
        ForceClearAllAtlas();
    }
}

}
