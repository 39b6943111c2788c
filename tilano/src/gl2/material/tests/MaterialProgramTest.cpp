/*
 * Follows a material from its chosen variant to a linked program. It covers sharing through the
 * shader library, ids that collide, programs that fail to build, and the cache file that outlasts
 * a device. Some tests compare program pointers or count traces; the others draw and judge by the
 * pixels.
 */
#include "gl2/material/MaterialGL2.h"
#include "gl2/material/ShaderLibrary.h"
#include "gl2/material/tests/MaterialDrawing.h"

#include <gmock/gmock.h>

#include <random>

namespace morvik::tilano {
namespace {

using namespace graph;

class MaterialPrograms : public MaterialDrawing {
protected:
    MaterialGL2& BoundMaterial() { return static_cast<MaterialGL2&>(*property.GetMaterial()); }

    // The config names the variant, so it must be up to date before the shader is looked up.
    ShaderProgramGL2* Program() {
        property.EnsureConfig();
        return BoundMaterial().GetShader(property);
    }

    // Gives every chooser, blender and texture slot of the material a value.
    void ChooseVariant(const std::function<uint32_t()>& next) {
        const Ref<Texture> textures[] = {nullptr, MakeTexture({0}), MakeTexture({0}, true)};
        for (const MaterialBlock* block : BoundMaterial().GetInstanceBlocks()) {
            // One number decides all three settings of a block. They are set without asking for
            // the block's kind, so the property has to put up with ids that the setting does not
            // fit.
            const uint32_t pick = next();
            property.SetChoice(block->GetId(), pick % 2 ? ChooserChoices::Choice1 : ChooserChoices::Choice0);
            // Runs from 1 up to and including Add.
            property.SetBlenderAlgorithm(block->GetId(), BlenderAlgorithm::Enum(1 + pick % BlenderAlgorithm::Add));
            property.SetTexture(block->GetId(), textures[pick % std::size(textures)]);
        }
        property.SetBlendMode(next() % 2 ? BlendMode::Add : BlendMode::Normal);
    }
};

TEST_F(MaterialPrograms, everyBuiltInMaterialLinksInAllKindsOfVariants) {
    using namespace materials;
    // Has the default seed, so a failing variant comes up again in the next run.
    std::mt19937 random;
    for (const uint32_t id : {kTexture, kTextureAntiAliased, kDropShadow, kSolid, kSolidAntiAliased, kTextImage, kText,
                              kTextUnderline, kBackFaceLighting, kMask, kPost, kMip, kGaussianBlurMip}) {
        Use(id);
        for (int variant = 0; variant < 40; ++variant) {
            // The first two variants give the blocks uniform picks: 0 means first choice and no
            // texture, 1 means second choice and a straight texture. The other 38 are mixed.
            ChooseVariant([&] { return variant < 2 ? variant : random(); });
            ASSERT_TRUE(Program()) << testing::PrintToString(traces.Texts(TraceLevel::Error));
        }
    }
}

TEST_F(MaterialPrograms, materialsOfTheSameTextShareOne) {
    UseSolid({1, 1, 1, 1});
    const ShaderProgramGL2* solid = Program();

    Use(materials::kTexture);
    // Without its texture stage this material generates the same text as the solid one, and so the
    // same id.
    property.SetEnabled(switches::kTexture, false);

    EXPECT_EQ(Program(), solid);
}

TEST_F(MaterialPrograms, anotherProgramUnderTheSameIdIsNotTakenForOurs) {
    UseSolid({1, 0, 0, 1});
    property.EnsureConfig();
    const auto sources = BoundMaterial().GenerateSources(*property.GetConfig());
    const auto other = MakeRef<ShaderProgramGL2>();
    // Plants a program under the id that our texts will get. It must be in the library before the
    // first draw looks there. If the id alone decided, the quad would collapse into a point and no
    // red would appear.
    other->ID = ShaderProgramGL2::GenerateID(sources->vertex, sources->fragment);
    other->SetSource(ShaderType::Vertex, u"void main() { gl_Position = vec4(0.0); }");
    other->SetSource(ShaderType::Fragment, u"void main() { gl_FragColor = vec4(0.0); }");
    ASSERT_TRUE(ShaderLibrary::Instance().Add(other, true));

    EXPECT_TRUE(Draws(0xff0000ff));
}

TEST_F(MaterialPrograms, withoutAProgramTheScopeSaysSoAndTheNextDrawIsUnharmed) {
    EXPECT_FALSE(DrawQuad(property));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Rendering without a material"));

    const auto white = Literal(Color{1, 1, 1, 1});
    // GLSL has cross only for vec3, so this vec4 version is generated but fails to compile.
    property.SetMaterial(test::MakeMaterial(white.DoBinaryOp(BinaryOperation::Cross, white)));
    EXPECT_FALSE(DrawQuad(property));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "gl_FragColor = cross("));

