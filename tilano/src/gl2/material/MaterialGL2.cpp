/*
 * Turns the enabled blocks of a material into a vertex and a fragment shader and supplies the
 * program for them. GetShader keeps that program in the property's config and calls BuildShader
 * when there is none that is compiled. BuildShader takes the texts from GenerateSources and looks
 * for them in the ShaderLibrary under their hash before it creates a program. ConfigureShader
 * passes the program to the blocks that asked for it, which Init has to collect first.
 */
#include "gl2/material/MaterialGL2.h"

#include "core/diagnostics/Trace.h"
#include "gl2/material/MaterialConfigGL2.h"
#include "gl2/material/ShaderLibrary.h"
#include "gl2/material/blocks/MaterialBlockGL2.h"
#include "material/MaterialProperty.h"
#include "material/blocks/ColorBlocks.h"
#include "settings/PropertyManager.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

// Expressions are pasted into their readers, so a few dozen stored blocks can double one until memory ends.
constexpr size_t kLongestExpression = 1 << 14;

// Many long expressions add up, and a compiler takes some hundred times the memory of its text.
constexpr size_t kLongestShader = 1 << 17;

// Null for a block that has no GL implementation, which callers must check.
const IMaterialBlockImplGL2* ImplOf(const MaterialBlock& block) {
    return static_cast<const IMaterialBlockImplGL2*>(block.GetImpl());
}

// Anti-aliased edges reckon in window pixels, of which medium precision cannot tell halves apart beyond 1024.
// The HSL block divides by a guard that is 0 there, and a software rasteriser runs it at a third of the speed.
bool NeedsHighPrecision(const Material& material, std::byte* config) {
    const auto adjustsHSL = [&](const MaterialBlock* block) {
        return dynamic_cast<const MaterialBlock_HSL*>(block) && block->GetConfig(config).enabled;
    };
    return material.FindBlock<MaterialBlock_FragmentGlobalVariable<RealFloat>>(blocks::kViewportHeight) ||
           std::ranges::any_of(material.GetBlocks(), adjustsHSL);
}

bool WriteBlock(const MaterialBlock& block, std::byte* config, ShaderSourceBuilder& vertex,
                ShaderSourceBuilder& fragment) {
    if (!ImplOf(block)) {
        Debug::Trace(TraceLevel::Error, "[MaterialGL2] Block %s: a %s cannot be drawn\n", block.GetName(),
                     block.ClassName());
        return false;
    }
    BlockWriterGL2 out(block, config, vertex, fragment);
    ImplOf(block)->BuildShader(out);
    // The length is known only once the block has written itself. Checking after each block keeps
    // later ones from pasting an expression of more than 16384 characters.
    if (std::ranges::any_of(out.GetRecord().lValues,
                            [](const String& text) { return text.size() > kLongestExpression; })) {
        Debug::Trace(TraceLevel::Error, "[MaterialGL2] Block %s: the expression is too long\n", block.GetName());
        return false;
    }
    return true;
}

Ref<ShaderProgramGL2> CreateProgram(uint32_t id, const MaterialGL2::Sources& sources) {
    const auto program = MakeRef<ShaderProgramGL2>();
    program->ID = id;
    program->SetSource(ShaderType::Vertex, sources.vertex);
    program->SetSource(ShaderType::Fragment, sources.fragment);
    // The slots are set before the program is initialised, because GL heeds attribute bindings
    // only when it links.
    for (const auto& [slot, name] : sources.attributes) {
        program->SetVertexAttributeIndex(name, slot);
    }
    return program;
}

bool HasTexts(const ShaderProgramGL2& program, const MaterialGL2::Sources& sources) {
    return program.VertexSource.Value() == sources.vertex && program.FragmentSource.Value() == sources.fragment;
}

// The id is a hash of the texts alone, and the slots are not part of it. A program with equal
// texts may therefore read its attributes from other slots.
bool HasAttributes(const ShaderProgramGL2& program, const MaterialGL2::Sources& sources) {
    return std::ranges::all_of(sources.attributes, [&](const auto& attribute) {
        return program.GetAttributeLocation(attribute.name) == attribute.slot;
    });
}

// An id is only a hash, so other texts may have the same. A program whose texts do not give its id was damaged in the
// cache file.
bool HasRightToItsId(const ShaderProgramGL2& program) {
    return program.GetID() ==
           ShaderProgramGL2::GenerateID(program.VertexSource.Value(), program.FragmentSource.Value());
}

}

PrecisionQualifier::Enum GetFragmentShaderDefaultPrecisionQualitfier() {
    const String setting = PropertyManager::GetPropertyManager()->GetProperty(
        PropertyManager::FRAGMENT_SHADER_PRECISION_QUALIFIER,
        String(PropertyManager::DefaultFragmentShaderPrecisionQualifier));
    if (setting.EqualsCaseless(u"high")) {
        return PrecisionQualifier::High;
    }
    // Any other setting, even a misspelt one, means medium.
    return setting.EqualsCaseless(u"low") ? PrecisionQualifier::Low : PrecisionQualifier::Medium;
}

