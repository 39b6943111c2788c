#pragma once

#include "content/Asset.h"
#include "content/Library.h"

namespace morvik::tilano {

// The waveform of a sound effect.
class SoundClip : public Asset<> {
public:
    SoundClip();

    StringProperty Name{u""};
    PrimitiveProperty<int> Format{-1};  // as the content tools number it
    BinaryProperty Waveform;
};

class SoundClipLibrary final : public Library<SoundClip> {
public:
    SoundClipLibrary() : Library("SoundClipLibrary") {}
};

}
