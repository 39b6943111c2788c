#pragma once

#include "core/math/Vector3.h"
#include "core/math/Vector4.h"

#include <cstdint>
#include <span>

namespace morvik::tilano {

// A view of one emitter's particles in one instance. They live in a ring of slots, the oldest first.
// All zero, it is a ring that has not started.
struct ParticleRing {
    struct State {
        RealFloat spawnTime;    // that has passed and has not been spent on a particle yet
        uint32_t activeOffset;  // the slot of the oldest
        uint32_t activeSeed;    // from which the next one's seed comes
        uint32_t spawnCount;    // of those that are alive
    };

    struct Lifetime {
        RealFloat age;  // from 0 to 1
        RealFloat ageRate;
    };

    // The slot of the particle that has `older` live ones before it.
    size_t Slot(size_t older) const { return (state.activeOffset + older) % seeds.size(); }

    State& state;

    // One entry a slot.
    std::span<Lifetime> lifetimes;
    std::span<uint32_t> seeds;
    std::span<Vector3> positions;
    std::span<Vector4> colors;  // empty when all particles have the same
    std::span<Vector3> scales;  // likewise
};

}
