#pragma once

#include <GLES2/gl2.h>

namespace morvik::tilano::gl {

inline GLint GetInteger(GLenum name) {
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

// Whether `calls` raised no GL error; earlier errors are dropped. Asking may stall GL, so it is for uploads and
// read-backs and not for draws.
template <class Calls>
bool Succeeds(Calls&& calls) {
    constexpr int kMostErrorFlags = 8;  // a lost context reports errors without end
    for (int flag = 0; flag < kMostErrorFlags && glGetError() != GL_NO_ERROR; ++flag) {
    }
    calls();
    return glGetError() == GL_NO_ERROR;
}

}
