// How libFuzzer changes a JSON text: value by value. Bytes changed at random would mostly try the parser, which is not
// ours.

#include "fuzz/Mutating.h"

#include "highlight/theme/JsonText.h"

namespace morvik::fuzz {
namespace {

// Puts the value itself first, then all that lies below it. The pointers lead into the document
// and hold only until it changes, so Mutate collects them anew and makes a single change.
void Collect(Json::Value& value, std::vector<Json::Value*>& values) {
    values.push_back(&value);
    for (Json::Value& child : value) {
        Collect(child, values);
    }
}

// The array must not be empty, since Below(0) would divide by zero; Mutate sees to that.
void ChangeArray(Json::Value& array, Dice& dice) {
    const auto index = static_cast<Json::ArrayIndex>(dice.Below(array.size()));
    if (Json::Value removed; dice.OneIn(3)) {
        array.removeIndex(index, &removed);
        return;
    }
    // A copy, because an insertion shifts the elements and a reference could then name another
    // one.
    const Json::Value element = array[index];
    for (size_t copies = dice.OneIn(8) ? dice.Below(200) : 1; copies > 0; --copies) {
        array.insert(dice.Below(array.size() + 1), element);
    }
}

void Mutate(Json::Value& document, Dice& dice) {
    constexpr double kNumbers[] = {0, 1, 2, 3, -1, 0.5, 450, 1000, 9000, 1e6, INT32_MAX, 1u << 31, UINT32_MAX, 1e300};
    std::vector<Json::Value*> values;
    Collect(document, values);
    Json::Value& value = *dice.Pick(values);
    if (dice.OneIn(4)) {
        // The copy is complete before the assignment, as the value picked may lie around this one,
        // or be it.
        value = dice.OneIn(4) ? Json::Value() : Json::Value(*dice.Pick(values));
    } else if (value.isArray() && !value.empty()) {
        ChangeArray(value, dice);
    } else if (value.isString()) {
        std::string text = value.asString();
        MutateBytes(text);
        value = text;
    } else {
        // Objects, empty arrays and nulls end here too, so a whole object can become one number.
        value = dice.Pick(kNumbers);
    }
}

}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize, unsigned seed) {
    Dice dice(seed);
    Json::Value document;
    std::string errors;
    if (dice.OneIn(kRunsForEachRawMutation) || !zarvo::ParseJsonText(AsText(data, size), document, errors)) {
        return LLVMFuzzerMutate(data, size, maxSize);
    }
    Mutate(document, dice);
    return Deliver(zarvo::WriteJsonText(document), data, maxSize);
}

}
