#include "gl2/material/ShaderSourceBuilder.h"

#include "core/diagnostics/Trace.h"

#include <algorithm>

namespace morvik::tilano {
namespace {

// By the enumerators.
constexpr const char16_t* kVariableQualifiers[] = {u"const ", u"attribute ", u"uniform ", u"varying "};
// A plain parameter needs no word, as GLSL takes it for "in".
constexpr const char16_t* kParameterQualifiers[] = {u"", u"out ", u"inout "};
constexpr const char16_t* kPrecisions[] = {u"highp", u"mediump", u"lowp"};
constexpr const char16_t* kBehaviors[] = {u"require", u"enable", u"warn", u"disable"};

// Lines that an empty one sets off from what follows, if there are any.
String Section(const String& lines) {
    // An empty section stays empty and so leaves no stray blank line in the text.
    return lines.empty() ? lines : lines + u"\n";
}

}

void ShaderSourceBuilder::PushMaterialBlockScope(const String& blockName) {
    // Each entry holds the whole prefix, so only the last one is ever read: within "A", pushing
    // "B" stores "A_B", and a variable "c" becomes "A_B_c".
    m_blockScopes.push_back(CreateScopedFullName(blockName));
}

void ShaderSourceBuilder::PopMaterialBlockScope() {
    m_blockScopes.pop_back();
}

String ShaderSourceBuilder::CreateScopedFullName(const String& name) const {
    const String trimmed = name.empty() ? String::Empty() : name.Trim();
    if (!ValidateIdentifier(trimmed)) {
        Debug::Trace(TraceLevel::Error, "Invalid identifier\n");
        return String::Empty();
    }
    return m_blockScopes.empty() ? trimmed : m_blockScopes.back() + u"_" + trimmed;
}

bool ShaderSourceBuilder::ValidateIdentifier(const String& name) {
    return std::ranges::all_of(name.View(), [](char16_t c) {
        return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c >= u'0' && c <= u'9') || c == u'_';
    });
}

void ShaderSourceBuilder::DeclarePragma(const String& text) {
    m_pragmas += Format(u"#pragma %s\n", text.Trim());
}

void ShaderSourceBuilder::DeclareExtension(ExtensionBehavior::Enum behavior, const String& name) {
    m_extensions += Format(u"#extension %s : %s\n", name.Trim(), kBehaviors[behavior]);
}

void ShaderSourceBuilder::DeclareDefaultPrecisionQualifier(PrecisionQualifier::Enum precision, const String& type) {
    m_precisions += Format(u"precision %s %s;\n", kPrecisions[precision], type.Trim());
}

void ShaderSourceBuilder::DeclareFunction(const String& prototype) {
    m_prototypes += Format(u"%s;\n", prototype.Trim());
}

String ShaderSourceBuilder::DeclareGlobalVariable(VariableQualifier::Enum qualifier, const String& type,
                                                  const String& name, uint32_t elementCount, const String& suffix) {
    m_globals.push_back({qualifier, type.Trim(), CreateScopedFullName(name), elementCount, suffix.Trim()});
    return m_globals.back().name;
}

uint32_t ShaderSourceBuilder::ReserveAttributeSlot(const String& fullName) {
    // The name must be the full one that DeclareGlobalVariable returned; the result of the search
    // is used without a check.
    const auto global = std::ranges::find_if(m_globals, [&](const auto& each) { return each.name == fullName; });
    return global->attributeSlot = m_nextAttributeSlot++;
}

std::vector<ShaderSourceBuilder::Attribute> ShaderSourceBuilder::GetAttributeList() const {
    std::vector<Attribute> attributes;
    for (const GlobalVariable& global : m_globals) {
        // An attribute's slot is 0 until ReserveAttributeSlot has been called for it, so that has
        // to happen before this list is taken.
        if (global.qualifier == VariableQualifier::Attribute) {
            attributes.push_back({global.attributeSlot, global.name});
        }
    }
    return attributes;
}

String ShaderSourceBuilder::PushFunction(const String& returnType, const String& name) {
    // An index is kept and not a pointer, because pushing a nested function can move the elements
    // of m_functions. Popping closes a function but leaves it in m_functions for printing.
    m_openFunctions.push_back(m_functions.size());
    m_functions.push_back({returnType.Trim(), CreateScopedFullName(name)});
    return m_functions.back().name;
}

