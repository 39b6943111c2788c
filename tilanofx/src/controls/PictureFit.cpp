#include "controls/PictureFit.h"

namespace morvik::fx::controls {

using namespace tilano;

namespace {

// Files count the alignments from 1.
template <class Alignment>
void LoadAlignment(const ControlAttributes& attributes, const String& key, Alignment& alignment) {
    if (const std::optional<int> number = FindInteger(attributes, key)) {
        alignment = static_cast<Alignment>(int64_t{*number} - 1);
    }
}

}

void LoadPictureFit(const ControlAttributes& attributes, ScaleType::Enum& scaleType,
                    HorizontalAlignment::Enum& horizontal, VerticalAlignment::Enum& vertical) {
    scaleType = static_cast<ScaleType::Enum>(FindInteger(attributes, kScaleType).value_or(scaleType));
    if (FindInteger(attributes, u"Center the Image").value_or(0) != 0) {
        scaleType = ScaleType::Center;
    }
    LoadAlignment(attributes, u"Horizontal", horizontal);
    LoadAlignment(attributes, u"Vertical", vertical);
}

}
