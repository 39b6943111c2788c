#pragma once

#include "gl2/material/ShaderSourceBuilder.h"
#include "gl2/material/blocks/BlockConfigGL2.h"

#include <initializer_list>

namespace morvik::tilano {

// The GLSL for the output that the input reads; empty when that has none in this variant.
String GetMaterialInputLValue(const std::byte* config, const MaterialInput& input);

// One stage of the shader as one block writes into it: all that is declared gets the block's name as a prefix.
// In code, "$" stands for that prefix, so "$color" is what was declared as "color"; the rest is a printf-style format.
class BlockScopeGL2 {
public:
    struct Parameter {
        String type;
        String name;
    };

    BlockScopeGL2(ShaderSourceBuilder& builder, const String& blockName);
    ~BlockScopeGL2();
    BlockScopeGL2(const BlockScopeGL2&) = delete;
    BlockScopeGL2& operator=(const BlockScopeGL2&) = delete;

    ShaderSourceBuilder* operator->() const { return &m_builder; }

    template <typename... Arguments>
    String Code(const String& format, const Arguments&... arguments) const {
        return format.Replace(u"$", m_prefix).Format(arguments...);
    }

    // Declares a variable of the open function, with that code as its value.
    template <typename... Arguments>
    String Local(const String& type, const String& name, const String& value, const Arguments&... arguments) const {
        return m_builder.DeclareLocalVariable(type, name, u" = " + Code(value, arguments...));
    }

    // Defines a function; its statements are code without arguments.
    String Function(const String& returnType, const String& name, std::initializer_list<Parameter> parameters,
                    const std::vector<String>& statements) const;

private:
    ShaderSourceBuilder& m_builder;
    String m_prefix;
};

// What a block has at hand while it writes its part of a variant's two shaders. The blocks that feed it have written
// theirs. It sees no node's values, only its word of the variant's key: one variant is one text.
class BlockWriterGL2 {
public:
    BlockWriterGL2(const MaterialBlock& block, std::byte* config, ShaderSourceBuilder& vertex,
                   ShaderSourceBuilder& fragment);

    uint32_t GetKey() const { return m_record.key; }
    BlockConfigGL2& GetRecord() const { return m_record; }

    // Open one at a time for each stage.
    BlockScopeGL2 Vertex() const { return {m_vertex, m_block.GetName()}; }
    BlockScopeGL2 Fragment() const { return {m_fragment, m_block.GetName()}; }
    ShaderSourceBuilder& UnscopedVertex() const { return m_vertex; }

    String Read(const MaterialInput& input) const { return GetMaterialInputLValue(m_config, input); }

    // A call of the function with all the block's inputs, in their order.
    String CallWithInputs(const String& function) const;

    // Records the GLSL for an output, or for the block's only one.
    void Yield(const MaterialOutput& output, const String& lValue) { m_record.lValues[output.GetIndex()] = lValue; }
    void Yield(const String& lValue) { m_record.lValues.front() = lValue; }

private:
    const MaterialBlock& m_block;
    std::byte* m_config;
    BlockConfigGL2& m_record;
    ShaderSourceBuilder& m_vertex;
    ShaderSourceBuilder& m_fragment;
};

}
