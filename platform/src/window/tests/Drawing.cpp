/*
 * Gives the tests an EGL display, window surface and ES 2 context, and draws simple pictures with
 * them. The constructor makes the context current on the calling thread, so drawing, swapping and
 * destruction belong on that same thread. The destructor reports GL errors left over from the test
 * and then takes everything down, including the display.
 */
#include "Drawing.h"

#include <gtest/gtest.h>

namespace morvik::platform {
namespace {

void Clear(uint32_t color) {
    // The shift binds tighter than the mask: for 0x10203040, channel(16) takes 0x20, which is 32 /
    // 255 or about 0.125.
    const auto channel = [&](int shift) { return static_cast<float>(color >> shift & 0xFF) / 255; };
    glClearColor(channel(24), channel(16), channel(8), channel(0));
    glClear(GL_COLOR_BUFFER_BIT);
}

void AttachShader(GLuint program, GLenum type, const char* source) {
    const GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
}

}

Drawing::Drawing(ANativeWindow* window, int alphaBits) {
    EXPECT_TRUE(eglInitialize(display, nullptr, nullptr));
    // clang-format off
    const EGLint wanted[] = {
        EGL_RENDERABLE_TYPE, EGL_OPENGL_ES2_BIT, EGL_SURFACE_TYPE, EGL_WINDOW_BIT | EGL_PBUFFER_BIT,
        EGL_RED_SIZE, 8, EGL_GREEN_SIZE, 8, EGL_BLUE_SIZE, 8, EGL_ALPHA_SIZE, alphaBits,
        EGL_DEPTH_SIZE, 16, EGL_STENCIL_SIZE, 8, EGL_RECORDABLE_ANDROID, 1, EGL_NONE};
    // clang-format on
    EGLint count = 0;
    EXPECT_TRUE(eglChooseConfig(display, wanted, &config, 1, &count));
    surface = eglCreateWindowSurface(display, config, window, nullptr);
    const EGLint version[] = {EGL_CONTEXT_CLIENT_VERSION, 2, EGL_NONE};
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
    EXPECT_TRUE(eglMakeCurrent(display, surface, surface, context));
}

Drawing::~Drawing() {
    // Has to be read while the context is still current.
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    // EGL puts off destroying a surface or context that is current, so both are let go first.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroySurface(display, surface);
    eglDestroyContext(display, context);
    eglTerminate(display);
}

void Drawing::FillHalves(uint32_t upper, uint32_t lower) const {
    EGLint width = 0;
    EGLint height = 0;
    eglQuerySurface(display, surface, EGL_WIDTH, &width);
    eglQuerySurface(display, surface, EGL_HEIGHT, &height);
    Clear(upper);
    glEnable(GL_SCISSOR_TEST);
    // GL counts rows from the bottom, so this covers the lower half of the picture. Of 5 rows the
    // lower colour gets 2 and the upper keeps 3.
    glScissor(0, 0, width, height / 2);
    Clear(lower);
    glDisable(GL_SCISSOR_TEST);
}

void Drawing::ShowExternalTexture() const {
    const GLuint program = glCreateProgram();
    // The negative factor turns the picture: the top left corner (-1, 1) gets place (0, 0), and
    // the bottom right (1, -1) gets (1, 1).
    AttachShader(program, GL_VERTEX_SHADER, R"(
        attribute vec2 corner;
        varying vec2 place;
        void main() {
            place = vec2(0.5, -0.5) * corner + 0.5;
            gl_Position = vec4(corner, 0.0, 1.0);
        })");
    AttachShader(program, GL_FRAGMENT_SHADER, R"(
        #extension GL_OES_EGL_image_external : require
        uniform samplerExternalOES picture;
        varying mediump vec2 place;
        void main() { gl_FragColor = texture2D(picture, place); })");
    glLinkProgram(program);
    // A program that failed to link raises a GL error here, which the destructor then reports.
    glUseProgram(program);

    const GLfloat corners[] = {-1, -1, 1, -1, -1, 1, 1, 1};
    // Index 0 stands for corner, the only attribute. The array is read straight from this memory
    // by glDrawArrays, so it must live until then.
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glEnableVertexAttribArray(0);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    EXPECT_TRUE(Swap());
}

void Drawing::Stamp(int64_t timeNs) const {
    const auto stamp =
        reinterpret_cast<PFNEGLPRESENTATIONTIMEANDROIDPROC>(eglGetProcAddress("eglPresentationTimeANDROID"));
    // Applies to the frame that the next swap hands on, so it has to come before Swap.
    stamp(display, surface, timeNs);
}

}
