// Any bytes as a scene file: they load, play and save, or are refused.

#include "testing/CapturedTraces.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/ToolEngine.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace morvik;
    const test::CapturedTraces quiet;
    [[maybe_unused]] static const auto* const engine = new test::ToolEngine;
    test::LoadAndPlay({reinterpret_cast<const char*>(data), size});
    return 0;
}
