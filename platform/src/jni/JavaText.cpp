/*
 * Converts strings between Java and standard UTF-8. FromJava fetches JNI's modified form and joins
 * its surrogate pairs into four-byte characters. ToJava lets Java's String constructor decode the
 * bytes, since NewStringUTF expects the modified form.
 */
#include "jni/JavaText.h"

#include <cstdint>

namespace morvik::platform {
namespace {

constexpr size_t surrogateSize = 3;
constexpr char32_t firstHighSurrogate = 0xD800;
constexpr char32_t firstLowSurrogate = 0xDC00;
constexpr int bitsInSurrogate = 10;

// The ten bits of the surrogate that the text starts with; -1 when it starts with none of that kind.
int SurrogateBits(std::string_view text, char32_t firstOfKind) {
    if (text.size() < surrogateSize || text[0] != '\xED') {
        return -1;
    }
    const char32_t unit = 0xD000 | (text[1] & 0x3F) << 6 | (text[2] & 0x3F);
    // Comparing the upper bits tells the kinds apart, and rejects ordinary characters from U+D000
    // to U+D7FF, which start with the same byte.
    return unit >> bitsInSurrogate == firstOfKind >> bitsInSurrogate ? static_cast<int>(unit - firstOfKind) : -1;
}

void AppendFourBytes(std::string& text, char32_t character) {
    text += static_cast<char>(0xF0 | character >> 18);
    for (int shift : {12, 6, 0}) {
        text += static_cast<char>(0x80 | (character >> shift & 0x3F));
    }
}

}

std::string FromModifiedUtf8(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        const int high = SurrogateBits(text, firstHighSurrogate);
        // Looks further only after a high surrogate, which ensures that substr starts within the
        // text.
        const int low = high < 0 ? -1 : SurrogateBits(text.substr(surrogateSize), firstLowSurrogate);
        if (low < 0) {
            // Other bytes pass unchanged, a lone surrogate's among them.
            result += text.front();
            text.remove_prefix(1);
        } else {
            // U+1F600 comes as D83D and DE00, with bits 0x3D and 0x200. Together they make 0xF600,
            // and adding 0x10000 restores the character.
            AppendFourBytes(result, 0x10000 + (high << bitsInSurrogate | low));
            text.remove_prefix(2 * surrogateSize);
        }
    }
    return result;
}

std::string FromJava(JNIEnv* env, jstring text) {
    if (!text) {
        return {};
    }
    std::string modified(env->GetStringUTFLength(text), '\0');
    // The length asked for counts UTF-16 units, while the buffer's size counts bytes.
    env->GetStringUTFRegion(text, 0, env->GetStringLength(text), modified.data());
    return FromModifiedUtf8(modified);
}

jstring ToJava(JNIEnv* env, std::string_view text) {
    constexpr int references = 4;
    if (env->PushLocalFrame(references) != JNI_OK) {
        return nullptr;
    }
    const auto size = static_cast<jsize>(text.size());
    jobject result = nullptr;
    jbyteArray bytes = env->NewByteArray(size);
    if (jstring charset = bytes ? env->NewStringUTF("UTF-8") : nullptr) {
        env->SetByteArrayRegion(bytes, 0, size, reinterpret_cast<const jbyte*>(text.data()));
        jclass type = env->GetObjectClass(charset);
        result = env->NewObject(type, env->GetMethodID(type, "<init>", "([BLjava/lang/String;)V"), bytes, charset);
    }
    // Frees the frame's other references and moves the result to the caller's.
    return static_cast<jstring>(env->PopLocalFrame(result));
}

}
