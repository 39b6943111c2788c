/*
 * Generates a vertex shader function that adds up a value as transformed by each of its bones.
 * Write opens the function, has OutputTransform append the statements of one bone at a time, and
 * returns the name to call. Matrices, indices and weights are pasted into the body, so their GLSL
 * must be visible at global scope.
 */
#include "gl2/material/blocks/BoneTransformGL2.h"

namespace morvik::tilano {

String BoneTransformVertexShaderFunc::Write(ShaderSourceBuilder& vertex, const String& blockName) const {
    const String type = isPosition ? u"vec4" : u"vec3";
    const String name = vertex.PushFunction(type, blockName + u"_BoneTransform");
    vertex.PushFunctionParameter(ParameterQualifier::In, type, u"value_in");
    vertex.PushStatement(isPosition ? u"vec4 value = vec4(0,0,0,0);" : u"vec3 value = vec3(0,0,0);");
    for (int bone = 0; bone < influences; ++bone) {
        OutputTransform(vertex, bone);
    }
    vertex.PushStatement(isPosition ? u"return vec4(value.xyz, 1);" : u"return value;");
    vertex.PopFunction();
    return name;
}

void BoneTransformVertexShaderFunc::OutputTransform(ShaderSourceBuilder& vertex, int bone) const {
    constexpr const char16_t* kComponents[] = {u".x", u".y", u".z", u".w"};
    // Bone 2 has its index and weight in .z; a single bone's index takes no subscript.
    const char16_t* component = influences == 1 ? u"" : kComponents[bone];

    String matrix = Format(u"%s[ int(%s%s) ]", boneSpaces, indices, component);
    // The upper 3x3 part leaves out the translation, which is in the fourth column.
    if (!isPosition) {
        const String whole = Format(u"boneRotXForm%dSrc", bone);
        vertex.PushStatement(Format(u"mat4 %s = %s;", whole, matrix));
        matrix = Format(u"boneRotXForm%d", bone);
        vertex.PushStatement(Format(u"mat3 %s = mat3(%s[0].xyz, %s[1].xyz, %s[2].xyz);", matrix, whole, whole, whole));
    }
    vertex.PushStatement(influences == 1
                             ? Format(u"value = value + (%s * value_in);", matrix)
                             : Format(u"value = value + %s%s * (%s * value_in);", weights, component, matrix));
}

}
