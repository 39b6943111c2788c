#pragma once

#include "gl2/text/TextQuad.h"
#include "gl2/text/TextVertexBuffers.h"
#include "text/Text.h"

#include <optional>

namespace morvik::tilano {

// Draws a text's last layout: the whole shadow, and then batch by batch the glyphs with their lines, or the images.
// The vertices are made for each draw, and glyphs then go through the device's text batcher; a long text may keep them
// in vertex buffers instead. Without the material system it draws through its shader policy. Render thread.
class TextGL2 final : public Text {
    MORVIK_NODE_VARIANT(TextGL2, Text)

public:
    // For an embedding host: lets texts beyond Text::GetVBufferThreshold use vertex buffers, from their next layout on.
    static inline bool s_isVBOEnabled = false;

    static bool StaticInit(GraphicsDeviceGL2& device);
    static void StaticShutdown();

    void DrawSetup(GraphicsDevice& device) override;
    void Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) override;

protected:
    void InternalDrawSetup(GraphicsDevice& device, DrawParams& params) override;
    void PostLayout() override;

private:
    static inline bool s_isTextBatchingEnabled = true;

    static bool IsBatched(const DrawParams& params);
    bool IsWiped() const;

    void DrawRenderObject(GraphicsDevice& device, const DrawParams& params);
    void PrepareMaterials(const DrawParams& params);
    void DrawHardShadow(GraphicsDeviceGL2& device, const DrawParams& params);
    void DrawSoftShadow(GraphicsDeviceGL2& device, const DrawParams& params);
    void DrawFontBatch(GraphicsDeviceGL2& device, const DrawParams& params, size_t index, bool shadow);
    void DrawImageBatch(GraphicsDeviceGL2& device, const GlyphBatch& batch);

    void DrawUnbatched(GraphicsDeviceGL2& device, MaterialProperty& material, const TextVertexList& vertices) const;
    void DrawFontBatchTransformed(GraphicsDeviceGL2& device, const DrawParams& params, const GlyphBatch& batch,
                                  bool shadow);
    void DrawLineBatchTransformed(GraphicsDeviceGL2& device, const GlyphBatch& batch, bool shadow);
    void DrawImageBatchTransformed(GraphicsDeviceGL2& device, const GlyphBatch& batch);

    // Appends a quad of each glyph, as its shadow if need be, and highlighted while the device is.
    void AppendQuads(const GraphicsDevice& device, const GlyphBatch& batch, TextQuad::Maker makeQuad, bool shadow,
                     TextVertexList& vertices) const;

    bool m_wantsBuffers = false;
    std::optional<TextVertexBuffers> m_buffers;  // made by the first draw set-up that wants them
};

}
