/*
 * Wraps a texture as a glyph, so that images can stand in a line of text. The texture must not be
 * null.
 */
#include "text/glyphs/ImageGlyph.h"

namespace morvik::tilano {
namespace {

Glyph MetricsOf(const SizeI& size) {
    // Clamping avoids a wrap: 70000 becomes 65535, and a negative length 0.
    const auto clamped = [](int length) { return static_cast<uint16_t>(std::clamp(length, 0, int{UINT16_MAX})); };
    return {{clamped(size.width), clamped(size.height)}, {0, clamped(size.height)}, {0, 0}};
}

}

ImageGlyph::ImageGlyph(const Ref<Texture>& texture) : Glyph(MetricsOf(texture->GetDimensions())), m_texture(texture) {}

}
