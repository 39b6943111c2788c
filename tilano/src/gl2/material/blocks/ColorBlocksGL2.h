#pragma once

#include "gl2/material/blocks/BlockWriterGL2.h"
#include "material/blocks/ColorBlocks.h"

// The blocks that add functions and statements to the fragment shader.

namespace morvik::tilano {

void WriteGLSL(const MaterialBlock_Blender& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialBlock_HSL& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialBlock_Texture& block, BlockWriterGL2& out);
void WriteGLSL(const MaterialBlock_ShadowMap& block, BlockWriterGL2& out);

}
