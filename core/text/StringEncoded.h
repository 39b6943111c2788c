#pragma once

#include "core/callables/function.h"
#include "core/containers/List.h"
#include "core/memory/Buffer.h"
#include "core/memory/Ref.h"
#include "core/text/FormatArgument.h"
#include "core/text/NameHash.h"
#include "core/text/TextView.h"

#include <array>
#include <iosfwd>

namespace morvik {

using CharacterPredicate = function<bool(CodePoint)>;

enum class TokenFlags { SkipEmpty = 0, KeepEmpty = 1 };

// Text as a value. Literals are borrowed; copies and substrings share one buffer until one of them writes, so they
// cost no allocation and may go to other threads. Positions and lengths count units, not characters.
//
// A default string is null, which is not the same as empty: IsEmpty() is false for it, and it does not equal u"".
// To ask for "no text" use empty(). What needs memory returns false, and leaves a valid string, when there is none.
template <class Encoding>
class StringEncoded {
public:
    using Unit = typename Encoding::Unit;
    using UnitView = std::basic_string_view<Unit>;
    class Iterator;
    class TokenIterator;

    constexpr StringEncoded() = default;

    // Borrows a literal. A constant array that does not live for ever must be passed as a pointer.
    template <size_t N>
    constexpr StringEncoded(const Unit (&literal)[N]) : m_literal(literal), m_length(CountNonNullElements(literal)) {}

    // All other text is copied, and transcoded if need be. A null pointer gives a null string.
    template <size_t N>
    StringEncoded(Unit (&buffer)[N]) : StringEncoded(static_cast<const Unit*>(buffer)) {}

    template <class Text>
        requires std::is_convertible_v<const Text&, TextView>
    StringEncoded(const Text& text) {
        if constexpr (std::is_convertible_v<const Text&, const Unit*>) {
            const Unit* units = text;
            Set(TextView(units, CountNonNullElements(units), Encoding::id));
        } else {
            Set(text);
        }
    }

    StringEncoded(const Unit* units, size_t length) { Set(Borrow(units, length).Buffered()); }

    StringEncoded(const StringEncoded&) = default;
    StringEncoded(StringEncoded&& other) noexcept { swap(other); }

    StringEncoded& operator=(StringEncoded other) noexcept {
        swap(other);
        return *this;
    }

    // Borrows units that outlive the string and all its copies. Terminate would read the unit after them.
    static StringEncoded Borrow(const Unit* units, size_t length);
    static const StringEncoded& Empty();

    static constexpr int CountNonNullElements(const Unit* units) {
        return units ? static_cast<int>(std::char_traits<Unit>::length(units)) : 0;
    }

    bool Set(TextView text);

    // Shares the storage of a string of the same encoding; so does a case view of it.
    template <class Other>
    bool Set(const StringEncoded<Other>& other) {
        if constexpr (std::is_base_of_v<Other, Encoding>) {
            m_literal = other.m_literal;
            m_buffer = other.m_buffer;
            m_offset = other.m_offset;
            m_length = other.m_length;
            return true;
        } else {
            return Set(TextView(other));
        }
    }

    void Clear() { *this = StringEncoded(); }

    void swap(StringEncoded& other) noexcept {
        std::swap(m_literal, other.m_literal);
        m_buffer.swap(other.m_buffer);
        std::swap(m_offset, other.m_offset);
        std::swap(m_length, other.m_length);
    }

    // ---- State

    // No 0 unit need follow the text: call Terminate first, or use ToStdString.
    const Unit* Pointer() const {
        const Unit* storage = m_buffer ? m_buffer->Pointer() : m_literal;
        return storage ? storage + m_offset : nullptr;
    }

    int Length() const { return m_length; }
    bool IsNull() const { return Pointer() == nullptr; }
    bool IsEmpty() const { return m_length == 0 && !IsNull(); }
    size_t size() const { return m_length; }
    bool empty() const { return m_length == 0; }

    UnitView View() const { return {Pointer(), size()}; }
    operator TextView() const { return {Pointer(), m_length, Encoding::id, Encoding::caseMapping}; }

    // ---- Reading

    Unit operator[](size_t index) const { return Pointer()[index]; }

