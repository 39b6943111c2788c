#pragma once

#include "core/text/TextView.h"

#include <algorithm>
#include <cstdlib>

// From one encoding to another, for strings and printing. Text that already has the wanted encoding is copied unit
// for unit; otherwise whatever is broken becomes the replacement character.

namespace morvik {

// Calls the visitor with an object of the encoding's class.
template <class Visitor>
decltype(auto) VisitEncoding(EncodingId id, Visitor visitor) {
    switch (id) {
        case EncodingId::UTF16:
            return visitor(UTF16Encoding());
        case EncodingId::UTF8:
            return visitor(UTF8Encoding());
        case EncodingId::ASCII:
            return visitor(ASCIIEncoding());
        case EncodingId::Java:
            return visitor(JavaEncoding());
        case EncodingId::UTF32:
            return visitor(UTF32Encoding());
    }
    std::abort();
}

// Enough units for the text in that encoding. It may be more than are needed, where counting would cost a pass.
int64_t RoomToTranscode(TextView text, EncodingId encoding);

// Writes as many units as it returns.
int Transcode(TextView text, EncodingId encoding, void* units, int room);

template <class Unit>
std::basic_string<Unit> Transcoded(TextView text, EncodingId encoding) {
    const auto room = static_cast<int>(std::min<int64_t>(RoomToTranscode(text, encoding), INT_MAX));
    std::basic_string<Unit> result(room, Unit());
    result.resize(Transcode(text, encoding, result.data(), room));
    return result;
}

}
