/*
 * Checks how a material property keeps values, textures and choices for the blocks of its
 * material, selects a variant for them, is copied, and is saved and loaded. The fixture binds a
 * built-in material to one property, and the tests change that or copies of it. EnsureConfig
 * selects a variant; a setter may drop it, and GetConfig then gives null until the next
 * EnsureConfig. Loading looks up materials and textures in the current libraries, so a test first
 * adds those that are to be found.
 */
#include "material/MaterialProperty.h"

#include "content/LibraryManager.h"
#include "graphics/TextureLibrary.h"
#include "material/MaterialLibrary.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Content.h"
#include "testing/engine/Materials.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using namespace graph;

// The using-declaration keeps overloads of the base class from being hidden by the override below.
struct VetoingHost : test::TestHost {
    using TestHost::IsDisabled;
    bool IsDisabled(MaterialProperty&, uint32_t, const Ref<Texture>&) override { return vetoes; }

    bool vetoes = false;
};

class MaterialProperties : public testing::Test {
protected:
    MaterialProperties() {
        // Members are constructed before this body runs, so the engine exists by now. The library
        // is filled first because the material is then bound by its ID.
        LibraryManager::Instance().GetCurrentMaterialLibrary().InitializeDefaultMaterials();
        property.SetMaterial(materials::kTexture);
    }

    static Ref<Texture> MakeTexture(uint32_t id) {
        const auto texture = ClassFactory::Instance().Create<Texture>(NameHash("Texture"));
        texture->ID = id;
        return texture;
    }

    MaterialConfig* Variant() {
        property.EnsureConfig();
        return property.GetConfig();
    }

    bool LoadInto(MaterialProperty& target) {
        return target.Load(*test::MakeContent([&](Serializer& out) { property.Serialize(out); }));
    }

    // Declared before the engine, which gets its address, so that the host is destroyed after it.
    VetoingHost host;
    test::ToolEngine engine{&host};
    test::CapturedTraces traces;
    MaterialProperty property;
};

TEST_F(MaterialProperties, aSetterWantsTheBlocksKindAndType) {
    EXPECT_TRUE(property.SetFragmentParameter(blocks::kDiffuseColor, Color()));
    // The block takes a Color as a fragment parameter: this call has the wrong type, and the next
    // two have the wrong kind.
    EXPECT_FALSE(property.SetFragmentParameter(blocks::kDiffuseColor, Vector4()));
    EXPECT_FALSE(property.SetVertexParameter(blocks::kDiffuseColor, Color()));
    EXPECT_FALSE(property.SetTexture(blocks::kDiffuseColor, MakeTexture(1)));
    EXPECT_FALSE(property.SetFragmentParameter(NameHash("NoSuchBlock"), Color()));
}

TEST_F(MaterialProperties, unbindingReleasesTheValuesAndBindingAgainMakesNewOnes) {
    const Ref<Texture> texture = MakeTexture(1);
    property.SetTexture(blocks::kDiffuseMap, texture);

    property.SetMaterial(0);
    // Only the local reference is left, so unbinding has released the one that the property held.
    EXPECT_TRUE(texture->IsUniquelyReferenced());
    EXPECT_FALSE(property.SetTexture(blocks::kDiffuseMap, texture));
    EXPECT_FALSE(property.SetFragmentParameter(blocks::kOpacity, 1.0f));

    EXPECT_TRUE(property.SetMaterial(materials::kTexture));
    EXPECT_EQ(property.GetTexture(blocks::kDiffuseMap), nullptr);
    EXPECT_TRUE(property.SetTexture(blocks::kDiffuseMap, texture));

    // Binding the material that is already bound keeps the values, unlike the binding after
    // SetMaterial(0) above.
    EXPECT_TRUE(property.SetMaterial(materials::kTexture));
    EXPECT_EQ(property.GetTexture(blocks::kDiffuseMap), texture);
    EXPECT_FALSE(property.SetMaterial(NameHash("NoSuchMaterial")));
}

