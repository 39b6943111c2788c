#include "media/SoundClip.h"

namespace morvik::tilano {

SoundClip::SoundClip() : Asset("SoundClip") {
    m_properties.Clear();  // in files the ID does not come first
    m_properties.Register("Name", &Name);
    m_properties.Register("Format", &Format);
    m_properties.Register("Waveform", &Waveform);
    m_properties.Register("ID", &ID);
}

}
