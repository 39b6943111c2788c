/*
 * Stores the values that one user of a material has set, in a byte buffer whose records the
 * material's blocks construct, copy, compare and destroy themselves. SetMaterial, Set and Load
 * fill the buffer through Init, and Fini takes it apart again. Setters find a block by id and let
 * it write its record. Before drawing, PreRender makes sure there is a config: the material picks
 * a variant for the present values, the blocks are told about premultiplied alpha, and this
 * repeats while it changes the choice, up to a limit.
 */
#include "material/MaterialProperty.h"

#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "graphics/Texture.h"
#include "material/MaterialLibrary.h"
#include "material/blocks/ColorBlocks.h"
#include "material/blocks/TextureVariableBlock.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

// A variant decides the choices that follow from it, and those can decide the variant: a stored graph may never settle.
constexpr int kMostSelectionRounds = 8;

// The block of that id, if it is of the family and of one of the value types.
template <typename Base, template <typename> class Family, typename... Types>
const Base* FindOfAnyType(const MaterialProperty& property, uint32_t blockId) {
    // The first match wins: types are tried in the order given, and once a block is found the rest
    // are not looked up.
    const Base* block = nullptr;
    ((block = block ? block : property.GetMaterialBlock<Family<Types>>(blockId)), ...);
    return block;
}

}

MaterialProperty::MaterialProperty() = default;

MaterialProperty::MaterialProperty(const MaterialProperty& source) : MaterialProperty(source, source.m_mode) {}

MaterialProperty::MaterialProperty(const MaterialProperty& source, MaterialPropertyMode::Enum mode) {
    Set(source, mode);
}

MaterialProperty& MaterialProperty::operator=(const MaterialProperty& source) {
    Set(source, source.m_mode);
    return *this;
}

MaterialProperty::~MaterialProperty() {
    Fini();
}

// Null clears the property and counts as success. A material with the present id keeps the values
// that are set; another one starts from the blocks' defaults.
bool MaterialProperty::SetMaterial(const Ref<Material>& material) {
    if (!material) {
        Reset();
        return true;
    }
    if (m_initialized && m_materialId == material->GetID()) {
        return true;
    }
    // Done before Fini, so that a material that cannot be initialized leaves the present one and
    // its values untouched.
    if (!material->Init()) {
        return false;
    }
    Fini();
    m_material = material;
    m_materialId = material->GetID();
    Init(MaterialPropertyMode::Own, nullptr);
    return true;
}

// The id 0 stands for no material and succeeds. An id that the library does not know also clears
// the property, but returns false.
bool MaterialProperty::SetMaterial(uint32_t materialId) {
    if (m_initialized && m_materialId == materialId && materialId != 0) {
        return true;
    }
    const auto material =
        materialId ? LibraryManager::Instance().GetCurrentMaterialLibrary().FindRef(materialId) : nullptr;
    return SetMaterial(material) && (material || materialId == 0);
}

bool MaterialProperty::Set(const MaterialProperty& source, MaterialPropertyMode::Enum mode) {
    if (&source == this) {
        return true;
    }
    // The material's id is not enough: two libraries may hold different graphs under it.
    const bool sameLayout = m_initialized && source.m_initialized && m_material == source.m_material &&
                            m_mode == mode && (mode == MaterialPropertyMode::Own || m_config == source.m_config);
    // With the same layout the existing records are assigned to, not rebuilt. In Shared mode the
    // variants must match as well, because the block list then covers only the blocks of the
    // variant, and values of others would be missed.
    if (sameLayout) {
        for (const MaterialBlock* block : GetInstanceBlocks()) {
            block->CopyInstance(GetInstanceHandle(), source.GetInstanceHandle());
        }
        // The config was chosen for the values and blend mode of the source, so it is taken over
        // together with them.
        m_config = source.m_config;
        m_blendMode = source.m_blendMode;
        m_blendOverride = source.m_blendOverride;
        return true;
    }
    // Must run while m_material is still the old one, whose blocks have to destroy their records.
    Fini();
    // Copied even if the source has no material loaded, so a reference that could not be resolved
    // is passed on and can be saved.
    m_materialId = source.m_materialId;
    if (source.m_initialized) {
        m_material = source.m_material;
        Init(mode, &source);
    }
    return true;
}

