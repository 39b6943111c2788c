#pragma once

#include "core/text/StringEncoded.h"
#include "material/graph/MaterialValue.h"

#include <GLES2/gl2.h>

#include <span>

namespace morvik::tilano {

// What GL knows a material's value type as.
struct VarTypeGL2 {
    template <typename T>
    static constexpr VarTypeGL2 Of() {
        return {kComponentCount<T>, std::is_same_v<T, int> ? GLenum(GL_INT) : GLenum(GL_FLOAT)};
    }

    String ShaderTypeName() const;

    // The GLSL for a constant.
    static String ToLiteral(int value);
    template <typename T>
    static String ToLiteral(const T& value) {
        return Of<T>().RealsToLiteral(Components(value));
    }

    // Sets a uniform of the current program to `count` packed values.
    void Upload(GLint location, GLsizei count, const void* values) const;

    GLint PerVertexSize;   // the number of components: 9 and 16 are the matrices
    GLenum PerVertexType;  // the type of each

private:
    String RealsToLiteral(std::span<const RealFloat> components) const;
};

}
