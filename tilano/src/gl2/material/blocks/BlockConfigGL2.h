#pragma once

#include "material/graph/MaterialBlock.h"

#include <GLES2/gl2.h>

namespace morvik::tilano {

class ShaderProgramGL2;

// A block's record in one shader variant. It is filled when the variant's program is built.
struct BlockConfigGL2 : MaterialBlock::Config {
    using Config::Config;

    // For each output, the GLSL by which later blocks read it.
    std::vector<String> lValues;
};

// A uniform whose location is looked up only when the program is another than the last time.
class UniformGL2 {
public:
    UniformGL2() = default;
    explicit UniformGL2(const String& name) : m_name(name) {}

    GLint LocationIn(ShaderProgramGL2& program);

private:
    String m_name;
    const ShaderProgramGL2* m_program = nullptr;  // only ever compared
    GLint m_location = -1;
};

// The record of a block that hands something to the program at each draw.
struct VariableConfigGL2 : BlockConfigGL2 {
    using BlockConfigGL2::BlockConfigGL2;

    UniformGL2 uniform;
    UniformGL2 alphaUniform;  // of a texture whose alpha is a second image
    GLuint attributeSlot = 0;
};

}
