/*
 * Makes a texture with no image yet, and on this platform offers no helper to give it one.
 */
#include "gl2/graphics/textures/TilanoGLImageHelper.h"

namespace morvik::tilano {

GLName TilanoGLImageHelper::CreateTexture(GLenum target) {
    GLName texture = gl::GenTexture();
    glBindTexture(target, texture.Get());
    // GL's default filter expects mipmaps, without which the texture would sample as incomplete.
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(target, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

Ref<TilanoGLImageHelper> CreateTilanoGLImageHelper() {
    return nullptr;
}

}
