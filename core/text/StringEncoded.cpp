#include "core/text/StringEncoded.h"

#include "core/text/Numbers.h"
#include "core/text/Print.h"
#include "core/text/Transcode.h"

namespace morvik {
namespace {

// The front of the text, as far as it could belong to a number.
template <class Unit>
std::string NumberText(std::basic_string_view<Unit> text) {
    constexpr size_t longestNumber = 127;
    constexpr char32_t lastAscii = 0x7F;
    text = text.substr(0, longestNumber);
    return {text.begin(),
            std::ranges::find_if(text, [](Unit unit) { return static_cast<char32_t>(unit) > lastAscii; })};
}

}

template <class Encoding>
auto StringEncoded<Encoding>::Borrow(const Unit* units, size_t length) -> StringEncoded {
    StringEncoded text;
    text.m_literal = units;
    text.m_length = units ? static_cast<int>(std::min<size_t>(length, INT_MAX)) : 0;
    return text;
}

template <class Encoding>
auto StringEncoded<Encoding>::Empty() -> const StringEncoded& {
    static constexpr Unit nothing[1] = {};
    static constexpr StringEncoded s_empty(nothing);
    return s_empty;
}

template <class Encoding>
bool StringEncoded<Encoding>::Set(TextView text) {
    StringEncoded result = text.IsNull() ? StringEncoded() : Empty();  // beside this string, in which the text may lie
    const bool complete = result.Append(text);
    swap(result);
    return complete;
}

// ---- Reading

template <class Encoding>
CodePoint StringEncoded<Encoding>::GetNextChar(int& position) const {
    if (IsNull() || position < 0 || position > m_length) {
        return kInvalidCodePoint;
    }
    return position == m_length ? 0 : GetNextChar_Bounded(position);
}

template <class Encoding>
CodePoint StringEncoded<Encoding>::GetNthChar(int n) const {
    int position = 0;
    for (; n > 0 && position < m_length; --n) {
        GetNextChar_Bounded(position);
    }
    return GetChar(position);
}

template <class Encoding>
int StringEncoded<Encoding>::ToInteger(int base) const {
    return ParseInteger(NumberText(View()), base);
}

template <class Encoding>
float StringEncoded<Encoding>::ToReal() const {
    return static_cast<float>(ParseReal(NumberText(View())));
}

// ---- Parts of the text

template <class Encoding>
auto StringEncoded<Encoding>::Sub(int start, int count) const -> StringEncoded {
    start = std::clamp(start, 0, m_length);
    StringEncoded part = *this;
    part.m_offset += start;
    part.m_length = std::clamp(count, 0, m_length - start);
    return part;
}

template <class Encoding>
auto StringEncoded<Encoding>::Trim(const CharacterPredicate& drop) const -> StringEncoded {
    int start = 0;
    for (int next = 0; next < m_length && drop(GetNextChar_Bounded(next));) {
        start = next;
    }
    int end = m_length;
    for (int previous = end; end > start; end = previous) {
        const CodePoint c = GetPreviousChar(previous);
        if (c == kInvalidCodePoint || !drop(c)) {
            break;
        }
    }
    return Sub(start, end - start);
}

template <class Encoding>
auto StringEncoded<Encoding>::Tokenize(const CharacterPredicate& isSeparator, TokenFlags flags) const
    -> List<StringEncoded> {
    List<StringEncoded> tokens;
    for (TokenIterator token(*this, 0, isSeparator, flags); token != EndToken(); ++token) {
        tokens.push_back(*token);
    }
    return tokens;
}

template <class Encoding>
auto StringEncoded<Encoding>::Tokenize(TextView separators, TokenFlags flags) const -> List<StringEncoded> {
    return Tokenize([separators](CodePoint c) { return bool(separators.Find(c)); }, flags);
}

template <class Encoding>
StringEncoded<Encoding>::TokenIterator::TokenIterator(StringEncoded text, int start, CharacterPredicate isSeparator,
                                                      TokenFlags flags)
    : m_rest(text.SubAfter(start)), m_isSeparator(std::move(isSeparator)), m_flags(flags) {
    Get();
}

template <class Encoding>
auto StringEncoded<Encoding>::TokenIterator::Get() -> const StringEncoded& {
    while (!m_rest.empty()) {
        int end = 0;
        int next = 0;
        while (next < m_rest.Length() && !m_isSeparator(m_rest.GetNextChar_Bounded(next))) {
            end = next;
        }
        m_token = m_rest.Sub(0, end);
        m_rest = m_rest.SubAfter(next);
        if (end > 0 || m_flags == TokenFlags::KeepEmpty) {
            return m_token;
        }
    }
    m_token.Clear();
    return m_token;
}

// ---- New strings

template <class Encoding>
auto StringEncoded<Encoding>::Buffered() const -> StringEncoded {
    StringEncoded copy = *this;
    return !m_literal || copy.MakeWritable() ? copy : StringEncoded();
}

template <class Encoding>
auto StringEncoded<Encoding>::ToLower() const -> StringEncoded {
    return TextView(Pointer(), m_length, Encoding::id, CaseMapping::Lower);
}

template <class Encoding>
auto StringEncoded<Encoding>::Replace(TextView pattern, TextView replacement) const -> StringEncoded {
    StringRange match = pattern.Length() > 0 ? Find(pattern) : StringRange();
    if (!match) {
        return *this;
    }
    StringEncoded result = Empty();
    int done = 0;
    for (; match; match = Find(pattern, done)) {
        result.Append(Sub(done, match.start - done));
        result.Append(replacement);
        done = match.End();
    }
    result.Append(SubAfter(done));
    return result;
}

template <class Encoding>
auto StringEncoded<Encoding>::FormatHelper(const StringEncoded& format, FormatArguments arguments) -> StringEncoded {
    constexpr int firstSpare = 32;
    constexpr int smallStep = 64;
    constexpr int smallSteps = 4;
    constexpr int64_t largestRoom = 1 << 28;  // only an absurd width or precision asks for more

    StringEncoded result;
    int64_t room = int64_t{format.Length()} + firstSpare;
    for (int step = 0; room <= largestRoom && result.Allocate(static_cast<int>(room)); ++step) {
        const std::span buffer(result.WritablePointer(), room);
        const int length = Print(buffer, format.View(), arguments, Encoding::id);
        if (length >= 0) {
            result.m_length = length;
            return result;
        }
        room += step < smallSteps ? smallStep : room / 2;
    }
    return {};
}

// ---- Writing

template <class Encoding>
bool StringEncoded<Encoding>::Holds(TextView text) const {
    if (!m_buffer) {
        return false;
    }
    const std::less<const void*> before;
    return !before(text.Pointer(), m_buffer->Pointer()) &&
           before(text.Pointer(), m_buffer->Pointer() + m_buffer->Length());
}

// Makes room for that many units after the text. A text that keeps growing is given spare room.
template <class Encoding>
bool StringEncoded<Encoding>::Lengthen(int64_t units) {
    const int64_t needed = m_length + units;
    const bool outgrown = m_buffer && m_offset + needed >= static_cast<int64_t>(m_buffer->Length());
    const int64_t wanted = needed + (outgrown ? m_length / 2 : 0);
    return needed < INT_MAX && Allocate(static_cast<int>(wanted < INT_MAX ? wanted : needed));
}

template <class Encoding>
bool StringEncoded<Encoding>::Append(TextView text) {
    if (text.Length() == 0) {
        return true;
    }
    const StringEncoded source = Holds(text) ? *this : StringEncoded();  // a shared buffer does not move
    const int64_t room = RoomToTranscode(text, Encoding::id);
    if (!Lengthen(room)) {
        return false;
    }
    Unit* units = m_buffer->WritablePointer() + m_offset;
    m_length += Transcode(text, Encoding::id, units + m_length, static_cast<int>(room));
    units[m_length] = 0;
    return true;
}

template <class Encoding>
bool StringEncoded<Encoding>::PutNextChar(int& position, CodePoint c) {
    const int count = Encoding::GetElementCount(c);
    if (position < 0 || position > m_length || !Lengthen(count)) {
        return false;
    }
    std::fill_n(WritablePointer() + m_length, count + 1, Unit());
    m_length += count;
    return PutNextChar_Writable(position, c);
}

template <class Encoding>
bool StringEncoded<Encoding>::PutNextChar_Writable(int& position, CodePoint c) {
    const int start = position;
    if (Unit* units = WritablePointer(); units && position >= 0) {
        Encoding::PutNextChar(units, position, BufferSize(), c);
    }
    return position > start;
}

template <class Encoding>
bool StringEncoded<Encoding>::Allocate(int units) {
    const int64_t room = int64_t{std::max(units, m_length)} + 1;
    if (m_offset + room > INT_MAX) {
        return false;
    }
    if (m_buffer && m_buffer->IsUniquelyReferenced()) {
        return m_buffer->Allocate(m_offset + room, ShrinkPolicy::KeepLarger);
    }
    auto own = MakeRef<Buffer_Referenced<Unit>>();
    if (!own->Allocate(room)) {
        return false;
    }
    *std::copy_n(Pointer(), m_length, own->WritablePointer()) = 0;
    m_buffer = std::move(own);
    m_literal = nullptr;
    m_offset = 0;
    return true;
}

template <class Encoding>
auto StringEncoded<Encoding>::WritablePointer() -> Unit* {
    return MakeWritable() ? m_buffer->WritablePointer() + m_offset : nullptr;
}

template <class Encoding>
int StringEncoded<Encoding>::BufferSize() {
    return !IsNull() && MakeWritable() ? static_cast<int>(m_buffer->Length()) - m_offset : 0;
}

template <class Encoding>
bool StringEncoded<Encoding>::SetLength(int length) {
    if (length < 0 || !Allocate(length)) {
        return false;
    }
    m_length = length;
    WritablePointer()[length] = 0;
    return true;
}

template <class Encoding>
bool StringEncoded<Encoding>::Terminate() {
    // A buffer always has a unit after its text, and a literal has its 0.
    return (!IsNull() && Pointer()[m_length] == 0) || SetLength(m_length);
}

template class StringEncoded<UTF16Encoding>;
template class StringEncoded<UTF8Encoding>;
template class StringEncoded<ASCIIEncoding>;
template class StringEncoded<JavaEncoding>;
template class StringEncoded<LowerCaseEncoding<UTF16Encoding>>;
template class StringEncoded<LowerCaseEncoding<UTF8Encoding>>;
template class StringEncoded<FoldCaseEncoding<UTF16Encoding>>;
template class StringEncoded<FoldCaseEncoding<UTF8Encoding>>;

}
