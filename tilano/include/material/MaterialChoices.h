#pragma once

#include <cstdint>

// The per-node values that decide which shader a material draws with. All of them are stored in files.

namespace morvik::tilano {

// Which input a chooser block passes on. A new node starts at Choice0.
struct ChooserChoices {
    enum Enum : uint32_t { Choice0 = 2, Choice1 = 4 };
};

// How a blender block lays its colour A over its colour B.
struct BlenderAlgorithm {
    enum Enum : uint32_t {
        None = 0,
        Atop = 1,
        Replace = 2,
        MultiplyRGB = 3,
        AddRGB = 4,
        Normal = 5,
        Screen = 6,
        Exclusion = 7,
        Multiply = 8,
        Add = 9,
    };
};

// How many bones move each vertex.
struct BoneTransformConfig {
    enum Enum : uint32_t { NoBones = 0, OneBone = 1, TwoBones = 3, ThreeBones = 5, FourBones = 7 };

    static constexpr int kMostInfluences = 4;

    // `influences` is 1 to kMostInfluences.
    static constexpr Enum ForInfluences(int influences) { return static_cast<Enum>(2 * influences - 1); }

    // 0 also for a value that is none of the above.
    static constexpr int Influences(uint32_t config) {
        return config % 2 == 1 && config <= FourBones ? static_cast<int>(config + 1) / 2 : 0;
    }
};

}
