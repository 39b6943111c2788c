/*
 * Reads a picture's scale type and alignments from scene attributes, over the values that the
 * caller passes in.
 */
#include "controls/PictureFit.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

// Files count the alignments from 1.
void LoadAlignment(const ControlAttributes& attributes, const String& key, RealFloat& alignment) {
    if (const std::optional<RealFloat> number = FindReal(attributes, key)) {
        // An alignment of 1 in the file becomes 0 here, and 3 becomes 2.
        alignment = *number - 1;
    }
}

}

void LoadPictureFit(const ControlAttributes& attributes, ScaleType::Enum& scaleType, RealFloat& horizontal,
                    RealFloat& vertical) {
    scaleType = static_cast<ScaleType::Enum>(FindInteger(attributes, kScaleType).value_or(scaleType));
    // Read after the scale type, so that a nonzero flag wins over it.
    if (FindInteger(attributes, u"Center the Image").value_or(0) != 0) {
        scaleType = ScaleType::Center;
    }
    LoadAlignment(attributes, u"Horizontal", horizontal);
    LoadAlignment(attributes, kVertical, vertical);
}

}
