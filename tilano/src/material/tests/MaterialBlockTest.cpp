/*
 * Checks material blocks: the names and port IDs under which they are registered, and whether
 * their settings survive cloning, saving and loading. The helpers of the fixture make a block from
 * its class name, or pass one through serialized content into a new block of the same type. Port
 * IDs are hashes of names, so expected names are hashed and then compared in order.
 */
#include "material/blocks/BlockCatalog.h"

#include "material/graph/MaterialBlockExpression.h"
#include "testing/engine/Content.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

#include <set>

namespace morvik::tilano {
namespace {

class MaterialBlocks : public testing::Test {
protected:
    static Ref<MaterialBlock> Create(std::string_view name) {
        return ClassFactory::Instance().Create<MaterialBlock>(NameHash(name));
    }

    // Gives null when loading fails, which the test of an oversized array relies on. The result of
    // Save is not looked at.
    static Ref<MaterialBlock> SavedAndLoaded(const MaterialBlock& block) {
        const auto in = test::MakeContent([&](Serializer& out) { block.Save(out); });
        const auto loaded = ClassFactory::Instance().Create<MaterialBlock>(block.GetSerializeType());
        return loaded->Load(*in) ? loaded : nullptr;
    }

    template <typename Port>
    static std::vector<uint32_t> Ids(const std::vector<Port*>& ports) {
        std::vector<uint32_t> ids;
        std::ranges::transform(ports, std::back_inserter(ids), &Port::GetId);
        return ids;
    }

    static std::vector<uint32_t> Hashes(const std::vector<std::string_view>& names) {
        std::vector<uint32_t> hashes;
        std::ranges::transform(names, std::back_inserter(hashes), [](auto name) { return NameHash(name); });
        return hashes;
    }

    test::ToolEngine engine;
};

// Gets a call of Visit for each class in the catalog; the set then tells how many different types
// there were.
struct RegistryCheck {
    template <typename Block>
    void Visit() {
        const auto block = ClassFactory::Instance().Create<Block>(Block::Name().Registered().Hash());
        ASSERT_TRUE(block) << Block::Name().Registered();
        types.insert(block->GetSerializeType());
        EXPECT_EQ(block->GetSerializeType(), Block::Name().Registered().Hash());
    }

