#include "gl2/material/ShaderSourceBuilder.h"

#include "testing/CapturedTraces.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

TEST(ShaderSourceBuilder, printsItsSectionsInAFixedOrder) {
    ShaderSourceBuilder builder;
    builder.PushFunction(u"void", u"main");
    // The blanks around the name are trimmed, giving the prefix "Pos_". It does not reach main,
    // which was opened before the scope.
    builder.PushMaterialBlockScope(u" Pos ");
    builder.DeclareGlobalVariable(VariableQualifier::Attribute, u"vec3", u"in");
    builder.DeclareGlobalVariable(VariableQualifier::Attribute, u"vec3", u"in2");
    builder.DeclareGlobalVariable(VariableQualifier::Uniform, u"mat4", u"var", 4);
    // Opened while main is still open. With an empty body it leaves just a prototype, and after
    // PopFunction the locals go to main again.
    builder.PushFunction(u"float", u"empty");
    builder.PushFunctionParameter(ParameterQualifier::In, u"vec2", u"a");
    builder.PushFunctionParameter(ParameterQualifier::InOut, u"int", u"b");
    builder.PopFunction();
    builder.DeclareLocalVariable(u"vec4", u"local", u" = vec4(0.0)");
    builder.PopMaterialBlockScope();
    builder.PushScope();
    builder.DeclareLocalArray(u"float", u"weights", 3);
    builder.PopScope();
    builder.DeclareFunction(u"vec4 later(vec2)");
    builder.DeclareDefaultPrecisionQualifier(PrecisionQualifier::Low, u"float");
    builder.DeclareExtension(ExtensionBehavior::Warn, u"GL_X");
    builder.DeclarePragma(u"debug(on)");
    builder.PopFunction();

    EXPECT_EQ(builder.GenerateShader().ToStdString(), R"(#pragma debug(on)

#extension GL_X : warn

#ifdef GL_ES
precision lowp float;
#endif

uniform mat4 Pos_var[4];
attribute vec3 Pos_in2;
attribute vec3 Pos_in;

vec4 later(vec2);

float Pos_empty(vec2 Pos_a, inout int Pos_b);
void main()
{
    vec4 Pos_local = vec4(0.0);
    {
        float weights[3];
    }
}

)");
}

TEST(ShaderSourceBuilder, keepsANameThatIsNoIdentifierOutOfTheText) {
    const test::CapturedTraces traces;
    ShaderSourceBuilder builder;
    // The rejected name is dropped but its separator stays, so "var" becomes "_var" and no
    // "discard" reaches the shader.
    builder.PushMaterialBlockScope(u"a; discard");

    EXPECT_EQ(builder.DeclareGlobalVariable(VariableQualifier::Uniform, u"vec4", u"var"), u"_var");
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Invalid identifier"));
}

}
}
