/*
 * Maps a value type, described by a component type and a component count, to its GLSL name, its
 * literal and the matching glUniform call. All three choose by the same count, so a new size has
 * to be added to each of them.
 */
#include "gl2/material/VarTypeGL2.h"

namespace morvik::tilano {
namespace {

constexpr GLint kMatrix3Size = kComponentCount<Matrix3>;
constexpr GLint kMatrix4Size = kComponentCount<Matrix4>;

}

String VarTypeGL2::ShaderTypeName() const {
    switch (PerVertexSize) {
        case 1:
            return PerVertexType == GL_INT ? u"int" : u"float";
        case kMatrix3Size:
            return u"mat3";
        case kMatrix4Size:
            return u"mat4";
        default:
            return Format(u"vec%d", PerVertexSize);
    }
}

String VarTypeGL2::ToLiteral(int value) {
    return Format(u"%d", value);
}

// A second blank parts the columns of a matrix.
String VarTypeGL2::RealsToLiteral(std::span<const RealFloat> components) const {
    // For a mat3 the wider gap comes before components 3 and 6. Vectors have at most four
    // components, so their index never reaches a multiple of 4. At least one component is
    // required.
    const size_t columnSize = PerVertexSize == kMatrix3Size ? 3 : 4;
    String list = Format(u"%f", components[0]);
    for (size_t i = 1; i < components.size(); ++i) {
        list += Format(i % columnSize == 0 ? u",  %f" : u", %f", components[i]);
    }
    // A single value stays a bare number; two become "vec2(a, b)".
    return components.size() == 1 ? list : Format(u"%s(%s)", ShaderTypeName(), list);
}

// The count is in array elements, not floats: two vec3 values are passed as 2 and read six floats.
// A size without a case uploads nothing.
void VarTypeGL2::Upload(GLint location, GLsizei count, const void* values) const {
    if (PerVertexType == GL_INT) {
        return glUniform1iv(location, count, static_cast<const GLint*>(values));
    }
    const auto* reals = static_cast<const GLfloat*>(values);
    switch (PerVertexSize) {
        case 1:
            return glUniform1fv(location, count, reals);
        case 2:
            return glUniform2fv(location, count, reals);
        case 3:
            return glUniform3fv(location, count, reals);
        case 4:
            return glUniform4fv(location, count, reals);
        case kMatrix3Size:
            // GLES2 accepts only GL_FALSE for transposing, so matrices must already lie in memory
            // column by column.
            return glUniformMatrix3fv(location, count, GL_FALSE, reals);
        case kMatrix4Size:
            return glUniformMatrix4fv(location, count, GL_FALSE, reals);
    }
}

}
