#pragma once

#include "core/memory/Ref.h"
#include "testing/java/BridgeTest.h"

namespace morvik::fx {
class FxHost;
class FxView;
}

namespace morvik::test {

class TestWindow;

// Runs the host for as long as it lives, on the temporary device. It is paused: time passes only by Step.
// Make it the first member of a fixture, so that the test's scenes end before it does. It needs no JVM.
class RunningHost {
public:
    enum class Graphics { Null, Real };

    explicit RunningHost(Graphics graphics = Graphics::Null);
    ~RunningHost();
    RunningHost(const RunningHost&) = delete;
    RunningHost& operator=(const RunningHost&) = delete;

    fx::FxHost* operator->() const;

    // A new view that renders, off the screen or into the window. Its first frame, in which no time passes, is over.
    static Ref<fx::FxView> AddView(int width = 64, int height = 48);
    static Ref<fx::FxView> AddView(const TestWindow& window);

    // Settles, then has frames of that length updated, drawn and processed, and settles after each.
    // Fails the test when no view is hosted.
    static void Step(float seconds, int frames = 1);

    // Waits until the host has run what was posted, and what that has posted in turn.
    static void Settle();
};

// A test whose Java code shares a running host with it, and steps that through com.korvi.testing.SteppedHost.
template <RunningHost::Graphics kGraphics>
class BasicHostedJvmTest : public BridgeTest {
protected:
    RunningHost host{kGraphics};
};

using HostedJvmTest = BasicHostedJvmTest<RunningHost::Graphics::Null>;
using DrawingJvmTest = BasicHostedJvmTest<RunningHost::Graphics::Real>;

}