bool MaterialGL2::Init() {
    if (!Material::Init()) {
        return false;
    }
    // A second Init must not enter the blocks again, or each would be notified twice per draw.
    if (m_notifiedBlocks.empty()) {
        InitializeBlocks();
    }
    return true;
}

void MaterialGL2::InitializeBlocks() {
    for (const MaterialBlock* block : GetBlocks()) {
        if (const IMaterialBlockImplGL2* impl = ImplOf(*block); impl && impl->NeedsConfigShaderNotifications()) {
            m_notifiedBlocks.push_back({block, impl});
        }
    }
}

// A material outlives a device, and a program does not outlive its context.
ShaderProgramGL2* MaterialGL2::GetShader(MaterialProperty& property) const {
    auto& config = static_cast<MaterialConfigGL2&>(*property.GetConfig());
    // A failed build leaves null here, so the next call generates and compiles all over again. The
    // config owns the program; callers get a plain pointer that the next rebuild may invalidate.
    if (!config.m_program || !config.m_program->IsCompiled()) {
        config.m_program = BuildShader(config);
    }
    return config.m_program;
}

void MaterialGL2::ConfigureShader(MaterialProperty& property, ShaderProgramGL2& program) const {
    std::byte* config = property.GetConfig()->GetBytes();
    for (const auto& [block, impl] : m_notifiedBlocks) {
        if (MaterialBlock::Config& record = block->GetConfig(config); record.enabled) {
            impl->ConfigureShader(property.GetInstanceHandle(), record, program);
        }
    }
}

std::optional<MaterialGL2::Sources> MaterialGL2::GenerateSources(MaterialConfig& config) const {
    ShaderSourceBuilder vertex;
    ShaderSourceBuilder fragment;
    // In both shaders main stays open while the blocks write their statements, and closes after
    // the outputs are assigned.
    vertex.PushFunction(u"void", u"main");
    fragment.PushFunction(u"void", u"main");

    std::byte* records = config.GetBytes();
    fragment.DeclareDefaultPrecisionQualifier(
        NeedsHighPrecision(*this, records) ? PrecisionQualifier::High : GetFragmentShaderDefaultPrecisionQualitfier(),
        u"float");

    for (const MaterialBlock* block : GetBlocks()) {
        if (block->GetConfig(records).enabled && !WriteBlock(*block, records, vertex, fragment)) {
            return std::nullopt;
        }
    }
    // Read after the loop, because the blocks put their expressions into the records as they are
    // written.
    fragment.PushStatement(Format(u"gl_FragColor = %s;", GetMaterialInputLValue(records, Color_In)));
    vertex.PushStatement(Format(u"gl_Position = %s;", GetMaterialInputLValue(records, Position_In)));
    vertex.PopFunction();
    fragment.PopFunction();
    Sources sources{vertex.GenerateShader(), fragment.GenerateShader(), vertex.GetAttributeList()};
    if (std::max(sources.vertex.size(), sources.fragment.size()) > kLongestShader) {
        Debug::Trace(TraceLevel::Error, "[MaterialGL2] Material %u: the shader is too long\n", GetID());
        return std::nullopt;
    }
    return sources;
}

Ref<ShaderProgramGL2> MaterialGL2::BuildShader(MaterialConfig& config) const {
    const std::optional<Sources> sources = GenerateSources(config);
    if (!sources) {
        return nullptr;
    }
    const uint32_t id = ShaderProgramGL2::GenerateID(sources->vertex, sources->fragment);
    ShaderLibrary& library = ShaderLibrary::Instance();
    const Ref<ShaderProgramGL2> known = library.FindRef(id);
    if (known && HasTexts(*known, *sources) && HasAttributes(*known, *sources)) {
        return known;
    }

    // When other texts have taken the id, the program stays out of the library.
    Debug::Trace(TraceLevel::Warning, "Shader not found in cache\n");
    const Ref<ShaderProgramGL2> program = CreateProgram(id, *sources);
    // Decides who keeps the id. An intact program with other texts stays, since other materials
    // may use it. A damaged one, or one with the same texts but other slots, gives way to the new
    // program; whoever still holds a reference to it keeps it alive.
    const bool idIsTaken = known && HasRightToItsId(*known) && !HasTexts(*known, *sources);
    if (!idIsTaken) {
        library.Remove(id);
    }
    // A program outside the library is initialised here and belongs to this config alone, so
    // another config with the same texts builds its own.
    if (idIsTaken ? program->Init() : library.Add(program, true)) {
        return program;
    }
    Debug::Trace(TraceLevel::Error, "Vertex Shader:\n%s\n", sources->vertex);
    Debug::Trace(TraceLevel::Error, "Fragment Shader:\n%s\n", sources->fragment);
    return nullptr;
}

}
