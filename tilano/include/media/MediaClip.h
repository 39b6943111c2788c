#pragma once

#include "content/Asset.h"
#include "content/Library.h"
#include "graphics/Texture.h"
#include "media/EmbeddedFileProperty.h"
#include "media/LazyNodeArrayProperty.h"

namespace morvik::tilano {

// Media inside a content file: a video or audio file, or a sequence of textures.
class MediaClip : public Asset<> {
public:
    static constexpr int kImageSequence = 1;  // as Type; any other stands for a file in Data
    static constexpr int kLoop = 1;           // as PlaybackMode; any other plays the sequence once

    MediaClip();

    StringProperty Name{u""};
    StringProperty FileExtension{u""};
    PrimitiveProperty<int> Type{-1};
    EmbeddedFileProperty Data;
    PrimitiveProperty<int> PlaybackMode{0};
    RealProperty FramesPerSecond{0};  // of the sequence
    LazyNodeArrayProperty<Texture, NameHash("Texture")> ImageSequence;
};

class MediaClipLibrary final : public Library<MediaClip> {
public:
    MediaClipLibrary() : Library("MediaClipLibrary") {}
};

}
