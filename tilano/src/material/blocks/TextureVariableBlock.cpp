/*
 * Manages the texture of a slot in each material instance and the optional transform of its
 * texture coordinates. An instance holds the texture and its id; the id is what gets saved, and
 * ReloadTexture turns it back into a texture. The transform is built from ordinary blocks: one
 * matrix uniform for the slot and one chooser for each use of the coordinates. These blocks are
 * found again by name after a load, so TransformUV and PostInit must agree on the names.
 */
#include "material/blocks/TextureVariableBlock.h"

#include "content/IHostInterface.h"
#include "content/LibraryManager.h"
#include "core/diagnostics/Trace.h"
#include "graphics/Texture.h"
#include "graphics/TextureLibrary.h"
#include "material/Material.h"
#include "material/graph/NamedBlocks.h"

namespace morvik::tilano {

TextureSlotValue::TextureSlotValue() = default;
TextureSlotValue::TextureSlotValue(const TextureSlotValue&) = default;
TextureSlotValue& TextureSlotValue::operator=(const TextureSlotValue&) = default;
TextureSlotValue::~TextureSlotValue() = default;

// Without textures the ids decide, so a slot still waiting for texture 7 differs from an empty one
// with id 0.
bool TextureSlotValue::operator==(const TextureSlotValue& other) const {
    return texture == other.texture && (texture || textureId == other.textureId);
}

void MaterialTextureSlot::SetTexture(std::byte* instance, const Ref<Texture>& texture) const {
    // A host can disable the slot, in which case both the texture and the id stay as they were.
    if (IHostInterface* host = GetHostInterface(); host && host->IsDisabled(GetOwner(instance), GetId(), texture)) {
        return;
    }
    TextureSlotValue& value = *GetProperty(instance);
    value.textureId = texture ? texture->GetID() : 0;
    value.texture = texture;
}

void MaterialTextureSlot::SetStraightened(std::byte* instance, bool straightened) const {
    if (std::exchange(GetProperty(instance)->straightened, straightened) != straightened) {
        BlockConfigChanged(instance);
    }
}

bool MaterialTextureSlot::ReloadTexture(std::byte* instance) const {
    TextureSlotValue& value = *GetProperty(instance);
    // The texture held takes precedence over the stored id. Having neither counts as success, as
    // there is nothing to look up.
    const uint32_t wanted = value.texture ? value.texture->GetID() : value.textureId;
    if (wanted == 0) {
        return true;
    }
    value.texture = LibraryManager::Instance().GetCurrentTextureLibrary().FindRef(wanted);
    // The id outlives a failed lookup, so it can still be saved and looked up again later.
    if (!value.texture && GetHostInterface()) {
        Debug::Trace(TraceLevel::Warning, "Material: Texture ID is non-Zero, but library lookup failed. %s %d\n",
                     GetName(), value.textureId);
    }
    return value.texture;
}

// Each call adds a chooser between the plain coordinates and the transformed ones. The uniform is
// made on the first call and shared by later ones, so one matrix serves them all.
Vector2MaterialOutput& MaterialTextureSlot::TransformUV(Vector2MaterialOutput& uv) {
    auto& [uniform, enablers] = m_uvTransform;
    if (!uniform) {
        uniform = TransformUniform::CreateInstance(UniformName());
    }
    const size_t use = enablers.size();
    const MaterialBlockExpression<Matrix3> matrix = uniform->Variable_Out;
    // The third coordinate of 1 lets the matrix translate as well as rotate and scale.
    const auto homogeneous = Join(graph::Vector2Expression(uv), Literal(1.0f));
    const auto transformed = graph::Transformed(Format(u"%s_UVXform%d", GetName(), use), matrix, homogeneous);

    const auto enabler = enablers.emplace_back(TransformEnabler::CreateInstance(EnablerName(use)));
    enabler->Choice0_In.Connect(uv);
    enabler->Choice1_In.Connect(transformed.xy());
    return enabler->Result_Out;
}

void MaterialTextureSlot::SetUVTransform(std::byte* instance, const Matrix3* transform) const {
    const auto& [uniform, enablers] = m_uvTransform;
    // No uniform means that TransformUV was never used on this slot, so there is nothing to set.
    if (!uniform) {
        return;
    }
    const bool needed = transform && !transform->IsIdentity();
    if (needed) {
        *uniform->GetProperty(instance) = *transform;
    }
    // The choosers switch together. For a null or identity transform they take the plain
    // coordinates, and the uniform keeps its old matrix.
    for (const auto& enabler : enablers) {
        enabler->SetChoice(instance, needed ? ChooserChoices::Choice1 : ChooserChoices::Choice0);
    }
}

bool MaterialTextureSlot::Save(Serializer& out) const {
    return MaterialBlock::Save(out) && out.Write("OverrideWrapMode", OverrideWrapMode) &&
           out.Write("WrapModeU", WrapModeU) && out.Write("WrapModeV", WrapModeV);
}

bool MaterialTextureSlot::Load(Deserializer& in) {
    if (!MaterialBlock::Load(in)) {
        return false;
    }
    if (!in.Read("OverrideWrapMode", OverrideWrapMode)) {  // older files have none of the three
        OverrideWrapMode = false;
        // Reporting failure would make the graph reader leave the block out, and then refuse the
        // inputs that name it.
        return true;
    }
    return in.Read("WrapModeU", WrapModeU) && in.Read("WrapModeV", WrapModeV);
}

void MaterialTextureSlot::PostInit(const Material& material) {
    auto& [uniform, enablers] = m_uvTransform;
    uniform = material.FindBlock<TransformUniform>(UniformName().Hash());
    if (!uniform) {
        return;
    }
    // The size of the list is the next number to look for, so a slot with uses 0 and 1 stops at 2.
    // A gap in the numbers would hide the choosers after it.
    while (auto* enabler = material.FindBlock<TransformEnabler>(EnablerName(enablers.size()).Hash())) {
        enablers.emplace_back(enabler);
    }
}

// With the uniform gone, SetUVTransform does nothing, and a later TransformUV starts again from
// use 0.
void MaterialTextureSlot::Disconnect() {
    MaterialBlock::Disconnect();
    m_uvTransform.uniform.reset();
    m_uvTransform.enablers.clear();
}

bool MaterialTextureSlot::SaveInstance(const std::byte* instance, Serializer& out) const {
    return out.Write("VariableValue", GetProperty(instance)->textureId);
}

// A texture that the library lacks is no reason to refuse the node: it draws with an empty slot.
bool MaterialTextureSlot::LoadInstance(std::byte* instance, Deserializer& in) const {
    TextureSlotValue& value = *GetProperty(instance);
    if (!in.Read("VariableValue", value.textureId)) {
        return false;
    }
    value.texture.reset();  // or the texture held before would be looked up in place of the one just read
    ReloadTexture(instance);
    return true;
}

void MaterialTextureSlot::EmitInstance(MemoryTracer* tracer, const std::byte* instance) const {
    tracer->EmitObject(GetProperty(instance)->texture.get());
}

String MaterialTextureSlot::UniformName() const {
    return Format(u"%s_UVTransform", GetName());
}

String MaterialTextureSlot::EnablerName(size_t use) const {
    return Format(u"%s_UVTransformEnabler%d", GetName(), use);
}

}
