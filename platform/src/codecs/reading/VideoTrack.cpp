#include "platform/codecs/VideoTrack.h"

#include "codecs/reading/RgbaConverter.h"
#include "codecs/reading/StreamDecoder.h"

#include <algorithm>
#include <limits>

namespace morvik::platform {
namespace {

// A time this close before a picture means that picture: times are rounded, in files and by callers.
constexpr double kTimeMargin = 0.002;
// A picture that has stood for longer than this at the start time is entered in its middle.
constexpr double kLongestStepBack = 0.1;
constexpr double kUsualFrameDuration = 1.0 / 30;
// A clip that takes longer to decode than to play still moves.
constexpr double kLongestSkip = 0.1;

struct TimedFrame {
    FramePtr frame;
    double time = 0;
    bool isResized = false;
};

}

// Decoding stays one picture ahead, because only the next one tells how long a picture lasts. Once the track has
// started, both wait in the size that they are to have, and the decoder has its own, larger ones back.
struct VideoTrack::Frames {
    explicit Frames(const Geometry& geometry) : converter(geometry) {}

    void Resize() {
        for (TimedFrame* picture : {&current, &next}) {
            if (picture->frame && !std::exchange(picture->isResized, true)) {
                picture->frame = converter.Resize(std::move(picture->frame));
            }
        }
    }

    TimedFrame current;
    TimedFrame next;
    RgbaConverter converter;
};

VideoTrack::VideoTrack(std::unique_ptr<StreamDecoder> decoder) : Track(std::move(decoder)) {
    const AVStream& stream = m_decoder->Stream();
    const Geometry geometry = Geometry::Of(stream);
    m_width = geometry.StretchedWidth(stream.codecpar->width);
    m_height = stream.codecpar->height;
    m_rotation = geometry.rotation;
    m_frames = std::make_unique<Frames>(geometry);
}

VideoTrack::~VideoTrack() = default;

std::optional<double> VideoTrack::Start(double time) {
    std::lock_guard lock(m_mutex);
    if (IsClosed()) {
        return std::nullopt;
    }
    bool hasPicture = DecodeUpTo(time + kTimeMargin);
    if (!hasPicture) {  // the first ones may lack their key frame, and a later one is better than none
        m_decoder->EndAt(std::numeric_limits<double>::infinity());
        hasPicture = DecodeUpTo(time + kTimeMargin);
    }
    if (!hasPicture) {
        if (!IsClosed()) {  // which cuts the search short
            LogFailure("Cannot start the clip", "it has no picture");
        }
        m_status = Status::Failed;
        return std::nullopt;
    }
    m_frames->Resize();
    double& start = m_frames->current.time;
    if (start > time || start < std::max(time - kLongestStepBack, 0.0)) {
        start = time;
    }
    m_skipTo = start;
    m_status = Status::Active;
    return start;
}

// Makes the last picture that begins by that time the current one, or else the clip's first.
bool VideoTrack::DecodeUpTo(double time) {
    auto& [current, next, converter] = *m_frames;
    const double length = m_decoder->ToldDuration();
    const double goal = length > 0 ? std::min(time, length) : time;
    // A seek may land too late, or past the end: then it is tried from further and further back.
    for (double lead = 0;; lead = 4 * lead + 1) {
        const double from = goal - lead <= kTimeMargin ? 0 : goal - lead;
        m_decoder->Seek(from);
        next = {nullptr, from};
        Advance();
        if ((Advance() && current.time <= time) || from == 0) {
            break;
        }
    }
    while (next.frame && next.time <= time) {
        Advance();
    }
    return current.frame != nullptr;
}

// False when there is no current picture after it.
bool VideoTrack::Advance() {
    auto& [current, next, converter] = *m_frames;
    current = std::exchange(next, {.time = next.time});
    next.frame = m_decoder->Decode();
    if (next.frame && current.frame) {
        next.time = std::max(m_decoder->TimeOf(*next.frame).value_or(current.time + kUsualFrameDuration), current.time);
    } else if (next.frame) {
        next.time = m_decoder->TimeOf(*next.frame).value_or(current.time);
    }
    return current.frame != nullptr;
}

void VideoTrack::ShrinkTo(int width, int height) {
    std::lock_guard lock(m_mutex);
    m_frames->converter.ShrinkTo(width, height);
}

void VideoTrack::EndAt(double time) {
    std::lock_guard lock(m_mutex);
    m_decoder->EndAt(time + kTimeMargin);
}

void VideoTrack::Rest() {
    Track::Rest();
    std::lock_guard lock(m_mutex);
    m_frames->current = {};
    m_frames->next = {};
}

std::optional<Picture> VideoTrack::Read() {
    std::lock_guard lock(m_mutex);
    auto& [current, next, converter] = *m_frames;
    if (GetStatus() != Status::Active) {
        return std::nullopt;
    }
    if (!current.frame) {
        End();
        return std::nullopt;
    }
    const double goal = std::min(m_skipTo.load(), current.time + kLongestSkip);
    while (next.frame && next.time <= goal) {
        Advance();
    }
    m_frames->Resize();
    const double duration = next.frame ? next.time - current.time : kUsualFrameDuration;
    const Picture picture{converter.Convert(*current.frame), current.time, duration};
    if (!picture.pixels) {
        LogFailure("Cannot convert a picture", "its format is unknown, or memory is out");
        m_status = Status::Failed;
        return std::nullopt;
    }
    Advance();
    m_frames->Resize();
    if (!next.frame) {
        m_decoder->CloseCodec();
    }
    return picture;
}

}
