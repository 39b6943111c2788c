/*
 * Turns what a block writes into calls on a stage's builder, and hands its outputs' GLSL on to the
 * blocks it feeds. The writer's constructor gives each output an empty entry, Yield fills it, and
 * a reader reaches it from its input through the peer block's record. A scope encloses what the
 * block declares in one stage.
 */
#include "gl2/material/blocks/BlockWriterGL2.h"

namespace morvik::tilano {

String GetMaterialInputLValue(const std::byte* config, const MaterialInput& input) {
    const auto& lValues = static_cast<const BlockConfigGL2&>(input.GetPeerParent()->GetConfig(config)).lValues;
    const size_t output = input.GetPeerOutput()->GetIndex();
    // The bounds check also covers a block whose writer has not been made yet, as its list is
    // still empty.
    return output < lValues.size() ? lValues[output] : String::Empty();
}

BlockScopeGL2::BlockScopeGL2(ShaderSourceBuilder& builder, const String& blockName) : m_builder(builder) {
    m_builder.PushMaterialBlockScope(blockName);
    m_prefix = m_builder.CreateScopedFullName(u"");
}

BlockScopeGL2::~BlockScopeGL2() {
    m_builder.PopMaterialBlockScope();
}

String BlockScopeGL2::Function(const String& returnType, const String& name,
                               std::initializer_list<Parameter> parameters,
                               const std::vector<String>& statements) const {
    const String fullName = m_builder.PushFunction(returnType, name);
    for (const Parameter& parameter : parameters) {
        m_builder.PushFunctionParameter(ParameterQualifier::In, parameter.type, parameter.name);
    }
    for (const String& statement : statements) {
        m_builder.PushStatement(Code(statement));
    }
    m_builder.PopFunction();
    return fullName;
}

BlockWriterGL2::BlockWriterGL2(const MaterialBlock& block, std::byte* config, ShaderSourceBuilder& vertex,
                               ShaderSourceBuilder& fragment)
    : m_block(block),
      m_config(config),
      m_record(static_cast<BlockConfigGL2&>(block.GetConfig(config))),
      m_vertex(vertex),
      m_fragment(fragment) {
    m_record.lValues.assign(block.GetOutputs().size(), String::Empty());
}

String BlockWriterGL2::CallWithInputs(const String& function) const {
    String call = function + u"(";
    for (const MaterialInput* input : m_block.GetInputs()) {
        // The last input brings the closing bracket, so the block needs at least one: inputs x and
        // y give f(x, y).
        call += Read(*input) + (input == m_block.GetInputs().back() ? u")" : u", ");
    }
    return call;
}

}