    // Range-for yields code points.
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, m_length}; }

    // 0 at the end; kInvalidCodePoint for broken text, outside the text and in a null string.
    CodePoint GetNextChar(int& position) const;
    CodePoint GetNextChar_Bounded(int& position) const { return Encoding::GetNextChar(Pointer(), position, m_length); }
    CodePoint GetPreviousChar(int& position) const { return Text().Previous(position); }
    CodePoint GetChar(int position) const { return GetNextChar(position); }
    CodePoint GetNthChar(int n) const;
    int CharacterCount() const { return Text().CharacterCount(); }

    // The name hash; 0 without text.
    uint32_t Hash() const { return Text().Hash(); }

    // ---- Comparing and searching

    // -1, 0 or 1 by code points. Null comes first, and a string comes BEFORE its own prefixes.
    int Compare(TextView other) const { return Text().Compare(other); }
    int CompareCaseless(TextView other) const { return Text().Folded().Compare(other.Folded()); }
    bool Equals(TextView other) const { return Text().Equals(other); }
    bool EqualsCaseless(TextView other) const { return CompareCaseless(other) == 0; }
    bool ReferenceEquals(TextView other) const { return Pointer() == other.Pointer() && m_length == other.Length(); }

    // All false when either side is null.
    bool BeginsWith(TextView prefix) const { return Text().BeginsWith(prefix); }
    bool BeginsWithCaseless(TextView prefix) const { return Text().Folded().BeginsWith(prefix.Folded()); }
    bool EndsWith(TextView suffix) const { return Text().EndsWith(suffix); }
    bool EndsWithCaseless(TextView suffix) const { return Text().Folded().EndsWith(suffix.Folded()); }
    bool Contains(TextView pattern) const { return bool(Find(pattern)); }
    bool ContainsCaseless(TextView pattern) const { return bool(Text().Folded().Find(pattern.Folded())); }
    bool ContainsChar(CodePoint c) const { return bool(Find(c)); }

    StringRange Find(TextView pattern, int from = 0) const { return Text().Find(pattern, from); }
    StringRange Find(CodePoint c, int from = 0) const { return Text().Find(c, from); }

    // The last one that ends at or before `from`.
    StringRange FindReverse(CodePoint c, int from = INT_MAX) const { return Text().FindReverse(c, from); }

    template <class Text>
        requires std::is_convertible_v<const Text&, TextView>
    bool operator==(const Text& other) const {
        return Equals(other);
    }

    // The order of Compare, for sorted containers.
    bool operator<(const StringEncoded& other) const { return Compare(other) < 0; }

    // ---- Parts of the text, which share its storage. Start and count are clamped to it.

    StringEncoded Sub(int start, int count) const;
    StringEncoded SubAfter(int start) const { return Sub(start, m_length); }
    StringEncoded Trim(const CharacterPredicate& drop = IsWhitespace) const;

    List<StringEncoded> Tokenize(const CharacterPredicate& isSeparator, TokenFlags flags = TokenFlags::SkipEmpty) const;
    List<StringEncoded> Tokenize(TextView separators, TokenFlags flags = TokenFlags::SkipEmpty) const;
    static TokenIterator EndToken() { return {}; }

    // ---- New strings

    // A copy that does not depend on borrowed units.
    StringEncoded Buffered() const;
    StringEncoded ToLower() const;

    // Every match replaced, from the front. An empty pattern changes nothing.
    StringEncoded Replace(TextView pattern, TextView replacement) const;

    // Prints the arguments with this string as the printf-style format. "%s" takes text of any kind.
    template <class... Args>
    StringEncoded Format(const Args&... arguments) const {
        return FormatHelper(*this, std::array<FormatArgument, sizeof...(Args)>{FormatArgument(arguments)...});
    }

    // Null without memory.
    static StringEncoded FormatHelper(const StringEncoded& format, FormatArguments arguments);

    // ---- Writing

    bool Append(TextView text);

    // A string without text takes over the other's storage.
    template <std::same_as<StringEncoded> Same>
    bool Append(const Same& text) {
        return empty() && !text.empty() ? Set(text) : Append(text.Text());
    }

    bool AppendChar(CodePoint c) { return PutChar(m_length, c); }

    StringEncoded& operator+=(TextView text) {
        Append(text);
        return *this;
    }

    StringEncoded operator+(TextView text) const { return StringEncoded(*this) += text; }

    // The string grows by the character's units, and the character overwrites what is at the position.
    bool PutChar(int position, CodePoint c) { return PutNextChar(position, c); }
    bool PutNextChar(int& position, CodePoint c);

    // Writes within BufferSize and leaves the length alone.
    bool PutNextChar_Writable(int& position, CodePoint c);

    // Makes the string the sole owner of room for that many units and a 0 unit. Its text stays.
    bool Allocate(int units);
    bool MakeWritable() { return Allocate(m_length); }
    Unit* WritablePointer();
    int BufferSize();

    // Cuts the text, or lengthens it by units that the caller writes through WritablePointer.
    bool SetLength(int length);

    // Makes a 0 unit follow the text; a null string becomes empty.
    bool Terminate();

    // ---- Conversions. Numbers are read from the front, as C does in its own locale; 0 when there is none.

    int ToInteger(int base = 10) const;
    float ToReal() const;
    std::string ToStdString() const { return Text().ToStdString(); }

