/*
 * Checks that materials load from stored graphs, that damaged ones fail with a trace, and how the
 * library treats its built-in ones. StoredMaterial writes a small graph by hand; a test changes
 * its fields to damage one part and then loads the bytes. A connection names a block and an output
 * by the hashes of their names, and a block is written ahead of the connections to it. Other tests
 * build their graphs from expressions.
 */
#include "material/Material.h"

#include "content/LibraryManager.h"
#include "material/MaterialLibrary.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Content.h"
#include "testing/engine/Materials.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace graph;

class Materials : public testing::Test {
protected:
    test::ToolEngine engine;
    test::CapturedTraces traces;
};

// A stored material of a literal "White" and a negation "Minus", to which both roots are connected.
struct StoredMaterial {
    std::string Bytes() const {
        return test::ContentBytes([&](Serializer& out) {
            out.WriteElement("Material", Material::s_ClassNameHash, [&] { return WriteGraph(out); });
        });
    }

    uint32_t literalType = NameHash("MaterialBlock_Literal<Vector4>");
    String negationName = u"Minus";
    bool connected = true;
    uint32_t inputId = NameHash("Value_In");
    uint32_t peerId = NameHash("White");
    uint32_t peerOutputId = NameHash("Value_Out");
    uint32_t colorPeerId = NameHash("Minus");
    // Extra blocks that nothing is connected to, written ahead of the two in use.
    int unusedBlocks = 0;
    uint32_t unusedType = NameHash("MaterialBlock_HSL");

private:
    bool WriteGraph(Serializer& out) const {
        const auto name = [&](const String& text) {
            return out.Write("Name", text) && out.Write("PersistentProperties", false);
        };
        const auto peer = [&](uint32_t block, uint32_t output) {
            return out.Write("PeerID", block) && out.Write("PeerOutputID", output);
        };
        for (int i = 0; i < unusedBlocks; ++i) {
            out.WriteElement("MaterialBlock", unusedType, [&] { return name(Format(u"Unused%d", i)); });
        }
        out.WriteElement("MaterialBlock", literalType, [&] { return name(u"White") && out.Write("Value", Color()); });
        out.WriteElement("MaterialBlock", NameHash("MaterialBlock_Negate<Vector4>"), [&] {
            const auto input = [&] { return out.Write("InputID", inputId) && peer(peerId, peerOutputId); };
            // Without a connection the whole element is left out, so the content does not mention
            // the input at all.
            return name(negationName) && (!connected || out.WriteElement("MaterialInput", input));
        });
        out.WriteElement("Position_In", [&] { return peer(NameHash("Minus"), NameHash("Result_Out")); });
        return out.WriteElement("Color_In", [&] { return peer(colorPeerId, NameHash("Result_Out")); });
    }
};

TEST_F(Materials, aStoredBlockOfAnUnknownClassMattersOnlyWhenItIsUsed) {
    StoredMaterial stored;
    stored.unusedBlocks = 1;
    // No class has this name, so the block cannot be created. Nothing refers to it, and loading
    // goes on with White and Minus.
    stored.unusedType = NameHash("MaterialBlock_OfALaterVersion");

    const Ref<Material> material = test::LoadMaterial(stored.Bytes());

    ASSERT_TRUE(material);
    EXPECT_EQ(material->GetBlocks().size(), 2u);  // both roots share them
}

TEST_F(Materials, aDamagedOneFailsToLoadWithATrace) {
    struct Case {
        const char* what;
        void (*damage)(StoredMaterial&);
        const char* trace;
    };
    // In the first two cases White does not become a block, so it is not found when Minus asks for
    // it. In the cycle, Minus names itself as its peer and is not found either. An open input
    // contains no wrong reference, so it comes to light only when the material is initialized.
    for (const auto& [what, damage, trace] : std::initializer_list<Case>{
             {"unknown class", [](auto& m) { m.literalType = 7; }, "Can't find peer block for input"},
             {"class of no block", [](auto& m) { m.literalType = NameHash("Timeline"); }, "Can't find peer block"},
             {"unknown output", [](auto& m) { m.peerOutputId = 7; }, "Can't find peer block for input"},
             {"cycle", [](auto& m) { m.peerId = NameHash("Minus"); }, "Can't find peer block for input"},
             {"unknown input", [](auto& m) { m.inputId = 7; }, "Block Minus has no input 7"},
             {"open input", [](auto& m) { m.connected = false; }, "Material::Load - Init failure"},
             {"name used twice", [](auto& m) { m.negationName = u"White"; }, "Duplicate block IDs"},
             {"open root", [](auto& m) { m.colorPeerId = 7; }, "Can't find peer block for Color_In"},
             {"endless", [](auto& m) { m.unusedBlocks = 3000; }, "More than"}}) {
        SCOPED_TRACE(what);
        StoredMaterial stored;
        damage(stored);
        // The traces are shared by all rounds and some cases expect the same text, so an old trace
        // could pass for a new one.
        traces.Clear();
        EXPECT_FALSE(test::LoadMaterial(stored.Bytes()));
        EXPECT_TRUE(traces.Contains(TraceLevel::Error, trace));
    }
}

TEST_F(Materials, aLoadedOneIsTheSavedOne) {
    const auto slot = TextureSlot(u"Map");
    // The texel is used twice below, so the graph has a block that feeds more than one input.
    const auto texel = Sample(u"Texel", *slot, slot->TransformUV(InterpolatedUV()));
    const auto material = test::MakeMaterial(Persistent(Blend(u"Mix", texel * Literal(0.5f), texel)), 42);
    const std::string bytes = test::MaterialBytes(*material);

    const Ref<Material> loaded = test::LoadMaterial(bytes);

    ASSERT_TRUE(loaded);
    EXPECT_TRUE(*loaded == *material);
    // Saving again has to give the same bytes, so the order in which things are written must
    // survive as well.
    EXPECT_EQ(test::MaterialBytes(*loaded), bytes);
}

TEST_F(Materials, oneThatIsReloadedInUseKeepsItsGraph) {
    const auto material = test::MakeMaterial(FragmentUniform<Color>(u"Tint"));
    const auto in = test::ReadContent(StoredMaterial().Bytes());
    // Bytes() wraps the graph in a Material element, which has to be entered before Load can read
    // what is inside.
    in->PushNode("Material");

    EXPECT_TRUE(material->Load(*in));

    // The block behind the root is still the last in the list, so the root and the list belong to
    // one graph.
    EXPECT_EQ(material->Color_In.GetPeerParent(), material->GetBlocks().back());
}

TEST_F(Materials, builtInOnesAreNeitherClearedNorCollectedNorSaved) {
    MaterialLibrary library;
    library.InitializeDefaultMaterials();
    // Repeated on purpose: the second call must not add the nine again.
    library.InitializeDefaultMaterials();
    ASSERT_EQ(library.Size(), 9u);

    library.Add(test::MakeMaterial(Literal(Color())), true);
    // Nothing else holds the material just added, so it is collected while the nine built-in ones
    // stay.
    library.GarbageCollection(false);
    EXPECT_EQ(library.Size(), 9u);

    library.Add(test::MakeMaterial(Literal(Color())), true);
    const auto saved = test::MakeContent([&](Serializer& out) { library.Save(out); });
    saved->PushNode("MaterialLibrary");
    // The library holds ten materials at this point, and only the added one is saved.
    EXPECT_EQ(saved->GetNodeCount(), 1u);

    library.Clear();
    EXPECT_EQ(library.Size(), 9u);
}

}
}
