#pragma once

#include <GLES2/gl2.h>

namespace morvik::platform {

// Changes one piece of GL state and puts the old value back at the end of the scope: the engine caches its state.
class ScopedGlState {
public:
    static ScopedGlState PixelStore(GLenum name, GLint value) {
        return {name, value, [](GLenum name, GLint value) { glPixelStorei(name, value); }};
    }

    static ScopedGlState Texture2D(GLuint texture) {
        return {GL_TEXTURE_BINDING_2D, static_cast<GLint>(texture),
                [](GLenum, GLint texture) { glBindTexture(GL_TEXTURE_2D, texture); }};
    }

    static ScopedGlState DefaultFramebuffer() {
        return {GL_FRAMEBUFFER_BINDING, 0,
                [](GLenum, GLint framebuffer) { glBindFramebuffer(GL_FRAMEBUFFER, framebuffer); }};
    }

    ~ScopedGlState() { m_set(m_name, m_oldValue); }
    ScopedGlState(const ScopedGlState&) = delete;
    ScopedGlState& operator=(const ScopedGlState&) = delete;

private:
    using Setter = void (*)(GLenum name, GLint value);

    ScopedGlState(GLenum name, GLint value, Setter set) : m_name(name), m_set(set) {
        glGetIntegerv(name, &m_oldValue);
        set(name, value);
    }

    GLenum m_name;
    Setter m_set;
    GLint m_oldValue = 0;
};

}