    std::set<uint32_t> types;
};

TEST_F(MaterialBlocks, everyClassIsRegisteredUnderTheTypeThatItSaves) {
    RegistryCheck check;
    BlockCatalog<RegistryCheck>::Visit(check);
    // Two classes that share a type would make the set smaller, and a class added to the catalog
    // changes the number.
    EXPECT_EQ(check.types.size(), 136u);
}

// Files hold these names, and here they are put together from types.
TEST_F(MaterialBlocks, computedNamesAreThoseOfStoredMaterials) {
    struct Case {
        std::string_view name;
        std::vector<std::string_view> inputs, outputs;
        const char* description;
    };
    // The digits spell out widths: Constructor413 makes a Vector4 from parts of 1 and 3
    // components, hence its two inputs. The blocks come fresh from the factory, so descriptions
    // show default values, such as "Literal(0)".
    for (const auto& [name, inputs, outputs, description] : std::initializer_list<Case>{
             {"MaterialBlock_BinaryOp1Int", {"Left_In", "Right_In"}, {"Result_Out"}, "+"},
             {"MaterialBlock_BinaryOp3", {"Left_In", "Right_In"}, {"Result_Out"}, "+"},
             {"MaterialBlock_BinaryOp212", {"Left_In", "Right_In"}, {"Result_Out"}, "+"},
             {"MaterialBlock_BinaryOp441", {"Left_In", "Right_In"}, {"Result_Out"}, "+"},
             {"MaterialBlock_Constructor413", {"Channel0_In", "Channel1_In"}, {"Vector4_Out"}, "constructor413"},
             {"MaterialBlock_MatrixConstructor44444",
              {"Column0_In", "Column1_In", "Column2_In", "Column3_In"},
              {"Matrix_Out"},
              "constructor4444"},
             {"MaterialBlock_Swizzler3", {"Vector3_In"}, {"Vector3_Out", "Vector2_Out", "Real_Out"}, "swizzler3"},
             {"MaterialBlock_MatrixTransform3", {"Transform_In", "Coord_In"}, {"Coord_Out"}, ""},
             {"MaterialBlock_Literal<int>", {}, {"Value_Out"}, "Literal(0)"},
             {"MaterialBlock_Literal<Color>", {}, {"Value_Out"}, "Literal(1.0,1.0,1.0,1.0)"},
             {"MaterialBlock_Literal<Matrix4>", {}, {"Value_Out"}, "Literal(mat4)"},
             {"MaterialBlock_FragmentGlobalVariable<Texture>", {}, {"Variable_Out"}, ""}}) {
        SCOPED_TRACE(name);
        const Ref<MaterialBlock> block = Create(name);
        ASSERT_TRUE(block);
        EXPECT_EQ(Ids(block->GetInputs()), Hashes(inputs));
        EXPECT_EQ(Ids(block->GetOutputs()), Hashes(outputs));
        EXPECT_EQ(block->GetDescription().ToStdString(), description);
    }
}

TEST_F(MaterialBlocks, settingsAreCopiedSavedAndCompared) {
    // Block is deduced from the type of the function pointer. That is why the lambdas below have a
    // plus sign: a closure is not converted during deduction.
    const auto changed = []<typename Block>(void (*change)(Block&)) {
        const auto block = Block::CreateInstance(u"Name");
        SCOPED_TRACE(block->ClassName());
        change(*block);
        const MaterialBlock& base = *block;
        // A fresh block of the same name differs only by the change, so the comparison has to
        // notice just that.
        EXPECT_FALSE(base == *Block::CreateInstance(u"Name"));
        EXPECT_TRUE(base == *Ref<MaterialBlock>(block->Clone()));
        EXPECT_TRUE(base == *SavedAndLoaded(base));
    };
    changed(+[](MaterialBlock_HSL& block) { block.SetPersistent(true); });
    changed(+[](MaterialBlock_Literal<Vector3>& block) { block.Value = {1, 2, 3}; });
    changed(+[](MaterialBlock_BinaryOp<Vector4>& block) { block.Operation = BinaryOperation::Step; });
    // Index 2 is the last channel of this swizzler, so a loop that stops too early would be
    // noticed.
    changed(+[](MaterialBlock_Swizzler<Vector3>& block) { block.Channels[2] = SwizzlerChannelConfig::R; });
    changed(+[](MaterialBlock_MatrixTransform<Matrix4>& block) { block.Normalize = true; });
    changed(+[](MaterialBlock_ShadowMap& block) { block.Algorithm = ShadowAlgorithm::OneTap; });
    changed(+[](MaterialBlock_ArrayGlobalVariable<Matrix4>& block) { block.ElementCount = 40; });
    changed(+[](MaterialBlock_ArrayGlobalVariable<int>& block) { block.ProgramType = ShaderProgramType::Vertex; });
}

TEST_F(MaterialBlocks, anArrayThatNoShaderCouldHoldDoesNotLoad) {
    const auto bones = MaterialBlock_ArrayGlobalVariable<Matrix4>::CreateInstance(u"Bones");
    // This is 67108864, far above the 16384 elements that Load accepts. Save has no such limit, so
    // the refusal comes from loading.
    bones->ElementCount = 1 << 26;
    EXPECT_FALSE(SavedAndLoaded(*bones));
}

TEST_F(MaterialBlocks, aCloneHasPortsOfItsOwn) {
    const auto sum = Literal(1.0f) + Literal(2.0f);
    const Ref<MaterialBlock> clone = sum.GetOutput().GetParent()->Clone();

    ASSERT_EQ(clone->GetInputs().size(), 2u);
    // The inputs of the sum are connected to the literals, but connections are not cloned.
    EXPECT_EQ(clone->GetInputs()[0]->GetPeerOutput(), nullptr);
    EXPECT_EQ(clone->GetOutputs()[0]->GetParent(), clone.get());
}

TEST_F(MaterialBlocks, aTextureSlotHasAllItsWrapSettingsOrNone) {
    const auto slot = MaterialTextureSlot::CreateInstance(u"Map");
    const auto loads = [&](const test::ContentWriter& writeSettings) {
        return slot->Load(*test::MakeContent([&](Serializer& out) {
            // Called on the base class, this writes only the name and the persistence, so the
            // settings that follow are just those of the case.
            slot->MaterialBlock::Save(out);
            writeSettings(out);
        }));
    };
    EXPECT_FALSE(loads([](Serializer& out) { out.Write("OverrideWrapMode", true); }));
    EXPECT_TRUE(loads([](Serializer&) {}));
    // The same slot was given the flag in the load that failed, so this also shows that the flag
    // does not remain.
    EXPECT_FALSE(slot->OverrideWrapMode);
}

}
}
