// A program that brings a host of its own, and finds the engine in the library.

#include "content/IHostInterface.h"
#include "content/Loading.h"
#include "graphics/GraphicsDevice.h"
#include "graphics/OffScreenWindow.h"
#include "scene/timeline/Timeline.h"
#include "testing/BuildPaths.h"
#include "testing/DeviceRoot.h"
#include "tilano/Engine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

struct Host final : IHostInterface {
    GraphicsDevice* GetGraphicsDevice() const override { return device.get(); }
    // Whichever thread asks is told that it is the render thread, so no dispatcher is needed to
    // reach it.
    ThreadId GetRenderThread() const override { return ThreadId::Current(); }
    Dispatcher* GetRenderDispatcher() const override { return nullptr; }

    // Null until the engine is initialized, because the device is created only after that. The
    // host owns it and hands out a plain pointer.
    std::unique_ptr<GraphicsDevice> device;
};

TEST(Embedder, drawsFramesAndSavesScenes) {
    test::DeviceRoot();
    Host host;
    ASSERT_TRUE(Initialize(&host));
    ASSERT_TRUE(Graphics::Initialize(/*nullGraphics=*/false));
    EXPECT_TRUE(IsInitialized());

    host.device.reset(Graphics::CreateDevice());
    ASSERT_TRUE(host.device->Initialize(MakeRef<OffScreenWindow>(1, 1), DeviceFormat::RGBA8888, {1, 1},
                                        /*msaaSamples=*/0, /*cachePath=*/{}));
    host.device->SetClearColor({1, 0, 0, 1});
    BeginFrame(*host.device);
    std::array<uint8_t, 4> pixel{};
    // Read between the beginning and the end of the frame, when nothing but the clear colour has
    // been drawn: red 1 and alpha 1 become 255.
    EXPECT_TRUE(host.device->ReadPixels({0, 0, 1, 1}, pixel.data()));
    EXPECT_EQ(pixel, (std::array<uint8_t, 4>{255, 0, 0, 255}));
    EndFrame(*host.device, 0);

    const auto original = test::BuiltInContent() / "endplates/endplate.android.tln";
    const test::TemporaryFolder folder;
    EXPECT_TRUE(SaveTimeline((folder / "copy.tln").string(),
                             LoadTimeline(original.string(), {}, /*prepare=*/true, /*applyLayout=*/false)));
    // Compared with == inside EXPECT_TRUE, so that a failure does not print two whole files.
    EXPECT_TRUE(folder.Read("copy.tln") == folder.Read(original));

    // The device goes while the engine still runs, and the host outlives both.
    host.device.reset();
    Shutdown();
    EXPECT_FALSE(IsInitialized());
}

}
}
