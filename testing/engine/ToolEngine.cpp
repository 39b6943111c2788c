/*
 * Ties the engine's life to an object: the device root comes first, then the engine with its host,
 * then graphics without a real device.
 */
#include "testing/engine/ToolEngine.h"

#include "testing/DeviceRoot.h"
#include "tilano/Engine.h"

namespace morvik::test {

ToolEngine::ToolEngine(tilano::IHostInterface* host) {
    DeviceRoot();
    tilano::Initialize(host);
    tilano::Graphics::Initialize(/*nullGraphics=*/true);
}

ToolEngine::~ToolEngine() {
    tilano::Shutdown();
}

}
