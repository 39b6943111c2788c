/*
 * Checks what a window's consumer receives when GL draws and swaps: row order, channels, times and
 * refusals, and that the GL state and the window's count come out right. Most tests draw with a
 * Drawing into a TestWindow and compare single pixels; a Recorder takes its place where frames
 * must be kept. The native function at the end lets the Java checks draw into a Surface of their
 * own.
 */
#include "Drawing.h"
#include "testing/TestWindow.h"
#include "testing/java/Jvm.h"

#include <array>
#include <thread>
#include <vector>

namespace morvik::platform {
namespace {

// Keeps frames as an encoder's queue does, until it is full.
struct Recorder : WindowConsumer {
    static constexpr size_t capacity = 3;
    std::vector<Frame> frames;

    bool Consume(Frame frame) override {
        // With three frames kept, the fourth is refused, which the swap must report as a failure.
        if (frames.size() == capacity) {
            return false;
        }
        frames.push_back(std::move(frame));
        return true;
    }
};

TEST(Egl, framesArriveUprightAlsoFromADisplayStartedAgainOnAnotherThread) {
    test::TestWindow window(5, 4);
    for (const uint32_t upper : {red, green}) {
        // Each pass has its own Drawing, whose destructor terminates the display, so the second
        // pass has to initialise it again on a new thread. The join makes sure that the frame is
        // complete before its pixels are read.
        std::thread([&] {
            Drawing drawing(window.Window());
            drawing.FillHalves(upper, blue);
            EXPECT_TRUE(drawing.Swap());
        }).join();
        // The two pixels lie in opposite corners, so reversed rows would show.
        EXPECT_EQ(window.PixelAt(4, 0), upper);
        EXPECT_EQ(window.PixelAt(0, 3), blue);
    }
}

TEST(Egl, aSurfaceWithAlphaHandsOnAllFourChannels) {
    // All four bytes differ, so any exchange of channels changes the value.
    constexpr uint32_t veil = 0x10203040;
    test::TestWindow window(13, 2);
    Drawing drawing(window.Window(), 8);
    drawing.FillHalves(veil, red);
    ASSERT_TRUE(drawing.Swap());
    EXPECT_EQ(window.PixelAt(12, 0), veil);
    EXPECT_EQ(window.PixelAt(0, 1), red);
}

TEST(Egl, theFirstConfigHasTheColoursAskedFor) {
    test::TestWindow window(1, 1);
    Drawing drawing(window.Window());
    // Sizes given to eglChooseConfig are minimums, so a config with alpha would also match a wish
    // for 0 bits; the test wants exactly 0.
    for (const auto [name, expected] : {std::pair{EGL_RED_SIZE, 8}, {EGL_ALPHA_SIZE, 0}, {EGL_STENCIL_SIZE, 8}}) {
        EGLint size = -1;
        eglGetConfigAttrib(drawing.display, drawing.config, name, &size);
        EXPECT_EQ(size, expected) << std::hex << name;
    }
}

TEST(Egl, aSwapKeepsThePictureAndTheState) {
    test::TestWindow window(3, 2);
    Drawing drawing(window.Window());
    drawing.FillHalves(red, blue);
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    // This framebuffer has no attachments, so the frame can only come from the window's own.
    // Neither it nor the alignment of 8 is what ReadBack sets, so a value that was not put back
    // would show.
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glPixelStorei(GL_PACK_ALIGNMENT, 8);

    ASSERT_TRUE(drawing.Swap());
    EXPECT_EQ(window.PixelAt(0, 1), blue);
    GLint value = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &value);
    EXPECT_EQ(static_cast<GLuint>(value), framebuffer);
    glGetIntegerv(GL_PACK_ALIGNMENT, &value);
    EXPECT_EQ(value, 8);

    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // One RGBA pixel takes 4 bytes, and the alignment of 8 pads each row to 8. Byte 2 of the first
    // row is its blue, byte 0 of the second its red.
    uint8_t column[2][8] = {};
    glReadPixels(0, 0, 1, 2, GL_RGBA, GL_UNSIGNED_BYTE, column);
    EXPECT_EQ(column[0][2], 0xFF) << "a capture reads the blue bottom row first";
    EXPECT_EQ(column[1][0], 0xFF);
}

TEST(Egl, aConsumerKeepsEveryFrameWithItsTimeAndCanRefuseMore) {
    auto recorder = std::make_shared<Recorder>();
    const std::weak_ptr<Recorder> watched = recorder;
    {
        ANativeWindow* window = CreateWindow(2, 2, recorder);
        Drawing drawing(window);
        ANativeWindow_release(window);  // the surface has a count of its own

        for (const int channel : {0, 1, 2}) {
            // Frame 0 is red, 1 green and 2 blue in the upper row, so byte number `channel` of its
            // first pixel must be 0xFF. Frames that shared one buffer would all show the last
            // colour.
            drawing.FillHalves(std::array{red, green, blue}[channel], 0);
            // The third frame goes without a stamp, to show that the second one's time is not used
            // again.
            if (channel < 2) {
                drawing.Stamp(channel);
            }
            EXPECT_TRUE(drawing.Swap());
        }
        EXPECT_FALSE(drawing.Swap());
        EXPECT_EQ(eglGetError(), EGL_BAD_SURFACE);

        for (const int channel : {0, 1, 2}) {
            EXPECT_EQ(recorder->frames.at(channel).pixels->Data()[channel], 0xFF);
        }
        EXPECT_EQ(recorder->frames[0].timeNs, 0);
        EXPECT_EQ(recorder->frames[1].timeNs, 1);
        EXPECT_GT(recorder->frames[2].timeNs, 1) << "a stamp serves one frame";
        // From here only the window holds the recorder. It expires after the block only if the
        // surface gives back the last count of the window.
        recorder.reset();
    }
    EXPECT_TRUE(watched.expired());
}

TEST(Egl, aNullWindowGivesNoSurface) {
    test::TestWindow window(1, 1);
    Drawing drawing(window.Window());
    EXPECT_EQ(eglCreateWindowSurface(drawing.display, drawing.config, nullptr, nullptr), EGL_NO_SURFACE);
    EXPECT_EQ(eglGetError(), EGL_BAD_NATIVE_WINDOW);
}

TEST(Egl, drawsIntoTheSurfacesOfJava) {
    EXPECT_TRUE(test::RunJUnit("android.view.SurfaceChecks"));
}

}

// Draws on a thread that Java has never seen. False when the surface has no window.
extern "C" JNIEXPORT jboolean JNICALL Java_android_view_SurfaceChecks_drawRedOverBlue(JNIEnv* env, jclass,
                                                                                      jobject surface, jlong timeNs) {
    ANativeWindow* window = ANativeWindow_fromSurface(env, surface);
    if (!window) {
        return false;
    }
    // Asking again finds the same window but adds another count, which is returned at once. The
    // first count keeps the window alive until the drawing thread has been joined.
    EXPECT_EQ(ANativeWindow_fromSurface(env, surface), window);
    ANativeWindow_release(window);
    std::thread([&] {
        Drawing drawing(window);
        drawing.FillHalves(red, blue);
        drawing.Stamp(timeNs);
        EXPECT_TRUE(drawing.Swap());
    }).join();
    ANativeWindow_release(window);
    return true;
}

}
