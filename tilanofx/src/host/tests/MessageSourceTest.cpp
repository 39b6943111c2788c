/*
 * Checks how a message source binds, unbinds and calls its listeners, also when a listener changes
 * the bindings in the middle of a raise. Each listener appends its name and the payload to one
 * shared string, so a single comparison shows who was called and in which order.
 */
#include "host/messages/MessageSource.h"

#include <gtest/gtest.h>

namespace morvik::fx {
namespace {

class MessageSourceTest : public ::testing::Test {
protected:
    using Listener = MessageCallbackListener<int>;

    // Notes its name and the payload, and then does something more.
    std::unique_ptr<Listener> MakeListener(char name, std::function<void()> then = [] {}) {
        return std::make_unique<Listener>([=, this](const Message<int>& message) {
            heard += name + std::to_string(message.payload);
            then();
        });
    }

    std::unique_ptr<MessageSource<int>> source = std::make_unique<MessageSource<int>>();
    std::string heard;
};

TEST_F(MessageSourceTest, aListenerIsBoundOnceAndToOneSource) {
    const auto a = MakeListener('a');
    const auto b = MakeListener('b');
    source->Bind(a.get());
    source->Bind(b.get());
    // Binding a again moves it behind b instead of adding it twice, so the first raise gives b1a1.
    source->Bind(a.get());
    source->RaiseMessage(1);

    MessageSource<int> other;
    // This takes b away from source. The unbind that follows must leave b with other, hence a2 and
    // then b3.
    other.Bind(b.get());
    source->Unbind(b.get());
    source->RaiseMessage(2);
    other.RaiseMessage(3);

    EXPECT_EQ(heard, "b1a1a2b3");
}

TEST_F(MessageSourceTest, listenersComeAndGoDuringARaise) {
    const auto late = MakeListener('l');
    const auto steady = MakeListener('s');
    std::unique_ptr<Listener> once = MakeListener('o', [&] {
        source->Bind(late.get());
        // Destroys the listener from inside its own callback, so nothing it captured may be used
        // afterwards. The raise goes on to steady and to late, which joined during it.
        once.reset();
    });
    source->Bind(once.get());
    source->Bind(steady.get());

    source->RaiseMessage(1);
    source->RaiseMessage(2);

    EXPECT_EQ(heard, "o1s1l1s2l2");
}

TEST_F(MessageSourceTest, aListenerMayDestroyTheSource) {
    const auto destroyer = MakeListener('d', [&] { source.reset(); });
    const auto next = MakeListener('n');
    source->Bind(destroyer.get());
    source->Bind(next.get());

    source->RaiseMessage(1);

    EXPECT_EQ(heard, "d1");
}

}
}
