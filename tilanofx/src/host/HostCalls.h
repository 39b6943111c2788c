#pragma once

// How a public operation of the scene layer, called on any thread, gets its work done under the host lock:
//     return CallAndWait(Rule::HostLock, [&] { return GetChild_HostLocked(name); });
//     PostWhileHeld(Rule::Timeline, this, [this, frame] { Seek_HostLocked(frame); });
//     Post(Rule::Timeline, Ref(this), [this] { Play_HostLocked(); });
// One queue takes all that may not run at once, whatever its rule, and each call waits behind those that its thread has
// made before: so an answer never overtakes a request. What waits keeps the object of a Post alive, and is dropped with
// that of a PostWhileHeld.
// Queuing starts the host if it does not run. While it shuts down, the work is dropped.

#include "core/threads/dispatch/Dispatcher.h"
#include "host/FxBase.h"
#include "host/HostLock.h"

namespace morvik::fx {

class FxView;

// When work may run at once.
enum class Rule {
    HostLock,          // the caller holds the host lock
    RenderThread,      // the caller is the render thread
    Timeline,          // the render thread, once the frame's update is done
    RenderDispatcher,  // the render thread, once the frame is drawn. It alone has a queue of its own, which is run
                       // after the next frame; and it asks for that frame.
};

bool MayRunInline(Rule rule);

// With true when what has been changed so far in the view, which may be null, is on the screen; with false, at once or
// later, when it won't get there.
void CallWhenShown(const FxView* view, const function<void(bool shown)>& callback);

namespace hostcalls {

// Null when the host cannot start.
Dispatcher* DispatcherOf(Rule rule);
void OnQueued(Rule rule);
// False when it has not run.
bool WaitFor(OperationBase& operation, uint32_t timeoutMs = kWaitForever);

template <std::invocable Work>
auto Enqueue(Rule rule, const void* key, Work work) {
    Dispatcher* dispatcher = DispatcherOf(rule);
    auto operation = dispatcher ? dispatcher->Enqueue(std::move(work), key) : nullptr;
    OnQueued(rule);
    return operation;
}

}

// As CallAndWait, but the call is cancelled when the time is up. Work that has begun by then runs on, so it must
// capture by value.
template <std::invocable Work>
std::invoke_result_t<Work&> CallAndWaitAtMost(uint32_t timeoutMs, Rule rule, Work work) {
    if (HoldingHostLock()) {
        return work();
    }
    const auto operation = hostcalls::Enqueue(rule, nullptr, std::move(work));
    if (!operation) {
        return std::invoke_result_t<Work&>();
    }
    if (!hostcalls::WaitFor(*operation, timeoutMs)) {
        operation->Cancel();
    }
    return operation->GetValue();
}

// Returns the work's result, or that type's default when the call was cancelled. The work may capture by reference.
// A holder of the host lock would wait for ever, so its work runs at once under every rule.
template <std::invocable Work>
std::invoke_result_t<Work&> CallAndWait(Rule rule, Work work) {
    return CallAndWaitAtMost(kWaitForever, rule, std::move(work));
}

// Queues the work even where the rule would let it run. FxHost::CancelOperations takes it back by its key.
template <std::invocable Work>
void PostLater(Rule rule, Work work, const void* key = nullptr) {
    hostcalls::Enqueue(rule, key, std::move(work));
}

// Returns at once when the work has to be queued, so it must capture by value.
template <std::invocable Work>
void Post(Rule rule, Work work, const void* key = nullptr) {
    if (MayRunInline(rule)) {
        work();
    } else {
        PostLater(rule, std::move(work), key);
    }
}

// The queued call keeps its receiver alive.
template <class Receiver, std::invocable Work>
void Post(Rule rule, const Ref<Receiver>& receiver, Work work) {
    Post(rule, [receiver, work = std::move(work)]() mutable { work(); }, receiver.get());
}

// The queued call is dropped when its receiver has been destroyed before its turn.
template <std::invocable Work>
void PostWhileHeld(Rule rule, const FxBase* receiver, Work work) {
    if (MayRunInline(rule)) {
        work();
        return;
    }
    auto whileHeld = [receiver, work = std::move(work)]() mutable {
        if (receiver->TryAddRef()) {
            const Ref<const FxBase> held(receiver, /*addRef=*/false);
            work();
        }
    };
    PostLater(rule, std::move(whileHeld), receiver);
}

}