void ShaderSourceBuilder::PopFunction() {
    m_openFunctions.pop_back();
}

String ShaderSourceBuilder::PushFunctionParameter(ParameterQualifier::Enum qualifier, const String& type,
                                                  const String& name) {
    const String fullName = CreateScopedFullName(name);
    String& parameters = CurrentFunction().parameters;
    // Two calls build a list such as "vec2 uv, out vec4 color".
    const char16_t* separator = parameters.empty() ? u"" : u", ";
    parameters += Format(u"%s%s%s %s", separator, kParameterQualifiers[qualifier], type.Trim(), fullName);
    return fullName;
}

String ShaderSourceBuilder::DeclareLocalVariable(const String& type, const String& name, const String& initializer) {
    const String fullName = CreateScopedFullName(name);
    // The initializer brings its own equals sign: "= 1.0" for a float x gives "float x = 1.0;".
    const String assignment = initializer.Trim();
    PushStatement(assignment.empty() ? Format(u"%s %s;", type.Trim(), fullName)
                                     : Format(u"%s %s %s;", type.Trim(), fullName, assignment));
    return fullName;
}

String ShaderSourceBuilder::DeclareLocalArray(const String& type, const String& name, uint32_t elementCount) {
    const String fullName = CreateScopedFullName(name);
    PushStatement(Format(u"%s %s[%d];", type.Trim(), fullName, elementCount));
    return fullName;
}

void ShaderSourceBuilder::PushStatement(const String& text) {
    FunctionDeclaration& function = CurrentFunction();
    // Depth starts at 1, so a statement directly in a function is indented by four blanks, and one
    // inside a PushScope by eight.
    for (int level = 0; level < function.depth; ++level) {
        function.body += u"    ";
    }
    function.body += text.Trim() + u"\n";
}

void ShaderSourceBuilder::PushScope() {
    // The brace is written before the depth grows, and PopScope lowers the depth before it writes
    // its own, so both stand at the level of the surrounding code.
    PushStatement(u"{");
    ++CurrentFunction().depth;
}

void ShaderSourceBuilder::PopScope() {
    --CurrentFunction().depth;
    PushStatement(u"}");
}

String ShaderSourceBuilder::GenerateShader() const {
    // The order matters to GLSL: extensions must precede any ordinary code, default precisions the
    // declarations that rely on them, and globals and prototypes the functions that use them.
    String text = Section(m_pragmas) + Section(m_extensions);
    if (!m_precisions.empty()) {
        text += Format(u"#ifdef GL_ES\n%s#endif\n\n", m_precisions);
    }
    text += Section(PrintGlobals()) + Section(m_prototypes);
    // Starts at the second function and wraps round to the first: three functions are printed as
    // 1, 2, 0, so main follows those it may call. With no functions the loop does not run, and
    // nothing is divided by zero.
    for (size_t i = 1; i <= m_functions.size(); ++i) {
        text += m_functions[i % m_functions.size()].ToString();
    }
    return text;
}

String ShaderSourceBuilder::PrintGlobals() const {
    // Sorted by type and then name, so that the order in which blocks declare their globals does
    // not alter the text and thereby the program's id. A copy is sorted because GetAttributeList
    // goes by the order of declaration.
    std::vector<GlobalVariable> sorted = m_globals;
    std::ranges::sort(sorted, [](const GlobalVariable& a, const GlobalVariable& b) {
        return a.type == b.type ? a.name < b.name : a.type < b.type;
    });
    String lines;
    for (const GlobalVariable& global : sorted) {
        lines += global.ToString();
    }
    return lines;
}

String ShaderSourceBuilder::GlobalVariable::ToString() const {
    // Counts of 0 and 1 both give a plain variable.
    const String brackets = elementCount > 1 ? Format(u"[%d]", elementCount) : String();
    return Format(u"%s%s %s", kVariableQualifiers[qualifier], type, name) + brackets + suffix + u";\n";
}

String ShaderSourceBuilder::FunctionDeclaration::ToString() const {
    const String head = Format(u"%s %s(", returnType, name) + parameters + u")";
    // A function without statements is printed as a mere prototype, without braces.
    return body.empty() ? head + u";\n" : Format(u"%s\n{\n%s}\n\n", head, body);
}

}