// In either mode the values of all blocks are constructed: a setter or another variant may come to any of them.
void MaterialProperty::Init(MaterialPropertyMode::Enum mode, const MaterialProperty* source) {
    m_instance.resize(m_material->GetInstanceSize());
    // The buffer starts with a pointer to its owner, so its bytes cannot simply be handed to
    // another property.
    new (GetInstanceHandle()) MaterialProperty*(this);
    for (const MaterialBlock* block : m_material->GetInstanceBlocks()) {
        if (source) {
            // Constructs the record from the source's, where CopyInstance in Set assigns to one
            // that exists.
            block->CloneInstance(GetInstanceHandle(), source->GetInstanceHandle());
        } else {
            block->InstanceCtor(GetInstanceHandle());
        }
    }
    if (source) {
        m_config = source->m_config;
        m_blendMode = source->m_blendMode;
        m_blendOverride = source->m_blendOverride;
    }
    m_mode = mode;
    m_initialized = true;
}

void MaterialProperty::Fini() {
    // Makes it harmless to call this twice, or before any material was set.
    if (!std::exchange(m_initialized, false)) {
        return;
    }
    // Walks the material's full list, not GetInstanceBlocks: Init constructed a record for every
    // instance block, so each must be destroyed, whichever mode applies.
    for (const MaterialBlock* block : m_material->GetInstanceBlocks()) {
        block->InstanceDtor(GetInstanceHandle());
    }
    m_config.reset();
    m_mode = MaterialPropertyMode::Own;
}

void MaterialProperty::Reset() {
    Fini();
    m_materialId = 0;
}

void MaterialProperty::SetBlendMode(BlendMode::Enum mode) {
    if (std::exchange(m_blendMode, mode) != mode) {
        m_config.reset();  // a blend function may want a colour that is multiplied by its alpha
    }
}

void MaterialProperty::OverrideBlendMode(std::optional<BlendMode::Enum> mode) {
    if (std::exchange(m_blendOverride, mode) != mode) {
        m_config.reset();
    }
}

bool MaterialProperty::operator==(const MaterialProperty& other) const {
    if (m_materialId != other.m_materialId || GetMaterial() != other.GetMaterial()) {
        return false;
    }
    if (!m_initialized) {
        return true;
    }
    // In Shared mode the blocks compared below are those of this variant, so the other property
    // must use the same one.
    if (m_mode == MaterialPropertyMode::Shared && m_config != other.m_config) {
        return false;
    }
    return std::ranges::all_of(GetInstanceBlocks(), [&](const MaterialBlock* block) {
        return block->CompareInstance(GetInstanceHandle(), other.GetInstanceHandle());
    });
}

// The result says whether the material has such a slot, not whether the texture is usable. The
// block itself stays unchanged, since the value goes into this property's buffer.
bool MaterialProperty::SetTexture(uint32_t blockId, const Ref<Texture>& texture) {
    const auto* slot = GetMaterialBlock<MaterialTextureSlot>(blockId);
    if (slot) {
        slot->SetTexture(GetInstanceHandle(), texture);
    }
    return slot;
}

Texture* MaterialProperty::GetTexture(uint32_t blockId) const {
    const auto* slot = GetMaterialBlock<MaterialTextureSlot>(blockId);
    return slot ? slot->GetProperty(GetInstanceHandle())->texture.get() : nullptr;
}

bool MaterialProperty::HasTexture(uint32_t blockId) const {
    const auto* slot = GetMaterialBlock<MaterialTextureSlot>(blockId);
    if (!slot) {
        return false;
    }
    // An id counts even while no texture object is there, a case in which GetTexture returns null.
    const auto& value = *slot->GetProperty(GetInstanceHandle());
    return value.texture || value.textureId != 0;
}

bool MaterialProperty::ReloadTexture(uint32_t blockId) {
    const auto* slot = GetMaterialBlock<MaterialTextureSlot>(blockId);
    return slot && slot->ReloadTexture(GetInstanceHandle());
}

