// How libFuzzer changes a content file: as a tree of records. Bytes changed at random mostly break a size or a tag,
// which hides all that lies behind it, and seldom give a number that is worth trying.

#include "fuzz/Mutating.h"

#include "content/ContentFormat.h"

#include <bit>
#include <limits>
#include <map>
#include <vector>

namespace morvik::fuzz {
namespace {

using tilano::ContentHeader;
using tilano::tilanoNode;

struct Record {
    uint32_t type = tilanoNode::Element;
    uint32_t tag = 0;
    std::string value;
    std::vector<Record> children;
};

struct Place {
    Record* parent;
    size_t index;

    Record& Get() const { return parent->children[index]; }
};

using PlacesByTag = std::map<uint32_t, std::vector<Place>>;

void ReadChildren(std::string_view bytes, Record& parent) {
    for (tilanoNode head; bytes.size() >= sizeof head;) {
        std::memcpy(&head, bytes.data(), sizeof head);
        const std::string_view payload = bytes.substr(sizeof head, head.size);
        Record& record = parent.children.emplace_back(Record{.type = head.type, .tag = head.tag});
        if (head.type == tilanoNode::Element) {
            ReadChildren(payload, record);
        } else {
            record.value = payload;
        }
        bytes.remove_prefix(std::min(bytes.size(), sizeof head + tilanoNode::Padded(head.size)));
    }
}

// The file's header is the value of the result, and its root the child.
Record Read(std::string_view bytes) {
    Record file{.value = std::string(bytes.substr(0, sizeof(ContentHeader)))};
    ReadChildren(bytes.substr(file.value.size()), file);
    return file;
}

std::string Payload(const Record& record) {
    std::string bytes = record.value;
    for (const Record& child : record.children) {
        const std::string payload = Payload(child);
        const tilanoNode head{child.type, static_cast<uint32_t>(payload.size()), child.tag};
        bytes.append(reinterpret_cast<const char*>(&head), sizeof head).append(payload);
        bytes.resize(tilanoNode::Padded(bytes.size()));
    }
    return bytes;
}

void Index(Record& parent, PlacesByTag& places) {
    for (size_t index = 0; index < parent.children.size(); ++index) {
        places[parent.children[index].tag].push_back({&parent, index});
        Index(parent.children[index], places);
    }
}

PlacesByTag Index(Record& file) {
    PlacesByTag places;
    Index(file, places);
    return places;
}

// An integer or a real of the kind at which code tends to break.
uint32_t TellingWord(Dice& dice) {
    using Limits = std::numeric_limits<float>;
    constexpr uint32_t kIntegers[] = {255, 256, 4096, 30'000, 65'536, 1 << 24, INT32_MAX, 1u << 31, ~1u, ~0u};
    constexpr float kReals[] = {
        Limits::min(),      1e-6f, 0.5f, 1, 2, 30, 90, 1e3f, 3e4f, 1e6f, 1e10f, Limits::max(), Limits::infinity(),
        Limits::quiet_NaN()};
    switch (dice.Below(4)) {
        case 0:
            return dice.Below(dice.OneIn(2) ? 3 : 32);  // switches and enumerations
        case 1:
            return dice.Pick(kIntegers);
        default:
            return std::bit_cast<uint32_t>(dice.Pick(kReals) * (dice.OneIn(4) ? -1 : 1));
    }
}

void ChangeValue(std::string& value, Dice& dice) {
    constexpr size_t kWord = sizeof(uint32_t);
    if (value.size() == sizeof(bool)) {
        value[0] = !value[0];
    } else if (value.size() < kWord || dice.OneIn(4)) {
        MutateBytes(value);
    } else {
        const uint32_t word = TellingWord(dice);
        const size_t count = value.size() / kWord;
        const size_t first = dice.Below(count);
        const size_t end = dice.OneIn(4) ? count : first + 1;  // a size is large only when all its sides are
        for (size_t index = first; index < end; ++index) {
            std::memcpy(&value[index * kWord], &word, kWord);
        }
    }
}

// Puts a copy of a record into an element like the one that it comes from. Rare tags get as many turns as common ones.
void Graft(const PlacesByTag& donors, const PlacesByTag& places, Dice& dice) {
    const Place donor = dice.Pick(dice.Pick(donors).second);
    if (const auto homes = places.find(donor.parent->tag); homes != places.end()) {
        std::vector<Record>& children = dice.Pick(homes->second).Get().children;
        children.insert(children.begin() + dice.Below(children.size() + 1), Record(donor.Get()));
    }
}

// Mostly changes the value of a property. Otherwise a record is dropped, replaced by one of its tag, or grafted.
void Mutate(Record& file, Dice& dice) {
    const PlacesByTag places = Index(file);
    const auto propertyValues = places.find(NameHash("Value"));
    const auto& alike =
        propertyValues != places.end() && !dice.OneIn(4) ? propertyValues->second : dice.Pick(places).second;
    const Place place = dice.Pick(alike);
    if (place.Get().type != tilanoNode::Element && !dice.OneIn(8)) {
        ChangeValue(place.Get().value, dice);
    } else if (dice.OneIn(3)) {
        place.parent->children.erase(place.parent->children.begin() + place.index);
    } else if (dice.OneIn(2)) {
        place.Get() = Record(dice.Pick(alike).Get());
    } else {
        Graft(places, places, dice);
    }
}

}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t maxSize, unsigned seed) {
    Dice dice(seed);
    Record file = Read(AsText(data, size));
    if (file.children.empty() || dice.OneIn(kRunsForEachRawMutation)) {
        return LLVMFuzzerMutate(data, size, maxSize);
    }
    constexpr size_t kMostChanges = 8;  // a run is dear, and one change seldom hides another
    for (size_t left = 1 + dice.Below(kMostChanges); left > 0 && !file.children.empty(); --left) {
        Mutate(file, dice);
    }
    return Deliver(Payload(file), data, maxSize);
}

extern "C" size_t LLVMFuzzerCustomCrossOver(const uint8_t* data, size_t size, const uint8_t* otherData,
                                            size_t otherSize, uint8_t* out, size_t maxSize, unsigned seed) {
    Dice dice(seed);
    Record file = Read(AsText(data, size));
    Record other = Read(AsText(otherData, otherSize));
    const PlacesByTag donors = Index(other);
    if (donors.empty()) {
        return 0;
    }
    Graft(donors, Index(file), dice);
    return Deliver(Payload(file), out, maxSize);
}

}
