/*
 * Converts text between encodings in two steps: RoomToTranscode says how many units to provide,
 * then Transcode fills them. Text already in the wanted form is copied, UTF-8 to UTF-16 is tried
 * with ICU, and the rest goes character by character through the view's Next.
 */
#include "core/text/Transcode.h"

#include <unicode/ustring.h>

#include <optional>

namespace morvik {
namespace {

bool IsPlain(TextView text, EncodingId encoding) {
    return text.Encoding() == encoding && text.Mapping() == CaseMapping::None;
}

bool IsUtf8ToUtf16(TextView text, EncodingId encoding) {
    return IsPlain(text, EncodingId::UTF8) && encoding == EncodingId::UTF16;
}

// Errs towards true. It has no branch, so that it runs on vectors.
bool MayHoldNoncharacter(std::u16string_view text) {
    uint16_t found = 0;
    for (const uint16_t unit : text) {
        // The subtraction wraps below the block, so one comparison tests both ends: 0xFDCF becomes
        // 0xFFFF and fails.
        const bool inReservedBlock = static_cast<uint16_t>(unit - 0xFDD0) <= 0xFDEF - 0xFDD0;
        const bool endsPlane = (unit | 0x2001) == 0xFFFF;  // FFFE, FFFF, and the trail surrogates DFFE, DFFF
        found |= static_cast<uint16_t>(inReservedBlock) | static_cast<uint16_t>(endsPlane);
    }
    return found != 0;
}

// ICU is much faster than going by characters, but agrees with us only about faultless text.
std::optional<int> WidenFaultlessUtf8(TextView text, char16_t* units, int room) {
    UErrorCode status = U_ZERO_ERROR;
    int32_t length = 0;
    u_strFromUTF8(units, room, &length, static_cast<const char*>(text.Pointer()), text.Length(), &status);
    // The status must be tested first, because after an overflow the length is what ICU would have
    // needed, not what it wrote. A result that exactly fills the room is merely a warning and
    // passes.
    if (U_FAILURE(status) || MayHoldNoncharacter({units, static_cast<size_t>(length)})) {
        return std::nullopt;
    }
    return length;
}

template <class Encoding>
int TranscodeTo(TextView text, typename Encoding::Unit* units, int room) {
    int written = 0;
    if (IsPlain(text, Encoding::id)) {
        written = std::min(text.Length(), room);
        std::copy_n(static_cast<const Encoding::Unit*>(text.Pointer()), written, units);
        return written;
    }
    for (int position = 0; position < text.Length();) {
        Encoding::PutNextChar(units, written, room, text.Next(position));
    }
    return written;
}

}

int64_t RoomToTranscode(TextView text, EncodingId encoding) {
    // UTF-16 never needs more units than UTF-8 has bytes: three bytes become one unit, four become
    // two, and a broken byte becomes one replacement.
    if (IsPlain(text, encoding) || IsUtf8ToUtf16(text, encoding)) {
        return text.Length();
    }
    return VisitEncoding(encoding, [&]<class Encoding>(Encoding) {
        int64_t units = 0;
        for (int position = 0; position < text.Length();) {
            units += Encoding::GetElementCount(text.Next(position));
        }
        return units;
    });
}

int Transcode(TextView text, EncodingId encoding, void* units, int room) {
    if (IsUtf8ToUtf16(text, encoding)) {
        // When ICU's result is refused, the code below starts again at the first unit and writes
        // over it.
        if (const auto length = WidenFaultlessUtf8(text, static_cast<char16_t*>(units), room)) {
            return *length;
        }
    }
    return VisitEncoding(encoding, [&]<class Encoding>(Encoding) {
        return TranscodeTo<Encoding>(text, static_cast<Encoding::Unit*>(units), room);
    });
}

}
