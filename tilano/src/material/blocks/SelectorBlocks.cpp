/*
 * Stores the choice of a selector block as one word per instance, and saves and loads it. Choosers
 * and bone selectors differ here only in the tag they store it under; both load through LoadWord,
 * which hands the word to Select.
 */
#include "material/blocks/SelectorBlocks.h"

#include "content/Deserializer.h"
#include "content/Serializer.h"

namespace morvik::tilano {

void MaterialSelector::Select(std::byte* instance, uint32_t word) const {
    // The block hears of a configuration change only when the word really differs from the one
    // held.
    if (std::exchange(*GetProperty(instance), word) != word) {
        BlockConfigChanged(instance);
    }
}

bool MaterialSelector::LoadWord(std::byte* instance, Deserializer& in, Tag tag) const {
    // A failed read leaves the earlier selection standing.
    uint32_t word = 0;
    if (!in.Read(tag, word)) {
        return false;
    }
    Select(instance, word);
    return true;
}

// Words other than the two choices are possible, since LoadWord does not check the range, so
// callers must expect null.
const MaterialInput* MaterialChooser::GetChosenInput(uint32_t choice) const {
    switch (choice) {
        case ChooserChoices::Choice0:
            return GetInputs()[0];
        case ChooserChoices::Choice1:
            return GetInputs()[1];
        default:
            return nullptr;
    }
}

bool MaterialChooser::SaveInstance(const std::byte* instance, Serializer& out) const {
    return out.Write("Choice", *GetProperty(instance));
}

bool MaterialChooser::LoadInstance(std::byte* instance, Deserializer& in) const {
    return LoadWord(instance, in, "Choice");
}

bool MaterialBoneSelector::SaveInstance(const std::byte* instance, Serializer& out) const {
    return out.Write("Config", *GetProperty(instance));
}

bool MaterialBoneSelector::LoadInstance(std::byte* instance, Deserializer& in) const {
    return LoadWord(instance, in, "Config");
}

}
