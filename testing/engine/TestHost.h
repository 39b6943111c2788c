/*
 * Answers each engine query from a public field that a test can set, and turns the two
 * notifications into counters. The mode bits and the dirty counter are atomic, so they may be used
 * from several threads at once; the other fields are plain.
 */
#pragma once

#include "content/IHostInterface.h"
#include "settings/FileObserver.h"

#include <atomic>

namespace morvik::test {

// A host whose answers a test sets. The thread that makes it counts as the render thread.
struct TestHost : tilano::IHostInterface {
    tilano::GraphicsDevice* GetGraphicsDevice() const override { return device; }
    ThreadId GetRenderThread() const override { return renderThread; }
    Dispatcher* GetRenderDispatcher() const override { return renderDispatcher; }
    // Every bit of `mode` must be set: with modes 0b01, a query for 0b11 yields 0b01 and is
    // denied.
    bool InHostMode(tilano::HOST_MODE mode) override { return (modes & mode) == mode; }
    void OnDirty() override { ++dirtyNotices; }
    void HoldTime() override { ++holds; }
    bool IsFrameExact() const override { return isFrameExact; }
    Ref<tilano::FileObserver> GetFileObserver() override { return observer; }

    tilano::GraphicsDevice* device = nullptr;
    ThreadId renderThread = ThreadId::Current();
    Dispatcher* renderDispatcher = nullptr;
    Ref<tilano::FileObserver> observer;
    std::atomic<uint32_t> modes = 0;
    std::atomic<int> dirtyNotices = 0;
    int holds = 0;  // of the time
    bool isFrameExact = true;
};

}
