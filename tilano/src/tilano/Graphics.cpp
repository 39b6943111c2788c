#include "content/Engine.h"
#include "core/statistics/Statistics.h"
#include "graphics/GraphicsDevice.h"

namespace morvik::tilano {

bool Graphics::Initialize(bool /*nullGraphics*/) {
    return true;
}

void BeginFrame(GraphicsDevice& device) {
    Statistics::Instance().BeginFrame();
    device.Clear();
}

void EndFrame(GraphicsDevice& device, int64_t /*time*/) {
    device.Present(0);
    Statistics::Instance().EndFrame();
}

}