    // A good draw after two failed ones shows that they left the device usable.
    UseSolid({0, 1, 0, 1});
    EXPECT_TRUE(Draws(0x00ff00ff));
}

TEST_F(MaterialPrograms, anAttributeWithoutAStreamIsNotRead) {
    UseSolid({1, 1, 1, 1});
    property.SetEnabled(switches::kLighting, true);  // which wants normals
    property.SetEnabled(switches::kSpecular, false);

    // No normals are set, so BindAttribute disables the slot and GL uses the slot's constant value
    // instead of reading memory.
    EXPECT_TRUE(Draws(0xffffffff));
}

TEST_F(MaterialPrograms, aVariantThatNeverSettlesIsStillDrawn) {
    const auto texel = Sample(u"Texel", *TextureSlot(blocks::kDiffuseMap), InterpolatedUV());
    // Both inputs of the switch give opaque red, so the pixel is the same whichever one the drawn
    // variant ends up with.
    property.SetMaterial(test::MakeMaterial(Switch(switches::kOpacityPremultiply, Literal(Color{1, 0, 0, 1}), texel)));
    property.SetTexture(blocks::kDiffuseMap, MakeTexture({0xff0000ff}, true));

    EXPECT_TRUE(Draws(0xff0000ff));
}

TEST_F(MaterialPrograms, aSharedCopyDrawsAsItsSource) {
    UseTexture(MakeTexture({0x00800080}, true));
    const test::Picture original = Draw();
    MaterialProperty shared(property, MaterialPropertyMode::Shared);
    // From here on the copy has to manage without its source, whose material and texture are
    // reset.
    property.Reset();

    EXPECT_TRUE(engine.Draw([&] { DrawQuad(shared); }).Matches(original));
}

TEST_F(MaterialPrograms, aNormalIsTurnedByItsBoneAndNotMoved) {
    const auto spaces = MaterialBlock_ArrayGlobalVariable<Matrix4>::CreateInstance(u"Bones");
    spaces->ProgramType = ShaderProgramType::Vertex;
    spaces->ElementCount = 2;
    const auto skin = MaterialBlock_BoneTransform<Vector3>::CreateInstance(u"Skin");
    for (MaterialInput* input : skin->GetInputs()) {
        // The value 1 serves as both index and weight, so the second bone applies in full. The
        // inputs differ in type, hence the unchecked connection.
        input->UnsafeConnect(&Literal(1.0f).GetOutput());
    }
    skin->Value_In.Connect(Literal(Vector3{1, 1, 1}));
    skin->BoneSpaces.Connect(spaces->Variable_Out);
    property.SetMaterial(test::MakeMaterial(Homogeneous(Interpolated(u"Normal", Vector3Expression(skin->Value_Out)))));

    const Matrix4 bones[] = {Matrix4(), Matrix4::Scale({0.25f, 0.5f, 0}) * Matrix4::Translation({1, 1, 1})};
    property.SetArrayParameter<Matrix4>(spaces->GetId(), Binary(bones, sizeof bones));
    property.SetBoneTransform(skin->GetId(), BoneTransformConfig::OneBone);

    // The scale alone turns (1, 1, 1) into (0.25, 0.5, 0). The first bone would leave it white,
    // and a translation that got through would make it brighter.
    EXPECT_TRUE(Draws(0x408000ff));
}

TEST_F(MaterialPrograms, theNextDeviceFindsThemInTheCacheFile) {
    UseSolid({0, 0, 1, 1});
    Draw();
    ASSERT_EQ(traces.Count("Shader not found in cache"), 1u);

    engine.RestartDevice();

    EXPECT_TRUE(Draws(0x0000ffff));
    // Still one miss, so the second device took the program from the file and did not build it.
    EXPECT_EQ(traces.Count("Shader not found in cache"), 1u);
}

TEST_F(MaterialPrograms, theyAreBuiltAgainWhenTheCacheFileIsDamaged) {
    UseSolid({0, 0, 1, 1});
    Draw();
    // Stopped first, so that the file is complete and no longer in use when it is cut in half.
    engine.StopDevice();
    const auto file = cacheFolder.Path() / "morvikshadercache";
    std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);

    engine.StartDevice();

    EXPECT_TRUE(Draws(0x0000ffff));
    // The second miss shows that the cut file did not supply the program, and the blue pixel that
    // a new one was built.
    EXPECT_EQ(traces.Count("Shader not found in cache"), 2u);
}

}
}
