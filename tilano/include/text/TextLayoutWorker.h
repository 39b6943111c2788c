#pragma once

#include "core/threads/Event.h"
#include "core/threads/EventGroup.h"
#include "core/threads/Thread.h"
#include "core/threads/dispatch/QueueDispatcher.h"
#include "text/SoftShadow.h"
#include "text/layout/LayoutParameters.h"

#include <atomic>
#include <functional>

namespace morvik::tilano {

class RichTextSpan;
class Text;

// The thread that lays out all text, renders its glyphs and blurs its shadows, and the queue that takes the results
// to the render thread. Of each node only the newest request and the newest result wait.
//
// The thread works on copies: it never looks at a node, nor does it let go of one, since that could be its end.
// Unless it is said otherwise any thread may call, and nothing happens while the worker does not run.
class TextLayoutWorker {
public:
    // All that a layout needs, as it was when the node asked.
    struct Request {
        Ref<Text> node;
        Ref<const RichTextSpan> root;
        LayoutParameters parameters;
        RealFloat shadowSoftness = 0;
    };

    static TextLayoutWorker& Instance();

    // For the engine's start and stop. It does not start, and this is false, in tool mode.
    bool Initialize();
    void Shutdown();

    // Has the node make its request, which it hands to Layout. Not while the host works on its second libraries.
    void EnqueueLayout(const Ref<Text>& node);
    void Layout(Request request);

    // Returns when the results of all earlier requests wait for Process_RenderThread; false when the time ran out.
    bool WaitForLayouts(uint32_t timeoutMs);

    // Hands the finished layouts to their nodes.
    void Process_RenderThread();

    // Has the thread free glyphs that nobody holds: where that is worth it, or all of them.
    void GarbageCollectionGlyphAtlas();
    void ForceClearAllAtlas();

    // For the nodes' constructor and destructor: with the last node all atlases go.
    void IncreaseTextNode() { ++m_textNodeCount; }
    void DecreaseTextNode();

private:
    TextLayoutWorker() = default;

    bool TakesRequests() const;
    int ThreadFunction(const EventGroup& wake);
    void Enqueue(std::function<void()> work, const void* key = nullptr);
    void LayoutImplementation(Request request);

    QueueDispatcher m_layoutQueue;
    Ref<OperationBase> m_newestWork;  // under that queue's mutex; spares every step of a film a call on the thread
    QueueDispatcher m_resultQueue;
    Ref<Thread> m_thread;
    ManualResetEvent m_shutdownEvent;
    std::atomic<bool> m_active = false;
    std::atomic<int> m_textNodeCount = 0;
};

}
