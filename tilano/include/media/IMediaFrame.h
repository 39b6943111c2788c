#pragma once

#include "core/math/RealFloat.h"
#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"
#include "media/MediaStatus.h"

namespace morvik::tilano {

class Texture;

// One decoded picture, or one block of sound. Times are in seconds of the clip.
class IMediaFrame : public Referenced {
public:
    virtual MediaTrackType GetType() const = 0;
    virtual RealFloat GetPresentationTime() const = 0;
    virtual RealFloat GetDuration() const = 0;

    // The bytes that the engine itself holds; none where they stay with the platform.
    virtual uint32_t GetSize() const = 0;
    virtual const void* GetData(uint32_t plane, uint32_t* size) const = 0;

    // Makes the picture that of the texture, which all frames of a track may share. Once, on the render thread.
    virtual Ref<Texture> GetTexture() = 0;
};

}
