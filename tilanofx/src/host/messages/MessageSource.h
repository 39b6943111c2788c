#pragma once

#include "core/containers/List.h"
#include "core/threads/Mutex.h"
#include "host/messages/MessageListener.h"

#include <memory>
#include <vector>

namespace morvik::fx {

// A source as its owner sees it.
template <class T>
class MessageSourceInvocation : public IMessageSource<T> {
public:
    virtual void RaiseMessage(const Message<T>& message) = 0;
    void RaiseMessage(const T& payload) { RaiseMessage(Message<T>{payload}); }
};

// Calls its listeners in the order they were bound, on the raising thread and under the source's mutex. Messages are
// raised under the host lock; any thread may bind and unbind.
//
// A listener may do anything to the source, even destroy it. One that is bound during a raise still gets the message.
// A source whose owner has nothing left to say is ended, and holds nobody from then on.
template <class T>
class MessageSource : public MessageSourceInvocation<T> {
public:
    using Listener = IMessageListener<T>;
    using MessageSourceInvocation<T>::RaiseMessage;

    MessageSource() = default;
    MessageSource(const MessageSource&) = delete;
    MessageSource& operator=(const MessageSource&) = delete;
    ~MessageSource() override { MessageSource::UnbindAll(); }

    void Bind(Listener* listener) override {
        if (!listener) {
            return;
        }
        listener->Unbind();
        AutoLock lock(m_state->m_mutex);
        if (!m_state->m_ended && m_state->m_listeners.push_back(listener)) {
            listener->SetSource(this);
        }
    }

    void Unbind(Listener* listener) override {
        if (!listener) {
            return;
        }
        AutoLock lock(m_state->m_mutex);
        if (const int index = m_state->m_listeners.IndexOf(listener); index >= 0) {
            m_state->Drop(index);
            m_state->Compact();
        }
    }

    void UnbindAll() override {
        AutoLock lock(m_state->m_mutex);
        for (size_t index = 0; index < m_state->m_listeners.size(); ++index) {
            m_state->Drop(index);
        }
        m_state->Compact();
    }

    void End() {
        AutoLock lock(m_state->m_mutex);
        m_state->m_ended = true;
        UnbindAll();
    }

    void RaiseMessage(const Message<T>& message) override {
        const std::shared_ptr<State> state = m_state;
        AutoLock lock(state->m_mutex);
        ++state->m_raiseDepth;
        for (size_t index = 0; index < state->m_listeners.size(); ++index) {
            if (Listener* listener = state->m_listeners[index]) {
                listener->OnMessageReceived(message);
            }
        }
        --state->m_raiseDepth;
        state->Compact();
    }

    JavaMessageSource GetJavaSource() override {
        AutoLock lock(m_state->m_mutex);
        for (Listener* listener : m_state->m_listeners) {
            if (auto javaSource = listener ? listener->GetJavaSource() : JavaMessageSource(); javaSource.IsSet()) {
                return javaSource;
            }
        }
        return {};
    }

    JavaMessageSource EnsureJavaSource(std::unique_ptr<Listener> (*makeBridge)()) override {
        AutoLock lock(m_state->m_mutex);
        if (auto javaSource = GetJavaSource(); javaSource.IsSet()) {
            return javaSource;
        }
        if (!m_state->m_bridges.empty()) {
            Unbind(m_state->m_bridges.back().get());  // its Java object has been collected
        }
        Listener* bridge = m_state->m_bridges.emplace_back(makeBridge()).get();
        Bind(bridge);
        JavaMessageSource javaSource = bridge->GetJavaSource();
        m_state->Compact();  // an ended source keeps no bridge
        return javaSource;
    }

private:
    // Apart from the source, so that a raise can outlive it.
    struct State {
        // Leaves a gap, since a raise may be walking the list.
        void Drop(size_t index) {
            if (Listener* listener = std::exchange(m_listeners[index], nullptr)) {
                listener->SetSource(nullptr);
            }
        }

        // Closes the gaps and destroys the unbound bridges, once no raise is left that could be inside them.
        void Compact() {
            if (m_raiseDepth == 0) {
                m_listeners.RemoveIf([](Listener* listener) { return !listener; });
                std::erase_if(m_bridges, [this](const auto& bridge) { return !m_listeners.Contains(bridge.get()); });
            }
        }

        Mutex m_mutex;
        List<Listener*> m_listeners;
        std::vector<std::unique_ptr<Listener>> m_bridges;  // only the last can still be bound
        int m_raiseDepth = 0;
        bool m_ended = false;
    };

    const std::shared_ptr<State> m_state = std::make_shared<State>();
};

}
