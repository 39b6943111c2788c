#pragma once

#include "platform/Pixels.h"
#include "platform/codecs/Track.h"

#include <optional>

namespace morvik::platform {

// A decoded picture: its pixels square, mirrored if its file says so, but not turned upright.
// It lasts until the next one begins.
struct Picture {
    std::shared_ptr<Pixels> pixels;  // RGBA 8888
    double time = 0;
    double duration = 0;
};

// A clip's pictures, read one after the other.
class MORVIK_PLATFORM_API VideoTrack : public Track {
public:
    explicit VideoTrack(std::unique_ptr<StreamDecoder> decoder);
    ~VideoTrack() override;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    // The degrees by which the pictures must be turned clockwise to be upright: 0, 90, 180 or 270.
    int Rotation() const { return m_rotation; }

    // Goes to the picture that shows at `time`, or to the last one. Returns the time that this picture will carry,
    // which is `time` or a little earlier.
    std::optional<double> Start(double time);

    // Has the pictures shrunk to that size, if they are larger. It is that of a picture before it is turned upright.
    // Before the start.
    void ShrinkTo(int width, int height);

    // Has the track end with the picture that shows at that time. Before the start.
    void EndAt(double time);

    // Has later reads leave out what is over by that time, which saves converting it. Never waits.
    void SkipTo(double time) { m_skipTo = time; }

    void Rest() override;

    // Nothing at the end.
    std::optional<Picture> Read();

private:
    struct Frames;

    bool DecodeUpTo(double time);
    bool Advance();

    int m_width = 0;
    int m_height = 0;
    int m_rotation = 0;
    std::unique_ptr<Frames> m_frames;
    std::atomic<double> m_skipTo = 0;
};

}
