/*
 * Makes GL objects and hands each one to a GLName together with the function that deletes it.
 */
#include "gl2/graphics/GLName.h"

namespace morvik::tilano::gl {
namespace {

template <auto generate, auto remove>
GLName Generate() {
    GLuint name = 0;
    generate(1, &name);
    // The lambda captures nothing, `remove` being a template argument, so it converts to the plain
    // function pointer that GLHandle stores.
    return {name, [](GLuint doomed) { remove(1, &doomed); }};
}

}

GLName GenTexture() {
    return Generate<glGenTextures, glDeleteTextures>();
}

GLName GenBuffer() {
    return Generate<glGenBuffers, glDeleteBuffers>();
}

GLName GenRenderbuffer() {
    return Generate<glGenRenderbuffers, glDeleteRenderbuffers>();
}

GLName CreateProgram() {
    return {glCreateProgram(), glDeleteProgram};
}

GLName CreateShader(GLenum stage) {
    return {glCreateShader(stage), glDeleteShader};
}

}
