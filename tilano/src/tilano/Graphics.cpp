/*
 * Connects the engine to its graphics library and frames each picture with statistics and glyph
 * upkeep. Graphics::Initialize needs the host to be set already, so it follows the engine's own
 * Initialize.
 */
#include "content/IHostInterface.h"
#include "content/LibraryManager.h"
#include "core/registry/ClassFactory.h"
#include "core/statistics/Statistics.h"
#include "gl2/GraphicsLib.h"
#include "graphics/GraphicsDevice.h"
#include "material/MaterialLibrary.h"
#include "text/glyphs/GlyphCache.h"
#include "tilano/Engine.h"

namespace morvik::tilano {

bool Graphics::Initialize(bool nullGraphics) {
    // The order of the tests matters: null graphics or a missing host count as success, and the
    // graphics library is then never touched.
    const bool registered = nullGraphics || !GetHostInterface() || GraphicsLib::Initialize(&ClassFactory::Instance());
    // Both library sets get default materials, even without a graphics library.
    for (const bool second : {true, false}) {
        LibraryManager::Instance().GetMaterialLibrary(second).InitializeDefaultMaterials();
    }
    return registered;
}

GraphicsDevice* Graphics::CreateDevice() {
    return GraphicsLib::CreateDevice();
}

void BeginFrame(GraphicsDevice& device) {
    Statistics::Instance().BeginFrame();
    device.Clear();
}

void EndFrame(GraphicsDevice& device, int64_t /*time*/) {
    // Glyph work is done before the frame is presented.
    GlyphCache::ProcessAll_RenderThread();
    device.Present(0);
    Statistics::Instance().EndFrame();
}

}
