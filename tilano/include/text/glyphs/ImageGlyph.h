#pragma once

#include "core/memory/Ref.h"
#include "graphics/Texture.h"
#include "text/glyphs/Glyph.h"

namespace morvik::tilano {

// An image in a line of text. It stands on the baseline, and ends with its last reference.
class ImageGlyph final : public Glyph, private NonVirtualReferenced {
public:
    explicit ImageGlyph(const Ref<Texture>& texture);

    const Ref<Texture>& GetTexture() const { return m_texture; }

    std::uintptr_t GetBatchId() const override { return reinterpret_cast<std::uintptr_t>(m_texture.get()); }
    int32_t AddRef() const override { return NonVirtualReferenced::AddRef(); }
    int32_t Release() const override { return NonVirtualReferenced::Release(); }

private:
    const Ref<Texture> m_texture;
};

}
