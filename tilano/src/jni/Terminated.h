#pragma once

#include "core/text/StringEncoded.h"

namespace morvik::jni {

// A text as JNI takes it: modified UTF-8 that ends in a 0 byte.
class Terminated {
public:
    explicit Terminated(StringJava text) : m_text(std::move(text)) { m_text.Terminate(); }

    const char* CStr() const { return m_text.Pointer(); }

private:
    StringJava m_text;
};

}
