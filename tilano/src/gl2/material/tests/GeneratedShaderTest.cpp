// A program's id is the hash of its texts, so these decide whether the programs of a cache file are found.

#include "content/LibraryManager.h"
#include "gl2/material/MaterialGL2.h"
#include "gl2/material/MaterialTypesGL2.h"
#include "material/MaterialLibrary.h"
#include "material/blocks/BlockCatalog.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Materials.h"
#include "testing/engine/SettingsFile.h"
#include "testing/engine/ToolEngine.h"

#include <gmock/gmock.h>

namespace morvik::tilano {
namespace {

using namespace graph;
using testing::HasSubstr;

// Generates the texts of a property's current variant without compiling or drawing them. Generate
// leaves them in vertex and fragment, where a test compares them as plain strings.
class GeneratedShader : public testing::Test {
protected:
    // Generate casts the material to MaterialGL2, so the GL classes must be registered before a
    // test creates its first material or block.
    GeneratedShader() { RegisterMaterialTypesGL2(ClassFactory::Instance()); }

    // The library lives only as long as this call; afterwards the material is reached through the
    // property. With the standard stages off, a test switches on just what it examines.
    void BindBuiltIn(uint32_t id) {
        MaterialLibrary library;
        library.InitializeDefaultMaterials();
        property.SetMaterial(library.FindRef(id));
        test::SwitchStandardStagesOff(property);
    }

    // EnsureConfig has to come first, because the config is dereferenced in the next statement. A
    // refusal empties both strings, so no text of an earlier call can be mistaken for the new one.
    bool Generate() {
        property.EnsureConfig();
        const auto sources = static_cast<MaterialGL2*>(property.GetMaterial())->GenerateSources(*property.GetConfig());
        vertex = sources ? sources->vertex.ToStdString() : "";
        fragment = sources ? sources->fragment.ToStdString() : "";
        return sources.has_value();
    }

    // The GLSL for an output of any type.
    std::string TextOf(MaterialOutput& output) {
        const auto color = MaterialBlock_FragmentLocalVariable<Vector4>::CreateInstance(u"Result");
        color->Initializer_In.UnsafeConnect(&output);
        property.Reset();
        property.SetMaterial(test::MakeMaterial(color->Value_Out));
        Generate();
        const std::string head = "Result_local = ";
        const size_t start = fragment.find(head) + head.size();
        return fragment.substr(start, fragment.find(';', start) - start);
    }

