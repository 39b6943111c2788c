/*
 * Exercises framebuffers in a live GL context and judges them by the pixels they show, by GL's own
 * state and by captured traces. Most tests make a 4 by 4 target with Make, fill it through
 * DrawInto and read it through Shown, which draws the colour texture and returns the pixels. Lower
 * levels and the deletion of shared depth buffers wait for the device's pending rendering or the
 * render queue, so the tests run those between an action and its check.
 */
#include "gl2/graphics/framebuffers/FramebufferGL2.h"

#include "gl2/graphics/FullscreenQuad.h"
#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/framebuffers/DepthBufferManager.h"
#include "material/MaterialProperty.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/Sprites.h"

#include <gmock/gmock.h>

#include <thread>

namespace morvik::tilano {
namespace {

using testing::Each;
using testing::ElementsAre;

using namespace test::colors;

class Framebuffers : public testing::Test {
protected:
    static Ref<FramebufferGL2> Make(FramebufferDepthOption depth = FramebufferDepthOption::None,
                                    TextureFormat format = TextureFormat::RGBA8888) {
        auto framebuffer = MakeRef<FramebufferGL2>();
        // Null when Create fails, so a test can check the result like a bool.
        return framebuffer->Create({4, 4, depth, format}) ? framebuffer : nullptr;
    }

    // Covers the bound target: its first rows with that colour, the other half with blue.
    void Draw(uint32_t first) {
        // The colour constants have red in their top byte; big-endian order puts red first in
        // memory, as RGBA8888 wants, on any host.
        const uint32_t rows[] = {htobe32(first), htobe32(kBlue)};
        const auto picture = Texture::CreateTexture(1, 2, TextureFormat::RGBA8888, rows, 4);
        // Linear filtering would mix the two rows across the target; nearest keeps a hard edge
        // halfway down.
        picture->SetWrapMode(TextureWrapMode::ClampNearest);
        MaterialProperty copy;
        copy.SetMaterial(materials::kMip);
        copy.SetTexture(blocks::kDiffuseMap, picture);
        engine.Device().ApplyViewport(engine.Device().GetViewport());
        DrawFullscreenQuad(engine.Device(), copy);
    }

    void DrawInto(Framebuffer& framebuffer, uint32_t first) {
        framebuffer.Bind(engine.Device());
        Draw(first);
        framebuffer.Unbind(engine.Device());
    }

    std::vector<uint32_t> Shown(const Framebuffer& framebuffer, unsigned level = 0) {
        return engine.DrawTexture(*framebuffer.GetColorTexture(level)).Pixels();
    }

    // The query answers for whichever framebuffer is bound, hence the Bind, which by default also
    // clears the picture.
    GLuint DepthBufferOf(Framebuffer& framebuffer) {
        GLint name = 0;
        framebuffer.Bind(engine.Device());
        glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT,
                                              GL_FRAMEBUFFER_ATTACHMENT_OBJECT_NAME, &name);
        framebuffer.Unbind(engine.Device());
        return name;
    }

