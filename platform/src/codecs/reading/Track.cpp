/*
 * Passes a track's calls on to its decoder; resting waits for the lock that a video read holds,
 * but closing doesn't, so it can cut decoding short.
 */
#include "platform/codecs/Track.h"

#include "codecs/reading/StreamDecoder.h"

namespace morvik::platform {

Track::Track(std::unique_ptr<StreamDecoder> decoder) : m_decoder(std::move(decoder)) {}

Track::~Track() = default;

double Track::Duration() const {
    return m_decoder->Duration();
}

void Track::Rest() {
    std::lock_guard lock(m_mutex);
    m_decoder->CloseCodec();
    m_status = Status::Ready;
}

void Track::Close() {
    m_isClosed = true;
    m_decoder->Interrupt();
}

void Track::End() {
    m_status = m_decoder->HasFailed() ? Status::Failed : Status::Done;
}

}
