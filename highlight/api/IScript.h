#pragma once

#include "highlight/api/IMusicItem.h"

namespace zarvoapi {

// A generated highlight, ready to be played, exported or stored.
class IScript {
public:
    virtual ~IScript() = default;

    virtual uint32_t getPlaybackTimeMs() = 0;
    // JSON text, which IGenerator::initializeFromScript reads.
    virtual std::string serialize() const = 0;
    virtual std::shared_ptr<const IMusicItem> getMusicItem() const = 0;

    // The part of each media item that the highlight shows; a photo's lasts 0 ms. An index past the end gives an empty
    // id, or 0.
    virtual unsigned getMediaItemContentSelectionCount() const = 0;
    virtual std::string getMediaItemContentSelectionId(unsigned index) const = 0;
    virtual uint32_t getMediaItemContentSelectionStartMs(unsigned index) const = 0;
    virtual uint32_t getMediaItemContentSelectionDurationMs(unsigned index) const = 0;

    // Takes each item's trimmed offset off the positions inside that item, anew with every call.
    // Not while the script plays.
    virtual void updateForTrimmedMedia() = 0;
};

}
