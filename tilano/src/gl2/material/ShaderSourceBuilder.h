#pragma once

#include "core/text/StringEncoded.h"

#include <vector>

namespace morvik::tilano {

struct VariableQualifier {
    enum Enum { Const, Attribute, Uniform, Varying };
};
struct ParameterQualifier {
    enum Enum { In, Out, InOut };
};
struct PrecisionQualifier {
    enum Enum { High, Medium, Low };
};
struct ExtensionBehavior {
    enum Enum { Require, Enable, Warn, Disable };
};

// Collects the pieces of one GLSL shader as the blocks of a material write them, and prints them in a fixed layout.
// The text decides a program's id, and with it whether a cached program is found.
// Whatever declares a name returns its full name: within the scope of a block, that block's name and "_" come first.
class ShaderSourceBuilder {
public:
    struct Attribute {
        uint32_t slot;
        String name;
    };

    void PushMaterialBlockScope(const String& blockName);
    void PopMaterialBlockScope();

    // Empty, after a trace, for a name with other characters than letters, digits and "_".
    String CreateScopedFullName(const String& name) const;
    static bool ValidateIdentifier(const String& name);

    void DeclarePragma(const String& text);
    void DeclareExtension(ExtensionBehavior::Enum behavior, const String& name);
    void DeclareDefaultPrecisionQualifier(PrecisionQualifier::Enum precision, const String& type);
    void DeclareFunction(const String& prototype);

    // An array when there is more than one element.
    String DeclareGlobalVariable(VariableQualifier::Enum qualifier, const String& type, const String& name,
                                 uint32_t elementCount = 1, const String& suffix = {});

    // Gives a declared attribute the next free location.
    uint32_t ReserveAttributeSlot(const String& fullName);
    std::vector<Attribute> GetAttributeList() const;

    // Parameters, locals and statements go to the function that was pushed last and is still open.
    // The first function, which is "main", is printed last.
    String PushFunction(const String& returnType, const String& name);
    void PopFunction();
    String PushFunctionParameter(ParameterQualifier::Enum qualifier, const String& type, const String& name);
    String DeclareLocalVariable(const String& type, const String& name, const String& initializer = {});  // "= ..."
    String DeclareLocalArray(const String& type, const String& name, uint32_t elementCount);
    void PushStatement(const String& text);
    // The statements between these two stand in braces of their own.
    void PushScope();
    void PopScope();

    String GenerateShader() const;

private:
    struct GlobalVariable {
        String ToString() const;

        VariableQualifier::Enum qualifier;
        String type;
        String name;
        uint32_t elementCount;
        String suffix;
        uint32_t attributeSlot = 0;
    };
    struct FunctionDeclaration {
        String ToString() const;

        String returnType;
        String name;
        String parameters;
        String body;
        int depth = 1;  // of the innermost open scope
    };

    FunctionDeclaration& CurrentFunction() { return m_functions[m_openFunctions.back()]; }
    String PrintGlobals() const;

    std::vector<String> m_blockScopes;
    String m_pragmas;
    String m_extensions;
    String m_precisions;
    String m_prototypes;
    std::vector<GlobalVariable> m_globals;
    uint32_t m_nextAttributeSlot = 0;
    std::vector<FunctionDeclaration> m_functions;
    std::vector<size_t> m_openFunctions;
};

}