    test::GraphicsEngine engine;
    test::CapturedTraces traces;
};

TEST_F(Framebuffers, haveTheBuffersAskedForAndClearThemAll) {
    struct Case {
        FramebufferDepthOption option;
        bool depth, stencil;
    };
    for (const auto& [option, depth, stencil] :
         std::initializer_list<Case>{{FramebufferDepthOption::None, false, false},
                                     {FramebufferDepthOption::DepthTexture, true, false},
                                     {FramebufferDepthOption::Depth, true, false},
                                     {FramebufferDepthOption::DepthStencil, true, true}}) {
        SCOPED_TRACE(static_cast<int>(option));
        const auto framebuffer = Make(option);
        ASSERT_TRUE(framebuffer);

        // The second draw is no nearer than the first, so it shows only where the depth was cleared between them.
        for (const uint32_t color : {kBlue, kRed}) {
            // glClear leaves depth alone while depth writes are off, so Bind has to clear it in
            // spite of this state.
            engine.Device().SetDepthWriteEnabled(false);
            framebuffer->Bind(engine.Device());
            // GL reports these bits for the framebuffer that is bound, so they must be read before
            // Unbind.
            EXPECT_EQ(gl::GetInteger(GL_DEPTH_BITS) > 0, depth);
            EXPECT_EQ(gl::GetInteger(GL_STENCIL_BITS) > 0, stencil);
            engine.Device().SetDepthTestEnabled(true);
            // GL writes depth only while the depth test is on too. Without both, the first draw
            // would leave nothing that could hide the second.
            engine.Device().SetDepthWriteEnabled(true);
            Draw(color);
            framebuffer->Unbind(engine.Device());
        }
        EXPECT_EQ(Shown(*framebuffer).front(), kRed);
    }
}

TEST_F(Framebuffers, startTransparentUnlessToldOtherwise) {
    const auto framebuffer = Make();
    // Nothing is drawn between the two calls, so the pixels are what Bind itself left.
    const auto bindAndLook = [&] {
        framebuffer->Bind(engine.Device());
        framebuffer->Unbind(engine.Device());
        return Shown(*framebuffer);
    };
    EXPECT_THAT(bindAndLook(), Each(0));
    framebuffer->SetClearColor({1, 0, 0, 1});
    EXPECT_THAT(bindAndLook(), Each(kRed));
    framebuffer->SetClearColor({0, 0, 1, 1});
    framebuffer->SetClearOnBind(false);
    // The clear colour is blue by now, but with clearing off the red of the previous bind has to
    // survive.
    EXPECT_THAT(bindAndLook(), Each(kRed));
}

TEST_F(Framebuffers, giveBackTheTargetAndViewportThatTheyFound) {
    const auto outer = Make();
    outer->Bind(engine.Device());
    engine.Device().SetViewport(1, 2, 3, 1);
    const GLint binding = gl::GetInteger(GL_FRAMEBUFFER_BINDING);

    // A framebuffer that works and one that can't be created: neither may disturb the outer
    // binding or viewport.
    DrawInto(*Make(), kRed);
    EXPECT_FALSE(Make(FramebufferDepthOption::None, TextureFormat::Alpha8));
    EXPECT_EQ(gl::GetInteger(GL_FRAMEBUFFER_BINDING), binding);
    // SetViewport takes a position and a size, the rectangle holds edges: 1 + 3 = 4 and 2 + 1 = 3.
    EXPECT_EQ(engine.Device().GetViewport(), (RectangleI{1, 2, 4, 3}));
    outer->Unbind(engine.Device());
}

TEST_F(Framebuffers, thatCannotBeMadeSayWhy) {
    EXPECT_FALSE(Make(FramebufferDepthOption{4}));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Invalid FBO depth option"));
    // GLES2 can't render to luminance textures, so the framebuffer is incomplete.
    EXPECT_FALSE(Make(FramebufferDepthOption::Depth, TextureFormat::Luminance));
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "glCheckFramebufferStatus fail"));
}

TEST_F(Framebuffers, mayBeAsLargeAsAnyScreenButDoNotTakeGigabytes) {
    const auto framebuffer = MakeRef<FramebufferGL2>();
    // At two bytes a pixel this is about 66 MB.
    EXPECT_TRUE(framebuffer->Create({7680, 4320, FramebufferDepthOption::None, TextureFormat::RGB565}));
    // 256 million pixels: even 16-bit depth would take 512 MB.
    EXPECT_FALSE(framebuffer->Create({16000, 16000, FramebufferDepthOption::Depth, TextureFormat::NotSet}));
}

TEST_F(Framebuffers, mayHaveOnlyADepthTexture) {
    const auto framebuffer = Make(FramebufferDepthOption::DepthTexture, TextureFormat::NotSet);
    ASSERT_TRUE(framebuffer);
    EXPECT_FALSE(framebuffer->GetColorTexture());
    EXPECT_TRUE(glIsTexture(framebuffer->GetDepthTexture()->GetGLTexture()));
}

