// Any bytes as a font's character map.

#include "text/fonts/CMAPMapper.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace morvik;

    const auto mapper = tilano::CMAPMapper::createUnicodeMapper(std::as_bytes(std::span(data, size)));
    if (!mapper) {
        return 0;
    }
    for (const CodePoint character : {kInvalidCodePoint, 0, 0xffff, 0x10000, 0x10ffff}) {
        mapper->unicodeToGlyph(character);
    }
    // The table's own numbers are the edges of its ranges.
    for (size_t at = 0; at + 1 < size; at += 2) {
        const CodePoint character = data[at] << 8 | data[at + 1];
        mapper->unicodeToGlyph(character);
        mapper->unicodeToGlyph(character + 0x10000);
    }
    return 0;
}