private:
    template <class>
    friend class StringEncoded;

    TextView Text() const { return *this; }
    bool Lengthen(int64_t units);
    bool Holds(TextView text) const;

    const Unit* m_literal = nullptr;  // at most one of these two is set
    Ref<Buffer_Referenced<Unit>> m_buffer;
    int m_offset = 0;
    int m_length = 0;
};

// Walks the code points of a string that stays unchanged meanwhile.
template <class Encoding>
class StringEncoded<Encoding>::Iterator {
public:
    using value_type = CodePoint;
    using difference_type = ptrdiff_t;

    Iterator() = default;
    Iterator(const StringEncoded& text, int position) : m_text(&text), m_position(position) {}

    CodePoint Get() const { return m_text->GetChar(m_position); }
    CodePoint operator*() const { return Get(); }
    int Position() const { return m_position; }
    bool operator==(const Iterator&) const = default;

    Iterator& operator++() {
        m_text->GetNextChar(m_position);
        return *this;
    }

    Iterator operator++(int) { return std::exchange(*this, ++Iterator(*this)); }

private:
    const StringEncoded* m_text = nullptr;
    int m_position = 0;
};

// Walks the tokens of a string; it starts on the first one and equals EndToken() after the last.
// A separator at the very end is followed by no empty token.
template <class Encoding>
class StringEncoded<Encoding>::TokenIterator {
public:
    TokenIterator() = default;
    TokenIterator(StringEncoded text, int start, CharacterPredicate isSeparator,
                  TokenFlags flags = TokenFlags::SkipEmpty);

    // Moves to the next token and returns it; after the last, a string without text.
    const StringEncoded& Get();

    const StringEncoded& operator*() const { return m_token; }
    const StringEncoded* operator->() const { return &m_token; }
    bool operator==(const TokenIterator& other) const { return m_token.ReferenceEquals(other.m_token); }

    TokenIterator& operator++() {
        Get();
        return *this;
    }

private:
    StringEncoded m_rest;
    StringEncoded m_token;
    CharacterPredicate m_isSeparator;
    TokenFlags m_flags = TokenFlags::SkipEmpty;
};

using String = StringEncoded<UTF16Encoding>;
using StringUTF8 = StringEncoded<UTF8Encoding>;
using StringASCII = StringEncoded<ASCIIEncoding>;
using StringJava = StringEncoded<JavaEncoding>;

extern template class StringEncoded<UTF16Encoding>;
extern template class StringEncoded<UTF8Encoding>;
extern template class StringEncoded<ASCIIEncoding>;
extern template class StringEncoded<JavaEncoding>;

template <class Encoding>
inline constexpr bool isRelocatable<StringEncoded<Encoding>> = true;

template <class Encoding>
StringEncoded<Encoding> operator+(const typename Encoding::Unit* left, const StringEncoded<Encoding>& right) {
    return StringEncoded<Encoding>(left) += right;
}

// Format(u"%s has %d frames", name, count). Reals print alike in every locale.
template <class... Args>
String Format(std::u16string_view format, const Args&... arguments) {
    return String::Borrow(format.data(), format.size()).Format(arguments...);
}

template <class... Args>
StringUTF8 Format(std::string_view format, const Args&... arguments) {
    return StringUTF8::Borrow(format.data(), format.size()).Format(arguments...);
}

template <class Encoding, class... Args>
StringEncoded<Encoding> Format(const StringEncoded<Encoding>& format, const Args&... arguments) {
    return format.Format(arguments...);
}

inline String ToString(const String& text) {
    return text;
}

// Writes UTF-8.
template <class Traits, class Encoding>
std::basic_ostream<char, Traits>& operator<<(std::basic_ostream<char, Traits>& out,
                                             const StringEncoded<Encoding>& text) {
    return out << text.ToStdString();
}

}

template <class Encoding>
struct std::hash<morvik::StringEncoded<Encoding>> {
    size_t operator()(const morvik::StringEncoded<Encoding>& text) const { return text.Hash(); }
};
