/*
 * Checks that a SurfaceTexture shows the newest picture through an external texture, follows a
 * change of context, frees its GL objects and tells its listener only of pictures from other
 * threads. Tests feed it with Consume, latch it into the bound external texture, draw that over a
 * window and read one pixel near the top and one at the bottom. The native function at the end
 * does the same for a latch written in Java.
 */
#include "platform/SurfaceTexture.h"

#include "Drawing.h"
#include "testing/TestWindow.h"
#include "testing/java/Jvm.h"

#include <GLES2/gl2ext.h>
#include <endian.h>

#include <cstring>
#include <thread>

namespace morvik::platform {
namespace {

Frame Halves(int side, uint32_t upper, uint32_t lower) {
    auto pixels = Pixels::Create(side, side);
    for (int y = 0; y < side; ++y) {
        // Big-endian order puts red first in memory, as RGBA needs: 0xFF0000FF becomes the bytes
        // FF 00 00 FF. A side of 9 gives 4 upper and 5 lower rows.
        const uint32_t bytes = htobe32(y < side / 2 ? upper : lower);
        for (int x = 0; x < side; ++x) {
            std::memcpy(pixels->At(x, y), &bytes, sizeof bytes);
        }
    }
    return {std::move(pixels)};
}

GLuint BindNewTexture(GLenum target) {
    GLuint name = 0;
    glGenTextures(1, &name);
    glBindTexture(target, name);
    return name;
}

int CountTextures() {
    constexpr GLuint moreThanAnyTestMakes = 20;
    int count = 0;
    // Looks at names 1 to 19 and so relies on the driver giving out small ones. glIsTexture counts
    // a name only once it has been bound.
    for (GLuint name = 1; name < moreThanAnyTestMakes; ++name) {
        count += glIsTexture(name);
    }
    return count;
}

class SurfaceTextures : public testing::Test {
protected:
    using UpperAndLower = std::pair<uint32_t, uint32_t>;

    UpperAndLower LatchAndShow(const Drawing& drawing) {
        texture.Latch();
        drawing.ShowExternalTexture();
        return {window.PixelAt(1, 0), window.PixelAt(1, 3)};
    }

    test::TestWindow window{4, 4};
    SurfaceTexture texture;  // made without a context, as on a loading thread
};

TEST_F(SurfaceTextures, showTheNewestPictureWhateverItsSize) {
    Drawing drawing(window.Window());
    BindNewTexture(GL_TEXTURE_EXTERNAL_OES);
    const GLuint bystander = BindNewTexture(GL_TEXTURE_2D);

    // Replaced before any latch, so this green picture must never appear.
    texture.Consume(Halves(4, green, green));
    texture.Consume(Halves(4, red, blue));
    EXPECT_EQ(LatchAndShow(drawing), UpperAndLower(red, blue));
    // Nothing new has come, so this latch uploads nothing and the picture must stay.
    EXPECT_EQ(LatchAndShow(drawing), UpperAndLower(red, blue));
    texture.Consume(Halves(4, blue, green));
    EXPECT_EQ(LatchAndShow(drawing), UpperAndLower(blue, green));
    // The 4 x 4 image does not fit this one, so Latch has to make another and attach it.
    texture.Consume(Halves(9, green, red));
    EXPECT_EQ(LatchAndShow(drawing), UpperAndLower(green, red));

    GLint bound = 0;
    // Making and filling the image binds its own 2D texture, after which this one must be bound
    // again.
    glGetIntegerv(GL_TEXTURE_BINDING_2D, &bound);
    EXPECT_EQ(static_cast<GLuint>(bound), bystander);
}

TEST_F(SurfaceTextures, moveToANewContextAndDeleteNothingOfItsOwn) {
    texture.Consume(Halves(4, red, blue));
    {
        Drawing first(window.Window());
        BindNewTexture(GL_TEXTURE_EXTERNAL_OES);
        texture.Latch();
    }
    Drawing second(window.Window());
    BindNewTexture(GL_TEXTURE_EXTERNAL_OES);
    // The image's texture was also the second one made in the first context, so a driver that
    // counts names up gives this texture the same number. Deleting the old image by name would hit
    // it.
    const GLuint namesake = BindNewTexture(GL_TEXTURE_2D);
    EXPECT_EQ(LatchAndShow(second), UpperAndLower(red, blue));
    texture.Abandon();
    EXPECT_TRUE(glIsTexture(namesake));
}

TEST_F(SurfaceTextures, abandonedOnAnotherThreadFreeTheirTextureAtTheNextSwap) {
    Drawing drawing(window.Window());
    BindNewTexture(GL_TEXTURE_EXTERNAL_OES);
    texture.Consume(Halves(4, red, blue));
    texture.Latch();
    // One is the external texture bound above, the other the 2D texture behind the image.
    ASSERT_EQ(CountTextures(), 2);

    // This thread has no context, so the deletion waits in the context's queue until the swap.
    std::thread([&] { texture.Abandon(); }).join();
    drawing.Swap();
    EXPECT_EQ(CountTextures(), 1);
    EXPECT_FALSE(texture.Consume(Halves(4, red, blue)));
}

TEST_F(SurfaceTextures, announceOnlyThePicturesOfOtherThreads) {
    int announced = 0;
    texture.SetListener([&] { ++announced; });
    Drawing drawing(window.Window());
    BindNewTexture(GL_TEXTURE_EXTERNAL_OES);

    texture.Consume(Halves(4, red, blue));
    // Before this the texture knows no context, and any thread that has one counts as drawing.
    // Afterwards the contexts are compared, so the picture on either side of the latch tests a
    // different case.
    texture.Latch();
    texture.Consume(Halves(4, red, blue));
    EXPECT_EQ(announced, 0);
    std::thread([&] { texture.Consume(Halves(4, red, blue)); }).join();
    EXPECT_EQ(announced, 1);
}

}

// The upper and the lower colour, as 0xRRGGBBAA, of the external texture that `latch` fills.
extern "C" JNIEXPORT jintArray JNICALL Java_android_view_SurfaceChecks_sample(JNIEnv* env, jclass, jobject latch) {
    test::TestWindow window(4, 4);
    Drawing drawing(window.Window());
    BindNewTexture(GL_TEXTURE_EXTERNAL_OES);
    // Runs on this thread, with the context current and the external texture bound, as latching
    // needs.
    env->CallVoidMethod(latch, env->GetMethodID(env->GetObjectClass(latch), "run", "()V"));
    // The exception stays pending and is thrown in Java on return, and few JNI calls are allowed
    // until then.
    if (env->ExceptionCheck()) {
        return nullptr;
    }
    drawing.ShowExternalTexture();
    // The cast keeps the bits, so a colour with a high red byte, such as 0xFF0000FF, reaches Java
    // as a negative int.
    const jint colors[] = {static_cast<jint>(window.PixelAt(1, 0)), static_cast<jint>(window.PixelAt(1, 3))};
    const jintArray result = env->NewIntArray(2);
    env->SetIntArrayRegion(result, 0, 2, colors);
    return result;
}

}
