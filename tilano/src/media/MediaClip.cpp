/*
 * Registers the clip's properties under their names in files, after removing those of the base
 * class, so that the ID takes its place behind the data.
 */
#include "media/MediaClip.h"

namespace morvik::tilano {

MediaClip::MediaClip() : Asset("MediaClip") {
    m_properties.Clear();  // in files the ID does not come first
    m_properties.Register("Name", &Name);
    m_properties.Register("FileExtension", &FileExtension);
    m_properties.Register("Type", &Type);
    m_properties.Register("Data", &Data);
    m_properties.Register("ID", &ID);
    m_properties.Register("PlaybackMode", &PlaybackMode);
    m_properties.Register("FramesPerSecond", &FramesPerSecond);
    m_properties.Register("ImageSequence", &ImageSequence);
}

}