    // Declared first and so destroyed last, after the property that uses it.
    test::ToolEngine engine;
    test::CapturedTraces traces;
    MaterialProperty property;
    std::string vertex;
    std::string fragment;
};

// Opacity is the one stage switched on here. It accounts for the uniform Opacity_var and for the
// product in the alpha of the last statement.
TEST_F(GeneratedShader, ofAFadingSpriteHoldsNothingOfTheStagesThatAreOff) {
    BindBuiltIn(materials::kTexture);
    property.SetEnabled(switches::kOpacity, true);
    Generate();

    // A declared name is the block's name with a suffix: WriteAttribute asks for "in", uniforms
    // and varyings for "var". UV_var has to read the same in both texts, or the stages would not
    // link.
    EXPECT_EQ(vertex, R"(uniform mat4 WorldToView_var;
attribute vec2 UV0_in_in;
varying vec2 UV_var;
attribute vec3 Position_in_in;

void main()
{
    vec4 NDCPosition_local = (WorldToView_var * vec4(Position_in_in, 1.000000));
    UV_var = UV0_in_in;
    gl_Position = NDCPosition_local;
}

)");
    EXPECT_EQ(fragment, R"(#ifdef GL_ES
precision mediump float;
#endif

uniform float Opacity_var;
uniform sampler2D DiffuseMap_var;
varying vec2 UV_var;

vec4 DiffuseMap_sampleTexture(vec2 DiffuseMap_uv)
{
    vec4 DiffuseMap_color = texture2D(DiffuseMap_var, DiffuseMap_uv);
    return DiffuseMap_color;
}

void main()
{
    vec4 Texture_color = DiffuseMap_sampleTexture(UV_var);
    gl_FragColor = vec4(Texture_color.rgb, (Texture_color.a * Opacity_var));
}

)");
}

TEST_F(GeneratedShader, ofAnOverlayAndAHighlight) {
    BindBuiltIn(materials::kSolid);
    property.SetEnabled(switches::kColorOverlay, true);
    property.SetEnabled(switches::kHighlight, true);
    property.SetBlenderAlgorithm(blocks::kApplyColorOverlay, BlenderAlgorithm::Exclusion);
    Generate();

    // The exclusion function multiplies the overlay by its alpha before blending, while the
    // highlight's colour is used as it comes. An overlay channel of 1 at alpha 0.5 over 0.25 gives
    // 0.5 * 0.75 + 0.25 * 0.5 = 0.5. Both functions keep the alpha of what lies below. Where a raw
    // string is split, the two halves join without a line break.
    EXPECT_EQ(fragment, R"(#ifdef GL_ES
precision mediump float;
#endif

uniform vec4 ColorOverlay_var;
uniform vec4 DiffuseColor_var;
uniform vec4 Highlight_var;

vec4 ApplyColorOverlay_Exclusion(vec4 ApplyColorOverlay_a, vec4 ApplyColorOverlay_b)
{
    vec4 ApplyColorOverlay_blend = ApplyColorOverlay_a * ApplyColorOverlay_a.a;
    vec4 ApplyColorOverlay_color = ApplyColorOverlay_blend * (1.0 - ApplyColorOverlay_b) + )"
                        R"(ApplyColorOverlay_b * (1.0 - ApplyColorOverlay_blend);
    return vec4(ApplyColorOverlay_color.rgb, ApplyColorOverlay_b.a);
}

vec4 ApplyHighlight_atop(vec4 ApplyHighlight_a, vec4 ApplyHighlight_b)
{
    return vec4(ApplyHighlight_a.rgb * ApplyHighlight_b.a + (1.0 - ApplyHighlight_a.a) * ApplyHighlight_b.rgb, )"
                        R"(ApplyHighlight_b.a);
}

void main()
{
    vec4 ApplyColorOverlay_color = ApplyColorOverlay_Exclusion(ColorOverlay_var, DiffuseColor_var);
    vec4 ApplyHighlight_color;
    ApplyHighlight_color = ApplyHighlight_atop(Highlight_var, ApplyColorOverlay_color);
    gl_FragColor = ApplyHighlight_color;
}

)");
}

TEST_F(GeneratedShader, ofASkinnedVertexReadsOnlyTheInputsOfItsNumberOfBones) {
    const auto spaces = MaterialBlock_ArrayGlobalVariable<Matrix4>::CreateInstance(u"B");
    spaces->ProgramType = ShaderProgramType::Vertex;
    spaces->ElementCount = 24;
    const auto skin = MaterialBlock_BoneTransform<Vector4>::CreateInstance(u"Skin");
    // Gives each input a connection first, and the ones that two bones need are replaced below.
    // The name Unused must then be missing from the text, which shows that the other inputs are
    // not read.
    for (const auto unused = PerVertex<Vector4>(u"Unused"); MaterialInput * input : skin->GetInputs()) {
        input->UnsafeConnect(&unused.GetOutput());
    }
    skin->Value_In.Connect(PerVertex<Vector4>(u"P"));
    skin->BoneSpaces.Connect(spaces->Variable_Out);
    skin->BoneIndices2.Connect(PerVertex<Vector2>(u"I"));
    skin->BoneWeights2.Connect(PerVertex<Vector2>(u"W"));
    property.SetMaterial(test::MakeMaterial(skin->Value_Out, Literal(Color())));

    property.SetBoneTransform(skin->GetId(), BoneTransformConfig::TwoBones);
    Generate();
    // The sum has one line per bone, with x and y picking the index and the weight. The w is set
    // to 1 at the end, whatever the weights add up to.
    EXPECT_EQ(vertex, R"(uniform mat4 B_var[24];
attribute vec2 I_in;
attribute vec2 W_in;
attribute vec4 P_in;

vec4 Skin_BoneTransform(vec4 value_in)
{
    vec4 value = vec4(0,0,0,0);
    value = value + W_in.x * (B_var[ int(I_in.x) ] * value_in);
    value = value + W_in.y * (B_var[ int(I_in.y) ] * value_in);
    return vec4(value.xyz, 1);
}

void main()
{
    gl_Position = Skin_BoneTransform(P_in);
}

)");

    // With this value no bone function is written, and the position passes through unchanged.
    property.SetBoneTransform(skin->GetId(), BoneTransformConfig::Enum{6});
    Generate();
    EXPECT_THAT(vertex, HasSubstr("gl_Position = P_in;"));
}

TEST_F(GeneratedShader, holdsNothingOfBlocksWhoseFlagsWereCleared) {
    BindBuiltIn(materials::kTexture);
    property.EnsureConfig();
    // Clears the flags in the bytes of the config after it has settled. The second EnsureConfig,
    // inside Generate, must find nothing changed and leave them cleared.
    property.GetMaterial()->Color_In.GetPeerParent()->ClearEnabledFlags(property.GetConfig()->GetBytes());
    Generate();

    EXPECT_THAT(fragment, testing::Not(HasSubstr("DiffuseMap")));
}

TEST_F(GeneratedShader, formsExpressions) {
    using enum SwizzlerChannelConfig::Enum;
    const auto x = FragmentUniform<RealFloat>(u"x");
    const auto v = FragmentUniform<Vector3>(u"v");

    // Integers are written without a decimal point, floats with six decimals.
    EXPECT_EQ(TextOf(Literal(7)), "7");
    EXPECT_EQ(TextOf(Literal(Vector2{0.25f, 1})), "vec2(0.250000, 1.000000)");
    EXPECT_EQ(TextOf(Literal(Matrix3())),
              "mat3(1.000000, 0.000000, 0.000000,  0.000000, 1.000000, 0.000000,  0.000000, 0.000000, 1.000000)");
    EXPECT_EQ(TextOf(-x), "(-x_var)");
    // The space matters: without it the two signs would form the decrement operator of GLSL.
    EXPECT_EQ(TextOf(-Literal(-0.5f)), "(- -0.500000)");
    EXPECT_EQ(TextOf(v * x - v), "((v_var * x_var) - v_var)");
    EXPECT_EQ(TextOf(x.DoBinaryOp(BinaryOperation::Step, v.Dot(v))), "step(x_var, dot(v_var, v_var))");
    // The left operand leaves no trace in the text, not even its name.
    EXPECT_EQ(TextOf(x.DoBinaryOp(BinaryOperation::ChooseRight, v.z())), "v_var.z");
    EXPECT_EQ(TextOf(v.DoSwizzle(Z, X, Y)), "v_var.zxy");
    EXPECT_EQ(TextOf(Join(x, v.Normalize())), "vec4(x_var, normalize(v_var))");

    const auto clamp = MaterialBlock_Clamp<RealFloat>::CreateInstance(u"Clamp");
    clamp->Min_In.Connect(v.x());
    clamp->Max_In.Connect(v.y());
    clamp->Value_In.Connect(x);
    // GLSL wants the value first and then the two limits, whatever order the inputs were connected
    // in.
    EXPECT_EQ(TextOf(clamp->Result_Out), "clamp(x_var, v_var.x, v_var.y)");

    const auto splitter = MaterialBlock_Splitter4::CreateInstance(u"Splitter");
    splitter->Vector4_In.Connect(FragmentUniform<Vector4>(u"c"));
    // The splitter names its channels r, g, b and a, whereas the swizzles above use x, y and z.
    // The two spellings mean the same to GLSL but give different texts.
    EXPECT_EQ(TextOf(splitter->Channel0_Out), "c_var.r");
    EXPECT_EQ(TextOf(splitter->Channel1_Out), "c_var.g");
    EXPECT_EQ(TextOf(splitter->Channel2_Out), "c_var.b");
    EXPECT_EQ(TextOf(splitter->Channel3_Out), "c_var.a");
}

TEST_F(GeneratedShader, isRefusedWithOneTraceForABlockThatHasNoGLSL) {
    const auto sum = MaterialBlock_FragmentLocalVariable<Vector4>::CreateInstance(u"Sum");
    // The sum is an integer and the input a Vector4, hence the unchecked connection.
    sum->Initializer_In.UnsafeConnect(&(Literal(1) + Literal(2)).GetOutput());
    property.SetMaterial(test::MakeMaterial(sum->Value_Out));

    EXPECT_FALSE(Generate());
    // ElementsAre admits exactly one error, so a second trace for the same block would fail the
    // test.
    EXPECT_THAT(traces.Texts(TraceLevel::Error), testing::ElementsAre(HasSubstr("MaterialBlock_BinaryOp1Int")));
}

TEST_F(GeneratedShader, isRefusedForAGraphThatDoublesItsTextWithEveryBlock) {
    Vector4Expression sum = FragmentUniform<Vector4>(u"v");
    // An operand's text is copied wherever it is used, so "v_var" with 5 characters becomes
    // "(v_var + v_var)" with 15, then 35. After 64 rounds there would be 2^64 copies, so the
    // generator has to give up on the way and not after building the text.
    for (int i = 0; i < 64; ++i) {
        sum = sum + sum;
    }
    property.SetMaterial(test::MakeMaterial(sum));

    EXPECT_FALSE(Generate());
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "too long"));
}

