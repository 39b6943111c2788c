#include "graphics/Framebuffer.h"

#include <cmath>

namespace morvik::tilano {

unsigned Framebuffer::GetMipLevelForPixelRatio(RealFloat& ratio) {
    unsigned level = 0;
    while (ratio > 1 && std::isfinite(ratio)) {  // a target of size 0 gives infinity, which no halving shrinks
        ratio /= 2;
        ++level;
    }
    return level;
}

void Framebuffer::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"Framebuffer");
    tracer->EmitAllocation(sizeof(Framebuffer));
}

}
