/*
 * Paints a picture into RGBA bytes and hands it on as a texture or as PNG data. The constructor
 * runs the painter once for each pixel, row by row from the top, and does not keep it. Both
 * outputs then read the same finished bytes.
 */
#include "content/scenes/Canvas.h"

#include "content/LibraryManager.h"
#include "graphics/TextureLibrary.h"

#include <png.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string_view>

namespace morvik::content {

using namespace tilano;

float SmoothStep(float from, float to, float value) {
    // The two ends must differ, as their distance is the divisor. With `to` below `from` both
    // signs flip and the curve falls.
    const float share = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

Canvas::Canvas(SizeI size, const Painter& paint) : m_size(size) {
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            // Of 4 pixels in a row the first is asked for at 1 / 4 - 1 = -0.75 and the last at
            // 0.75.
            const Color color = paint({(2 * x + 1.0f) / size.width - 1, (2 * y + 1.0f) / size.height - 1});
            for (const float channel : {color.r, color.g, color.b, color.a}) {
                m_rgba.push_back(static_cast<uint8_t>(std::lround(255 * std::clamp(channel, 0.0f, 1.0f))));
            }
        }
    }
}

// All loaded themes share one library, so the id comes from the pixels: only equal textures have equal ids.
Ref<Texture> Canvas::ToTexture() const {
    const std::string_view bytes(reinterpret_cast<const char*>(m_rgba.data()), m_rgba.size());
    // The width counts too, since a 1x4 and a 2x2 picture can have the same bytes.
    const uint32_t id = (std::hash<std::string_view>()(bytes) + m_size.width) & INT32_MAX;
    auto& libraries = LibraryManager::Instance();
    if (const Ref<Texture> known = libraries.GetCurrentTextureLibrary().FindRef(id)) {
        return known;
    }
    const int stride = static_cast<int>(m_rgba.size()) / m_size.height;
    const auto texture =
        Texture::CreateTexture(m_size.width, m_size.height, TextureFormat::RGBA8888, m_rgba.data(), stride);
    texture->ID = id;
    texture->CalculateTransparency();
    libraries.GetCurrentTextureLibrary().Add(texture, false);
    return texture;
}

std::string Canvas::ToPng() const {
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = static_cast<png_uint_32>(m_size.width),
                    .height = static_cast<png_uint_32>(m_size.height),
                    .format = PNG_FORMAT_RGBA};
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string png(size, '\0');
    if (!png_image_write_to_memory(&image, png.data(), &size, 0, m_rgba.data(), 0, nullptr)) {
        throw std::runtime_error(image.message);
    }
    // The buffer was made for the largest possible file, and the writer has set `size` to what it
    // used.
    png.resize(size);
    return png;
}

}
