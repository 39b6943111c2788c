/*
 * Gives binary operations their words and compares, saves and loads the operator block by its
 * operation.
 */
#include "material/blocks/ArithmeticBlocks.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

namespace morvik::tilano {

// The table is indexed by the enum value, so both must keep the same order. A value past the
// twelfth word yields an empty string.
String BinaryOperation::GetWord(Enum operation) {
    static constexpr const char16_t* kWords[] = {u"+",   u"-",   u"*",   u"/",          u"dot",         u"cross",
                                                 u"pow", u"min", u"max", u"chooseleft", u"chooseright", u"step"};
    return operation < std::size(kWords) ? kWords[operation] : u"";
}

bool MaterialBinaryOperator::operator==(const MaterialBlock& other) const {
    // The cast relies on the base comparison to have ruled out other classes.
    return MaterialBlock::operator==(other) && Operation == static_cast<const MaterialBinaryOperator&>(other).Operation;
}

bool MaterialBinaryOperator::Save(Serializer& out) const {
    return MaterialBlock::Save(out) && out.Write("Operation", Operation);
}

bool MaterialBinaryOperator::Load(Deserializer& in) {
    return MaterialBlock::Load(in) && in.Read("Operation", Operation);
}

}