TEST_F(MaterialProperties, onlyAChangeToABlockInUseDropsTheVariant) {
    property.SetEnabled(switches::kLighting, false);
    MaterialConfig* unlit = Variant();

    // None of these four calls affects the unlit variant: the first changes nothing, the next two
    // concern blocks that it does not use, and the opacity is a value, not a choice. GetConfig is
    // called without EnsureConfig, so a dropped variant would show as null.
    property.SetEnabled(switches::kLighting, false);
    property.SetEnabled(switches::kSpecular, false);
    property.SetBlenderAlgorithm(blocks::kApplyColorOverlay, BlenderAlgorithm::Screen);
    property.SetFragmentParameter(blocks::kOpacity, 0.5f);
    EXPECT_EQ(property.GetConfig(), unlit);

    property.SetEnabled(switches::kLighting, true);
    MaterialConfig* lit = Variant();
    EXPECT_NE(lit, unlit);

    property.SetBlenderAlgorithm(blocks::kApplyHighlight, BlenderAlgorithm::Screen);
    EXPECT_NE(Variant(), lit);
    // Going back to the earlier algorithm has to find the same variant object again, not a new
    // one.
    property.SetBlenderAlgorithm(blocks::kApplyHighlight, BlenderAlgorithm::Atop);
    EXPECT_EQ(Variant(), lit);
}

TEST_F(MaterialProperties, twoAreEqualWhenTheyCanShareADraw) {
    struct Case {
        const char* what;
        void (*change)(MaterialProperty&);
        bool equal;
    };
    // The lambdas capture nothing, so they convert to plain function pointers; MakeTexture is
    // static and needs no object. The address of p merely stands for some other vertices.
    for (const auto& [what, change, equal] : std::initializer_list<Case>{
             {"other vertices", [](auto& p) { p.template SetPerVertexAttribute<Vector3>(blocks::kPosition, &p); },
              true},
             {"other blend mode", [](auto& p) { p.SetBlendMode(BlendMode::Add); }, true},
             {"other value", [](auto& p) { p.SetFragmentParameter(blocks::kOpacity, 0.5f); }, false},
             {"other choice", [](auto& p) { p.SetEnabled(switches::kAmbient, false); }, false},
             {"other texture", [](auto& p) { p.SetTexture(blocks::kDiffuseMap, MakeTexture(0)); }, false},
             {"other material", [](auto& p) { p.SetMaterial(materials::kSolid); }, false}}) {
        SCOPED_TRACE(what);
        MaterialProperty copy(property);
        change(copy);
        EXPECT_EQ(copy == property, equal);
        // Set has to make the copy equal again after each of the changes, a change of material
        // included.
        copy.Set(property);
        EXPECT_TRUE(copy == property);
    }
}

TEST_F(MaterialProperties, aChangeToACopyLeavesTheOriginalsVariantAlone) {
    MaterialConfig* variant = Variant();
    MaterialProperty copy(property);

    copy.SetEnabled(switches::kLighting, false);

    // EnsureConfig has not been called since the change, so the copy has dropped its variant and
    // not selected another.
    EXPECT_EQ(copy.GetConfig(), nullptr);
    EXPECT_EQ(property.GetConfig(), variant);
}

TEST_F(MaterialProperties, aSharedCopyThatLostItsVariantStillReleasesItsTextures) {
    const Ref<Texture> texture = MakeTexture(1);
    Variant();
    {
        MaterialProperty shared(property, MaterialPropertyMode::Shared);
        shared.SetTexture(blocks::kDiffuseMap, texture);
        shared.SetTexture(blocks::kCurveMap, texture);  // which the variant does not use
        // Drops the variant, so the destructor at the end of this scope cannot rely on it to find
        // the textures that it has to release.
        shared.SetEnabled(switches::kLighting, false);
    }
    EXPECT_TRUE(texture->IsUniquelyReferenced());
}

TEST_F(MaterialProperties, persistentValuesAreSavedAndTexturesFoundAgainByTheirIds) {
    const Ref<Texture> texture = MakeTexture(17);
    LibraryManager::Instance().GetCurrentTextureLibrary().Add(texture, false);
    property.SetMaterial(materials::kDropShadow);
    property.SetTexture(blocks::kDiffuseMap, texture);
    property.SetFragmentParameter(blocks::kDropShadowColor, Color{0.1f, 0.2f, 0.3f, 0.4f});
    property.SetBlenderAlgorithm(blocks::kApplyHighlight, BlenderAlgorithm::Add);

    MaterialProperty loaded;
    ASSERT_TRUE(LoadInto(loaded));
    EXPECT_TRUE(loaded == property);

    property.SetFragmentParameter(blocks::kOpacity, 0.5f);
    ASSERT_TRUE(LoadInto(loaded));
    // The opacity is not among the saved values, so the loaded property does not get the 0.5.
    EXPECT_FALSE(loaded == property);
}

