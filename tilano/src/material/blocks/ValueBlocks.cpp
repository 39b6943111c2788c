/*
 * Writes the value of a literal as text for a description: components as numbers, matrices only by
 * the name of their type.
 */
#include "material/blocks/ValueBlocks.h"

#include "core/math/SaturatingCast.h"

namespace morvik::tilano {

String FormatBlockLiteral(int value) {
    return Format(u"%d", value);
}

String FormatBlockLiteral(RealFloat value) {
    return Format(u"%d", SaturatingCast<uint32_t>(value));
}

String FormatBlockLiteral(const Matrix3&) {
    return u"mat3";
}

String FormatBlockLiteral(const Matrix4&) {
    return u"mat4";
}

String FormatBlockLiteral(std::span<const RealFloat> components) {
    String text;
    for (const RealFloat component : components) {
        // The text is empty only before the first component, so 1 and 0.5 give "1.0,0.5", and an
        // empty span gives an empty text.
        text += Format(text.empty() ? u"%.1f" : u",%.1f", component);
    }
    return text;
}

}
