#pragma once

#include <cstdint>
#include <string_view>

namespace morvik {

// The key of everything that has a name: classes, tags, attributes, properties, ports, styles. Content files store
// it, so it can never change. It is djb2 over code points, cut to 31 bits.
class NameHasher {
public:
    constexpr void Add(int32_t codePoint) { m_state = m_state * 33 + static_cast<uint32_t>(codePoint); }
    constexpr uint32_t Value() const { return m_state & 0x7fffffff; }

private:
    uint32_t m_state = 5381;
};

// For names spelled in code. Of a name in ASCII that is not empty, a string's Hash() gives the same.
constexpr uint32_t NameHash(std::string_view name) {
    NameHasher hasher;
    for (const char byte : name) {
        hasher.Add(static_cast<int8_t>(byte));
    }
    return hasher.Value();
}

constexpr uint32_t NameHash(std::u16string_view name) {
    NameHasher hasher;
    for (const char16_t unit : name) {
        hasher.Add(unit);
    }
    return hasher.Value();
}

}
