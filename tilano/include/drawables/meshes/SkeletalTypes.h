#pragma once

#include "core/math/Quaternion.h"
#include "core/text/StringEncoded.h"

#include <span>

namespace morvik::tilano::SkeletalTypes {

struct BoneInfo {
    uint32_t index = 0;
    uint32_t parentIndex = 0;  // a place in the list of bones; means nothing for the first, which is the root
    String name;
};

// How a bone stands against its bind pose, in its own frame. A new one leaves it there. Stored as it is.
struct BoneTransformation {
    Quaternion rotation;
    Vector3 translation;

    bool operator==(const BoneTransformation&) const = default;
};
static_assert(sizeof(BoneTransformation) == 28);

// One transformation for each bone, in the skeleton's order.
using Pose = std::span<BoneTransformation>;
using ConstPose = std::span<const BoneTransformation>;

}
