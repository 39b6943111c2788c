#pragma once

#include "core/math/RealFloat.h"

#include <cstddef>
#include <map>

namespace morvik::tilano {
class Media;
}

namespace morvik::test {

// What the clips of a RunningHost are heard to play, however fast or slow the machine is. While it lives, only the test
// moves the clock by which scenes and sound go, and the media nodes that the engine makes play into it.
// Make it after the host, which must not be paused.
class Speakers {
public:
    Speakers();
    ~Speakers();

    // Has a frame of 33 ms drawn.
    static void DrawFrame();
    // Has so many drawn, and listens after each. Returns how many clips are heard in the last.
    static size_t PlayFrames(int frames);
    // The same without listening, while all sound falls behind by that much in each frame.
    static void PlayFramesLate(int frames, int milliseconds);
    // Lets time pass where nothing is drawn.
    static void Pass(int milliseconds);

    // From now on the render thread takes that long to open a clip.
    static void SlowDown(int milliseconds);
    // How many clips the render thread has opened.
    static int CountOpenings();
    // How often a late clip has left out some of its sound.
    static int CountSkips();

    // How many lines are taken.
    static int CountLines();
    // Has frames drawn until there are no more than that, or for a while.
    static bool LinesComeDownTo(int count);

    struct Heard {
        RealFloat time = 0;  // in seconds of the clip
        int breaks = 0;      // how often it has fallen silent since it was opened
    };
    // The clips that are heard now.
    static std::map<const tilano::Media*, Heard> ListenToEach();
    // How many they are.
    static size_t Listen();
    // Also fails the test for each that is not within 50 ms of its pictures.
    static size_t ListenInStep();
};

}