TEST_F(MaterialProperties, aPersistentChoiceIsSavedAndSoIsANumberOfBones) {
    const auto skin = MaterialBlock_BoneTransform<Vector4>::CreateInstance(u"Skin");
    const auto chooser = MaterialBlock_Chooser<Vector4>::CreateInstance(u"Chooser");
    const auto unused = FragmentUniform<Vector4>(u"Unused");
    for (const Ref<MaterialBlock>& block : {Ref<MaterialBlock>(skin), Ref<MaterialBlock>(chooser)}) {
        block->SetPersistent(true);
        for (MaterialInput* input : block->GetInputs()) {
            // UnsafeConnect takes any MaterialOutput, so one uniform can fill all the inputs. They
            // have to be filled, as a material with an open input fails to initialize.
            input->UnsafeConnect(&unused.GetOutput());
        }
    }
    // Replaces one of the connections made above. The skin now feeds only Choice0, so the second
    // round below sets the bones of a block that its choice leads past.
    chooser->Choice0_In.Connect(skin->Value_Out);
    const Ref<Material> material = test::MakeMaterial(chooser->Result_Out);
    LibraryManager::Instance().GetCurrentMaterialLibrary().Add(material, false);
    property.SetMaterial(material);

    for (const auto& [choice, bones] : {std::pair{ChooserChoices::Choice0, BoneTransformConfig::TwoBones},
                                        {ChooserChoices::Choice1, BoneTransformConfig::FourBones}}) {
        property.SetChoice(chooser->GetId(), choice);
        property.SetBoneTransform(skin->GetId(), bones);
        MaterialProperty loaded;
        ASSERT_TRUE(LoadInto(loaded));
        EXPECT_TRUE(loaded == property);
    }
}

TEST_F(MaterialProperties, aTextureThatWasMadeAtRunTimeCounts) {
    EXPECT_FALSE(property.HasTexture(blocks::kDiffuseMap));
    // An ID of 0 must not be taken for an empty slot.
    property.SetTexture(blocks::kDiffuseMap, MakeTexture(0));
    EXPECT_TRUE(property.HasTexture(blocks::kDiffuseMap));
}

TEST_F(MaterialProperties, aTextureThatTheLibraryLacksLeavesTheSlotEmptyButNamed) {
    // This texture is not added to the library, so the lookup of 17 fails. That costs a warning
    // but not the load, and the slot stays named so that ReloadTexture can fill it later.
    property.SetTexture(blocks::kDiffuseMap, MakeTexture(17));

    MaterialProperty loaded;
    EXPECT_TRUE(LoadInto(loaded));

    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "library lookup failed. DiffuseMap 17"));
    EXPECT_TRUE(loaded.HasTexture(blocks::kDiffuseMap));
    EXPECT_EQ(loaded.GetTexture(blocks::kDiffuseMap), nullptr);

    LibraryManager::Instance().GetCurrentTextureLibrary().Add(MakeTexture(17), false);
    EXPECT_TRUE(loaded.ReloadTexture(blocks::kDiffuseMap));
    EXPECT_NE(loaded.GetTexture(blocks::kDiffuseMap), nullptr);
}

TEST_F(MaterialProperties, loadingWantsAKnownMaterialOrNone) {
    MaterialProperty loaded;
    // This material is not added to the library, so its ID leads nowhere. Loading fails, yet the
    // target keeps the ID.
    property.SetMaterial(test::MakeMaterial(Literal(Color())));
    EXPECT_FALSE(LoadInto(loaded));
    EXPECT_EQ(loaded.GetMaterialID(), property.GetMaterialID()) << "saving it would lose the reference";

    // Without a material there is nothing to look up, so loading succeeds with just a warning.
    property.Reset();
    EXPECT_TRUE(LoadInto(loaded));
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "Material instance loaded with no material"));
}

TEST_F(MaterialProperties, theHostCanVetoATexture) {
    const Ref<Texture> first = MakeTexture(1);
    property.SetTexture(blocks::kDiffuseMap, first);
    host.vetoes = true;

    // The setter returns true in spite of the veto, which shows only in that the first texture is
    // still found afterwards.
    EXPECT_TRUE(property.SetTexture(blocks::kDiffuseMap, MakeTexture(2)));

    EXPECT_EQ(property.FindTargetTexture(first->GetIdentityHash()), first);
}

}
}