TEST_F(Framebuffers, ofOneSizeShareADepthBufferUntilTheLastIsGone) {
    auto first = Make(FramebufferDepthOption::DepthStencil);
    auto second = Make(FramebufferDepthOption::DepthStencil);
    const GLuint shared = DepthBufferOf(*first);
    EXPECT_EQ(DepthBufferOf(*second), shared);
    // The size is the same, but a different depth option needs a buffer of its own.
    EXPECT_NE(DepthBufferOf(*Make(FramebufferDepthOption::Depth)), shared);

    first.reset();
    // The last owner goes on another thread, where the GL context isn't current. The renderbuffer
    // therefore has to outlive the reset, and goes when the render queue runs.
    std::jthread([&] { second.reset(); }).join();
    EXPECT_TRUE(glIsRenderbuffer(shared));
    engine.RunRenderQueue();
    EXPECT_FALSE(glIsRenderbuffer(shared));
    EXPECT_THAT(traces.Texts(TraceLevel::Warning), testing::IsEmpty());

    // The name is already gone, so this second release only leaves a warning.
    engine.Device().GetDepthBufferManager().ReleaseBuffer(shared);
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "non-exist buffer"));
}

TEST_F(Framebuffers, drawLowerLevelsOnRequestAndKeepThemUpToDate) {
    const auto framebuffer = Make();
    DrawInto(*framebuffer, kRed);
    framebuffer->EnqueMipGeneration(1);
    // The request alone draws nothing.
    EXPECT_FALSE(framebuffer->IsMipReady(1));

    engine.Device().ProcessPendingRendering(PendingRenderingMode::All);
    ASSERT_TRUE(framebuffer->IsMipReady(1));
    // Level 1 of a 4 by 4 target is 2 by 2: one red row above one blue row.
    EXPECT_THAT(Shown(*framebuffer, 1), ElementsAre(kRed, kRed, kBlue, kBlue));

    DrawInto(*framebuffer, kBlue);
    EXPECT_TRUE(framebuffer->IsMipReady(0));
    // Drawing into the framebuffer makes level 1 stale. The earlier request still stands, so the
    // next pending rendering redraws it without a new one.
    EXPECT_FALSE(framebuffer->IsMipReady(1));
    engine.Device().ProcessPendingRendering(PendingRenderingMode::All);
    EXPECT_THAT(Shown(*framebuffer, 1), Each(kBlue));
}

TEST(FramebufferGL2, stopsHalvingWhenASideIsDownToOne) {
    // Each level halves and rounds down: 641 becomes 320, then 160.
    EXPECT_EQ(FramebufferGL2::GetMipDimensions(2, 641, 480), (SizeT<uint32_t>{160, 120}));
    // Level 1 is already 320 by 1, so levels 2 and 3 keep that size.
    EXPECT_EQ(FramebufferGL2::GetMipDimensions(3, 640, 2), (SizeT<uint32_t>{320, 1}));
}

TEST_F(Framebuffers, areReadBackWholeOrInPart) {
    const auto framebuffer = Make();
    DrawInto(*framebuffer, kRed);
    // An empty rectangle stands for the whole framebuffer.
    EXPECT_EQ(engine.DrawTexture(*framebuffer->CreateTexture(engine.Device(), {})).Pixels(), Shown(*framebuffer));
    // Left, top, right, bottom: column 0 of rows 1 and 2, the last red row and the first blue one.
    EXPECT_THAT(engine.DrawTexture(*framebuffer->CreateTexture(engine.Device(), {0, 1, 1, 3})).Pixels(),
                ElementsAre(kRed, kBlue));
}

TEST_F(Framebuffers, workAgainAfterTheirDeviceWasReplaced) {
    const auto framebuffer = Make(FramebufferDepthOption::DepthStencil);
    // Level 1 is made at once and level 2 only queued, so the restart meets both a finished level
    // and an open request.
    framebuffer->CreateMip(engine.Device(), 1);
    framebuffer->EnqueMipGeneration(2);

    engine.RestartDevice();
    EXPECT_FALSE(framebuffer->IsMipReady(1));
    const auto fresh = Make(FramebufferDepthOption::DepthStencil);  // takes the names that the old one had
    DrawInto(*fresh, kBlue);
    // Drawn after the fresh one on purpose: if the old framebuffer still used its former names,
    // this red would land in the fresh one's texture.
    DrawInto(*framebuffer, kRed);
    engine.Device().ProcessPendingRendering(PendingRenderingMode::All);

    EXPECT_EQ(Shown(*framebuffer).front(), kRed);
    EXPECT_THAT(Shown(*fresh), Each(kBlue));
    // The request made before the restart isn't carried over to the new device.
    EXPECT_FALSE(framebuffer->IsMipReady(2));
}

}
}