TEST_F(GeneratedShader, isRefusedWhenLongExpressionsAddUp) {
    Vector4Expression sum = FragmentUniform<Vector4>(u"v");
    Vector4Expression longest = sum;
    // Ten doublings give 10 * 2^10 - 5 = 10235 characters.
    for (int i = 0; i < 10; ++i) {
        longest = longest + longest;
    }
    for (int i = 0; i < 128; ++i) {
        // Each sum goes into a local, so the next one repeats just its name and no expression
        // grows much beyond the 10235 characters. The 128 statements together still exceed 1.3
        // million, which trips the limit for the shader as a whole.
        sum = (sum + longest).AsFragmentLocalVariable(Format(u"Sum%d", i));
    }
    property.SetMaterial(test::MakeMaterial(sum));

    EXPECT_FALSE(Generate());
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "the shader is too long"));
}

// Visitor for the block catalog, which calls Visit with one block class after another. The
// implementation is asked of a clone, so a class counts only if its copies have GLSL too.
struct ClassCounter {
    template <typename Block>
    void Visit() {
        const auto block = Block::CreateInstance(u"Name");
        EXPECT_EQ(block->GetSerializeType(), Block::s_ClassNameHash);
        EXPECT_TRUE(block->IsType(Block::s_ClassNameHash));
        withGLSL += Ref<MaterialBlock>(block->Clone())->GetImpl() != nullptr;
    }

