#include "content/Engine.h"
#include "content/LibraryManager.h"
#include "core/statistics/Statistics.h"
#include "graphics/GraphicsDevice.h"
#include "material/MaterialLibrary.h"

namespace morvik::tilano {

bool Graphics::Initialize(bool /*nullGraphics*/) {
    for (const bool second : {true, false}) {
        LibraryManager::Instance().GetMaterialLibrary(second).InitializeDefaultMaterials();
    }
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
