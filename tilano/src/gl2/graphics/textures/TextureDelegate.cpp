/*
 * Gives delegates their shared parts: a constructor that makes a GL texture of the given target at
 * once, and an alpha answer read afresh from the owner at each call.
 */
#include "gl2/graphics/textures/TextureDelegate.h"

#include "gl2/graphics/textures/TextureGL2.h"
#include "gl2/graphics/textures/TilanoGLImageHelper.h"

namespace morvik::tilano {

TextureDelegate::TextureDelegate(GLenum target, TextureGL2* owner)
    : m_owner(owner), m_target(target), m_glTexture(TilanoGLImageHelper::CreateTexture(target)) {}

bool TextureDelegate::IsPremultiplied() const {
    return m_owner->Premultiply.Value();
}

void TextureDelegate::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"TextureDelegate");
    tracer->EmitAllocation(sizeof(TextureDelegate));
}

}
