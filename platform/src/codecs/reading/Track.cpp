#include "platform/codecs/Track.h"

#include "codecs/reading/StreamDecoder.h"

namespace morvik::platform {

Track::Track(std::unique_ptr<StreamDecoder> decoder) : m_decoder(std::move(decoder)) {}

Track::~Track() = default;

double Track::Duration() const {
    return m_decoder->Duration();
}

void Track::Close() {
    SetStatus(Status::Done);
    m_decoder->Interrupt();
}

void Track::SetStatus(Status status) {
    Status old = m_status;
    while ((old == Status::Ready || old == Status::Active) && !m_status.compare_exchange_weak(old, status)) {
    }
}

void Track::End() {
    SetStatus(m_decoder->HasFailed() ? Status::Failed : Status::Done);
}

}
