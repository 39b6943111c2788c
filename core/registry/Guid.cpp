#include "core/registry/Guid.h"

#include <uuid/uuid.h>

#include <bit>

namespace morvik {

const Guid& Guid::Null() {
    static constexpr Guid null;
    return null;
}

Guid Guid::GenerateNew() {
    uuid_t bytes;
    uuid_generate(bytes);
    return std::bit_cast<Guid>(bytes);
}

String Guid::ToString() const {
    return Format(u"{%04hx%04hx-%04hx-%04hx-%04hx-%04hx%04hx%04hx}", words[7], words[6], words[5], words[4], words[3],
                  words[2], words[1], words[0]);
}

uint32_t Guid::Hash() const {
    NameHasher hasher;
    for (const uint16_t word : words) {
        hasher.Add(word);
    }
    return hasher.Value();
}

}
