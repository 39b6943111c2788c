/*
 * Runs a test once for each of four ways of drawing. The fixture sets up the engine for the way at
 * hand, with a scene of 64 x 48 for the test to fill.
 */
#pragma once

#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/Sprites.h"

namespace morvik::test {

// Each of the ways in which a sprite or a nine-patch can reach the screen.
struct Road {
    const char* name;
    bool materials = true;
    bool batching = false;
    tilano::DeviceDrawMode mode = tilano::DeviceDrawMode::BackToFront;
};

inline const auto kAllRoads =
    ::testing::Values(Road{.name = "alone"}, Road{.name = "batched", .batching = true},
                      Road{.name = "frontToBack", .mode = tilano::DeviceDrawMode::FrontToBack},
                      Road{.name = "builtInProgram", .materials = false});

// GoogleTest builds the test's name from this, so names must be unique and without spaces or
// dashes.
inline std::string NameOfRoad(const ::testing::TestParamInfo<Road>& road) {
    return road.param.name;
}

class RoadTest : public ::testing::TestWithParam<Road> {
protected:
    RoadTest() {
        engine.Device().EnableBatching(GetParam().batching);
        engine.Device().SetDrawMode(GetParam().mode);
    }

    // Declared before the engine, so that the setting is in place when the engine is made.
    SettingsFile settings{GetParam().materials ? "" : "<EnableMaterialSystem>false</EnableMaterialSystem>"};
    GraphicsEngine engine;
    Ref<tilano::Timeline> scene = MakeScene(64, 48);
};

}
