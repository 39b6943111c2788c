/*
 * Holds the engine to a fixed set of creatable types. One test lets RegisterEngineTypes fill a
 * factory that only collects hashes, and counts them; the other two start an engine, without and
 * then with graphics, and have the global class factory make every listed name. The three lists
 * sort the names by what should come out: a neutral object in both engines, a GLES2 object once
 * there is graphics, or nothing until then. A newly registered type therefore needs a place in a
 * list and a new total.
 */
#include "tilano/EngineTypes.h"

#include "core/registry/ClassFactory.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

#include <iterator>
#include <memory>
#include <set>
#include <sstream>
#include <typeinfo>

namespace morvik::tilano {
namespace {

// AddType takes over the container: the unique_ptr deletes it once its hash is read. A hash that
// is there already returns false and leaves the set as it was, so the size counts distinct hashes.
struct NameCollector : IClassFactory {
    bool AddType(ClassContainer* container) override {
        return hashes.insert(std::unique_ptr<ClassContainer>(container)->GetHash()).second;
    }

    std::set<uint32_t> hashes;
};

// A class that is not registered is skipped, without a word, in every file that names it.
TEST(EngineTypes, areAllRegistered) {
    NameCollector collector;
    RegisterEngineTypes(collector);
    EXPECT_EQ(collector.hashes.size(), 178u);
}

// Spelt as content files have them.
using Names = std::set<std::string>;

// Splits at white space, so a literal that continues on the next line must end in a space, or two
// names become one. A name given twice counts once.
Names Words(const char* text) {
    std::istringstream words(text);
    return {std::istream_iterator<std::string>(words), {}};
}

Names NeutralOnly() {
    return Words(
        "AmbientLight AntiAliasWipeEffect ColorAdjustEffect ColorBlendEffect ColorCurveEffect Font FontTTFData "
        "GaussianBlurEffect LayerBlendEffect LinearWipeEffect LinkNode MaterialBlock_BinaryOp1Int Media MediaClip "
        "MediaEffect NinePatchInfo Null ParticleEmitter ParticleSystemInstance SharedAsset SkeletalAnimation "
        "SkeletalMeshInstance Skeleton Sound SoundClip StaticMeshInstance TransformNode");
}

Names GLES2Only() {
    return Words("Framebuffer ShaderProgramGL2");
}

Names OfBothKinds() {
    Names names = Words(
        "Timeline Camera Sprite NinePatchSprite Texture Text StaticMesh SkeletalMesh ParallelLight ParticleSystem "
        "Material MaterialConfig ShaderPolicyManager VertexData TextRenderObject SpriteRenderObject");

    for (const std::string& block :
         Words("BinaryOp1 BinaryOp2 BinaryOp212 BinaryOp221 BinaryOp3 BinaryOp313 BinaryOp331 BinaryOp4 BinaryOp414 "
               "BinaryOp441 Blender Constructor211 Constructor3111 Constructor321 Constructor41111 Constructor431 "
               "Constructor413 Constructor422 HSL Splitter4 Swizzler2 Swizzler3 Swizzler4 Texture MatrixMul3 "
               "MatrixMul4 MatrixTransform3 MatrixTransform4 MatrixConstructor3333 MatrixConstructor44444 "
               "FragmentPosition FloatToInt ShadowMap")) {
        names.insert("MaterialBlock_" + block);
    }

    const auto addTemplates = [&](const char* families, const char* types) {
        for (const std::string& family : Words(families)) {
            for (const std::string& type : Words(types)) {
                names.insert("MaterialBlock_" + family + "<" + type + ">");
            }
        }
    };
    // Nine families by eight types give 72 names, and the calls after this one add 1, 20, 4, 3 and
    // 2. With the 16 plain names and 33 blocks above, that makes 151.
    addTemplates(
        "PerVertexVariable InterpolatedGlobalValue VertexGlobalVariable FragmentGlobalVariable "
        "FragmentLocalVariable VertexLocalVariable Literal Index ArrayGlobalVariable",
        "int Real Vector2 Vector3 Vector4 Color Matrix3 Matrix4");
    addTemplates("FragmentGlobalVariable", "Texture");
    addTemplates("Chooser LinearBlend Clamp BoneTransform Negate", "Real Vector2 Vector3 Vector4");
    addTemplates("Chooser MatrixRow", "Matrix3 Matrix4");
    addTemplates("Normalize", "Vector2 Vector3 Vector4");
    addTemplates("Length", "Vector2 Vector3");
    return names;
}

enum class Made { Nothing, Neutral, GLES2 };

Made Make(const std::string& name) {
    const Ref<Referenced> made = ClassFactory::Instance().Create(NameHash(name));
    if (!made) {
        return Made::Nothing;
    }
    // typeid finds the dynamic class only through a reference to the object itself. The class name
    // within its text then tells a GLES2 class by GL2.
    const Referenced& object = *made;
    return std::string_view(typeid(object).name()).find("GL2") == std::string_view::npos ? Made::Neutral : Made::GLES2;
}

void ExpectEachMakes(const Names& names, Made expected) {
    for (const std::string& name : names) {
        EXPECT_EQ(Make(name), expected) << name;
    }
}

TEST(EngineTypes, areAllMadeByNameWithoutGraphics) {
    const test::ToolEngine engine;
    // 27 neutral names and 151 of both kinds. The two GLES2 names are left out, as this engine
    // makes nothing for them.
    ASSERT_EQ(NeutralOnly().size() + OfBothKinds().size(), 178u);

    ExpectEachMakes(NeutralOnly(), Made::Neutral);
    ExpectEachMakes(OfBothKinds(), Made::Neutral);
    ExpectEachMakes(GLES2Only(), Made::Nothing);
}

TEST(EngineTypes, areTheGLES2ClassesWhereverThereIsOne) {
    const test::GraphicsEngine engine;
    // 2 and 151: the names that must give GLES2 classes here.
    ASSERT_EQ(GLES2Only().size() + OfBothKinds().size(), 153u);

    ExpectEachMakes(NeutralOnly(), Made::Neutral);
    ExpectEachMakes(OfBothKinds(), Made::GLES2);
    ExpectEachMakes(GLES2Only(), Made::GLES2);
}

}
}