Texture* MaterialProperty::FindTargetTexture(uint32_t identityHash) const {
    if (!m_initialized) {
        return nullptr;
    }
    for (const MaterialBlock* block : GetInstanceBlocks()) {
        // Gives null for blocks that are not texture slots, so they are passed over.
        Texture* texture = GetTexture(block->GetId());
        if (texture && texture->GetIdentityHash() == identityHash) {
            return texture;
        }
    }
    return nullptr;
}

bool MaterialProperty::SetChoice(uint32_t blockId, ChooserChoices::Enum choice) {
    const auto* chooser =
        FindOfAnyType<MaterialChooser, MaterialBlock_Chooser, Vector4, Vector3, Vector2>(*this, blockId);
    if (chooser) {
        chooser->SetChoice(GetInstanceHandle(), choice);
    }
    return chooser;
}

bool MaterialProperty::SetBlenderAlgorithm(uint32_t blockId, BlenderAlgorithm::Enum algorithm) {
    const auto* blender = GetMaterialBlock<MaterialBlock_Blender>(blockId);
    if (blender) {
        blender->SetAlgorithm(GetInstanceHandle(), algorithm);
    }
    return blender;
}

bool MaterialProperty::SetBoneTransform(uint32_t blockId, BoneTransformConfig::Enum config) {
    const auto* bones =
        FindOfAnyType<MaterialBoneSelector, MaterialBlock_BoneTransform, Vector4, Vector3>(*this, blockId);
    if (bones) {
        bones->SetConfig(GetInstanceHandle(), config);
    }
    return bones;
}

void MaterialProperty::PreRender(GraphicsDevice&) {
    if (!m_initialized) {
        Debug::Trace(TraceLevel::Error, "Rendering without a material\n");
        return;
    }
    // The blocks run first, with the config of the last draw or null if there is none. What they
    // change can then still influence the variant that EnsureConfig picks.
    for (const MaterialBlock* block : GetRenderBlocks()) {
        block->PreRender(GetInstanceHandle(), m_config ? m_config->GetBytes() : nullptr);
    }
    EnsureConfig();
}

void MaterialProperty::PostRender(GraphicsDevice&) {
    if (!m_initialized) {
        return;
    }
    for (const MaterialBlock* block : GetRenderBlocks()) {
        block->PostRender(GetInstanceHandle());
    }
}

// Picks a variant, then applies what follows from it; if that drops the config, the next round
// picks again. Say a premultiplied texture makes the first variant premultiplied and a chooser
// switches because of it: round two selects the matching variant, the updates change nothing more,
// and the loop ends. In round 8 the updates are skipped, so the config stays and the loop ends in
// any case.
void MaterialProperty::EnsureConfig() {
    for (int round = 1; m_initialized && !m_config; ++round) {
        m_config = m_material->GetConfig(m_material->GatherBlockConfig(GetInstanceHandle()));
        if (round < kMostSelectionRounds) {
            ApplyConfigUpdates();
        }
    }
}

// Tells every block that cares whether colours are multiplied by their alpha in this variant. That may drop the variant
// again.
void MaterialProperty::ApplyConfigUpdates() {
    // Both answers are read up front, because the setters below may drop m_config.
    const bool premultiplied = m_config->IsPremultiplied();
    const bool straighten = m_config->NeedsStraightColor();
    const Material::PremultiplyBlocks& concerned = m_material->GetPremultiplyBlocks();
    for (const MaterialTextureSlot* texture : concerned.textures) {
        texture->SetStraightened(GetInstanceHandle(), straighten);
    }
    // The chooser is null if the material lacks that stage.
    const auto tell = [this](const MaterialChooser* chooser, const MaterialSwitch& stage, bool on) {
        if (chooser) {
            chooser->SetChoice(GetInstanceHandle(), stage.ChoiceFor(on));
        }
    };
    // The shader multiplies by alpha only where neither the texture nor the blend function does.
    const bool forLayerBlend = BlendMode::NeedsPremultipliedColor(GetBlendMode());
    tell(concerned.edge, switches::kEdgePremultiply, premultiplied);
    tell(concerned.opacity, switches::kOpacityPremultiply, premultiplied);
    // Multiplying twice would darken the colour: 0.8 with an alpha of 0.5 should become 0.4, not
    // 0.2. So this stage is on only if the blend function wants a multiplied colour and the
    // variant does not have one yet.
    tell(concerned.layerBlend, switches::kLayerBlendPremultiply, forLayerBlend && !premultiplied);
    // On whenever the colour is multiplied by alpha by either route, because lowering the alpha
    // must then scale the colour too.
    tell(concerned.alphaTexture, switches::kAlphaTexturePremultiply, forLayerBlend || premultiplied);
    for (const MaterialBlock_Blender* blender : concerned.blenders) {
        blender->SetPremultiplied(GetInstanceHandle(), premultiplied);
    }
}

