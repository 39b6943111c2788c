// Any bytes as a stored material: it is refused, or a node can take it and its shaders can be written.

#include "gl2/material/MaterialGL2.h"
#include "gl2/material/MaterialTypesGL2.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Materials.h"
#include "testing/engine/ToolEngine.h"

using namespace morvik;
using namespace morvik::tilano;

namespace {

struct EngineWithGLSL : test::ToolEngine {
    EngineWithGLSL() { RegisterMaterialTypesGL2(ClassFactory::Instance()); }
};

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const test::CapturedTraces quiet;
    // Made for the first input and kept for all later ones. It is never deleted, so nothing of it
    // is torn down at exit.
    [[maybe_unused]] static const auto* const engine = new EngineWithGLSL;
    const auto material =
        static_pointer_cast<MaterialGL2>(test::LoadMaterial({reinterpret_cast<const char*>(data), size}));
    if (!material) {
        return 0;
    }
    MaterialProperty property;
    property.SetMaterial(material);
    // In each round all blocks get the same choice. EnsureConfig comes after the choices and
    // before GetConfig, whose result is dereferenced at once.
    for (const auto choice : {ChooserChoices::Choice0, ChooserChoices::Choice1}) {
        for (const MaterialBlock* block : material->GetInstanceBlocks()) {
            property.SetChoice(block->GetId(), choice);
        }
        property.EnsureConfig();
        material->GenerateSources(*property.GetConfig());
    }
    // Only that the material can be written out again counts; the bytes are dropped.
    test::MaterialBytes(*material);
    return 0;
}
