/*
 * Forms GLSL expressions for choosers, operators, swizzles and a few simple conversions. Each
 * WriteGLSL reads its inputs as text, combines them and yields the new text, so a chain of blocks
 * grows into one nested expression. An output that gets no text stays empty for its readers.
 */
#include "gl2/material/blocks/ExpressionBlocksGL2.h"

namespace morvik::tilano {
namespace {

// Empty for a component that a vector of that size lacks. Two components go by x and y only.
String GetChannelSubscript(SwizzlerChannelConfig::Enum channel, size_t vectorSize) {
    const String letters = u"rgbaxyzw";
    const size_t letter = channel - SwizzlerChannelConfig::R;
    // The remainder by 4 maps both letter sets to a component number: Y is letter 5, so component
    // 1, which a vector of two has. G is component 1 as well but is turned down for that size.
    const bool accepted = channel <= SwizzlerChannelConfig::W && letter % 4 < vectorSize &&
                          (vectorSize > 2 || channel >= SwizzlerChannelConfig::X);
    return accepted ? letters.Sub(letter, 1) : String::Empty();
}

}

// Two minus signs in a row would be a decrement.
String NegatedGLSL(const String& operand) {
    return Format(operand.BeginsWith(u"-") ? u"(- %s)" : u"(-%s)", operand);
}

void WriteGLSL(const MaterialChooser& block, BlockWriterGL2& out) {
    // A key that chooses no input leaves the output empty.
    if (const MaterialInput* chosen = block.GetChosenInput(out.GetKey())) {
        out.Yield(out.Read(*chosen));
    }
}

void WriteGLSL(const MaterialBinaryOperator& block, BlockWriterGL2& out) {
    const String left = out.Read(*block.GetInputs().front());
    const String right = out.Read(*block.GetInputs().back());
    const String word = BinaryOperation::GetWord(block.Operation);
    switch (block.Operation) {
        case BinaryOperation::ChooseLeft:
            return out.Yield(left);
        case BinaryOperation::ChooseRight:
            return out.Yield(right);
        case BinaryOperation::Dot:
        case BinaryOperation::Cross:
        case BinaryOperation::Pow:
        case BinaryOperation::Min:
        case BinaryOperation::Max:
        case BinaryOperation::Step:
            // For these operations the word is the name of a GLSL function; for those in the
            // default case it is an infix operator.
            return out.Yield(out.CallWithInputs(word));
        default:
            // The brackets keep the expression whole when a reader pastes it beside an operator
            // that binds tighter.
            return out.Yield(Format(u"(%s %s %s)", left, word, right));
    }
}

void WriteGLSL(const MaterialSwizzler& block, BlockWriterGL2& out) {
    String selection = out.Read(*block.GetInputs().front()) + u".";
    for (size_t i = 0; i < block.GetSize() && block.Channels[i] != SwizzlerChannelConfig::None; ++i) {
        // The selection grows by one letter a round, and each length goes to the output of that
        // size: R, G, B yield v.r, v.rg and v.rgb. Outputs past the first None stay empty.
        selection += GetChannelSubscript(block.Channels[i], block.GetSize());
        out.Yield(block.GetOutputOfSize(i + 1), selection);
    }
}

void WriteGLSL(const MaterialBlock_Splitter4& block, BlockWriterGL2& out) {
    const String vector = out.Read(block.Vector4_In);
    out.Yield(block.Channel0_Out, vector + u".r");
    out.Yield(block.Channel1_Out, vector + u".g");
    out.Yield(block.Channel2_Out, vector + u".b");
    out.Yield(block.Channel3_Out, vector + u".a");
}

void WriteGLSL(const MaterialBlock_FloatToInt&, BlockWriterGL2& out) {
    // The GLSL constructor drops the fraction, so 2.7 becomes 2.
    out.Yield(out.CallWithInputs(u"int"));
}

void WriteGLSL(const MaterialBlock_FragmentPosition&, BlockWriterGL2& out) {
    // This built-in exists only in the fragment stage, so no vertex code may read the output.
    out.Yield(u"gl_FragCoord");
}

}
