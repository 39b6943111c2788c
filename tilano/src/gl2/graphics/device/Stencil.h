/*
 * Translates the stencil tests and operations into GL's constants, and supplies the mask that
 * covers the whole stencil value.
 */
#pragma once

#include <GLES2/gl2.h>

namespace morvik::tilano {

enum class StencilTest { Less, LessOrEqual, Greater, GreaterOrEqual, Equal, NotEqual, Always };
enum class StencilMode { Zero, Increment, Decrement };

// GL_NONE for a number that names no test.
constexpr GLenum GetStencilTest(StencilTest test) {
    // Indexed by the enum's value, so both lists must keep the same order.
    constexpr GLenum functions[] = {GL_LESS, GL_LEQUAL, GL_GREATER, GL_GEQUAL, GL_EQUAL, GL_NOTEQUAL, GL_ALWAYS};
    return test >= StencilTest::Less && test <= StencilTest::Always ? functions[static_cast<int>(test)] : GL_NONE;
}

constexpr GLenum GetStencilMode(StencilMode mode) {
    switch (mode) {
        case StencilMode::Increment:
            // GL_INCR and GL_DECR stop at the ends of the range and do not wrap round.
            return GL_INCR;
        case StencilMode::Decrement:
            return GL_DECR;
        default:
            return GL_ZERO;
    }
}

inline constexpr GLuint kAllStencilBits = ~GLuint{0};

}