// In Shared mode, once a variant is chosen, only its enabled blocks count. Otherwise the list
// covers every instance block of the material.
const std::vector<MaterialBlock*>& MaterialProperty::GetInstanceBlocks() const {
    const bool ofVariant = m_mode == MaterialPropertyMode::Shared && m_config;
    return ofVariant ? m_config->GetInstanceBlocks() : m_material->GetInstanceBlocks();
}

const std::vector<MaterialBlock*>& MaterialProperty::GetRenderBlocks() const {
    const bool ofVariant = m_mode == MaterialPropertyMode::Shared && m_config;
    return ofVariant ? m_config->GetRenderBlocks() : m_material->GetRenderBlocks();
}

bool MaterialProperty::Serialize(Serializer& out) {
    if (!out.Write("Value", m_materialId)) {
        return false;
    }
    // Without persistent blocks the whole element is left out, which Load accepts.
    if (!m_initialized || std::ranges::none_of(m_material->GetBlocks(), &MaterialBlock::IsPersistent)) {
        return true;
    }
    const auto saveValues = [&](const MaterialBlock* block) {
        // A block that is not persistent counts as saved; a false here would end the loop early
        // and fail the whole write.
        return !block->IsPersistent() || out.WriteElement("MaterialBlock", block->GetSerializeType(), [&] {
            return out.Write("ID", block->GetId()) && block->SaveInstance(GetInstanceHandle(), out);
        });
    };
    return out.WriteElement("MaterialProperties",
                            [&] { return std::ranges::all_of(m_material->GetBlocks(), saveValues); });
}

bool MaterialProperty::Load(Deserializer& in) {
    uint32_t materialId = 0;
    if (!in.Read("Value", materialId)) {
        return false;
    }
    if (!SetMaterial(materialId)) {
        // The failed call may have cleared the id, so it is put back afterwards.
        m_materialId = materialId;  // saving keeps the reference
        return false;
    }
    if (materialId == 0) {
        Debug::Trace(TraceLevel::Warning, "Material instance loaded with no material\n");
        return true;
    }
    const auto values = in.Enter("MaterialProperties");
    // If the element is missing, the values stay as SetMaterial left them and loading still
    // succeeds.
    return !values || in.ForEachNode("MaterialBlock", [&] { return LoadBlockValues(in); });
}

// Values for a block that the material no longer has are passed over.
bool MaterialProperty::LoadBlockValues(Deserializer& in) {
    uint32_t classHash = 0;
    uint32_t blockId = 0;
    if (!in.Read("Type", classHash) || !in.Read("ID", blockId)) {
        return false;
    }
    // Id and class must both match, so that stored values are not read by a block of another type.
    const MaterialBlock* block = m_material->FindBlock(blockId, classHash);
    return !block || block->LoadInstance(GetInstanceHandle(), in);
}

bool MaterialProperty::Clone(const IPropertySerialize& source) {
    // The cast is unchecked: the caller must pass a MaterialProperty.
    return Set(static_cast<const MaterialProperty&>(source));
}

void MaterialProperty::Emit(MemoryTracer* tracer) {
    tracer->EmitAllocation(sizeof *this + m_instance.size(), MemoryType::Material);
    if (m_initialized) {
        for (const MaterialBlock* block : GetInstanceBlocks()) {
            block->EmitInstance(tracer, GetInstanceHandle());
        }
    }
    tracer->EmitObject(m_material.get());
}

}