    int withGLSL = 0;
};

TEST_F(GeneratedShader, comesFromClassesThatAreSavedAsTheNeutralOnes) {
    ClassCounter counter;
    BlockCatalog<ClassCounter>::Visit(counter);
    // Adding a class with GLSL to the catalog, or removing one, changes this number.
    EXPECT_EQ(counter.withGLSL, 135);

    const auto literal = MaterialBlock_Literal<RealFloat>::CreateInstance(u"Name");
    // The type at run time is that of the GL class, while the loop above found the neutral hash
    // for saving. GetType is specific to the argument, Real, but ClassName keeps the placeholder
    // T.
    EXPECT_EQ(literal->GetType(), NameHash("MaterialBlock_LiteralGL2<Real>"));
    EXPECT_EQ(literal->ClassName(), u"MaterialBlock_LiteralGL2<T>");
}

// Does without the fixture, whose engine would already be running before the settings file exists.
// Here the file is written first and the engine is started after it.
TEST(FragmentPrecision, comesFromTheSettingInAnyCase) {
    const test::SettingsFile settings("<FragmentShaderPrecisionQualifier>HIGH</FragmentShaderPrecisionQualifier>");
    const test::ToolEngine engine;

    EXPECT_EQ(GetFragmentShaderDefaultPrecisionQualitfier(), PrecisionQualifier::High);
}

}
}
