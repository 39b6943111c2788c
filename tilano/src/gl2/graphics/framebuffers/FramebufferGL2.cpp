/*
 * Builds framebuffer objects level by level and draws the lower levels from level 0. Create makes
 * level 0 with its depth; other levels get their objects when they are first bound or drawn.
 * Binding level 0 marks the lower levels out of date and queues those that had been ready, and
 * ProcessPendingMips later redraws what is queued through CreateMip. Bind saves the previous
 * binding and viewport in the object and Unbind restores them, so the two must come in pairs for
 * each framebuffer.
 */
#include "gl2/graphics/framebuffers/FramebufferGL2.h"

#include "gl2/graphics/FullscreenQuad.h"
#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/framebuffers/DepthBufferManager.h"
#include "graphics/PictureLimit.h"
#include "material/MaterialProperty.h"

#include "core/diagnostics/Trace.h"

#include <GLES2/gl2ext.h>

#include <algorithm>

namespace morvik::tilano {
namespace {

constexpr char kNonLinearDepth[] = "GL_NV_depth_nonlinear";

// The reference keeps a queued framebuffer alive until its turn, even if nobody else holds it any
// more.
struct MipGeneration {
    Ref<FramebufferGL2> framebuffer;
    unsigned level;
};

List<MipGeneration>& PendingMips() {
    // Allocated and never deleted, so no destructor runs at exit and releases framebuffers when
    // their GL context may be gone.
    static auto& s_pendingMips = *new List<MipGeneration>;
    return s_pendingMips;
}

GLuint GetBoundFramebuffer() {
    return static_cast<GLuint>(gl::GetInteger(GL_FRAMEBUFFER_BINDING));
}

// Binds a framebuffer for the length of a scope. m_previous is initialized before the
// constructor's body runs, and so reads the old binding and not the new one.
class ScopedBinding {
public:
    explicit ScopedBinding(GLuint framebuffer) { glBindFramebuffer(GL_FRAMEBUFFER, framebuffer); }
    ~ScopedBinding() { glBindFramebuffer(GL_FRAMEBUFFER, m_previous); }

private:
    const GLuint m_previous = GetBoundFramebuffer();
};

// Detaches the textures first: some drivers keep those of a deleted framebuffer alive.
void ReleaseFramebuffer(GLuint framebuffer) {
    {
        // The inner scope restores the old binding before the deletion. If the framebuffer was
        // itself the bound one, GL turns the binding to 0 when it is deleted.
        const ScopedBinding binding(framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, 0, 0);
    }
    glDeleteFramebuffers(1, &framebuffer);
}

GLName GenerateFramebuffer() {
    GLuint name = 0;
    glGenFramebuffers(1, &name);
    return {name, ReleaseFramebuffer};
}

void ReleaseBuffer(GLuint renderbuffer) {
    // Without a device there is no manager to give the buffer back to.
    if (GraphicsDeviceGL2* device = GraphicsDeviceGL2::GetGraphicsDevice()) {
        device->GetDepthBufferManager().ReleaseBuffer(renderbuffer);
    }
}

// The name's release function lowers the manager's count instead of deleting the renderbuffer,
// which others may be using.
GLName BorrowBuffer(GraphicsDeviceGL2& device, const Framebuffer::InitParams& params, GLenum format) {
    return {device.GetDepthBufferManager().GetBuffer(params.width, params.height, format), ReleaseBuffer};
}

GLenum BestDepthFormat(const GraphicsDeviceGL2& device) {
    if (device.IsExtensionSupported(kNonLinearDepth)) {
        return GL_DEPTH_COMPONENT16_NONLINEAR_NV;
    }
    return device.IsExtensionSupported("GL_OES_depth24") ? GL_DEPTH_COMPONENT24_OES : GL_DEPTH_COMPONENT16;
}

bool HasPackedDepthStencil(const GraphicsDeviceGL2& device) {
    return device.IsExtensionSupported("GL_OES_packed_depth_stencil") ||
           device.IsExtensionSupported("GL_EXT_packed_depth_stencil");
}

// Makes the texture if there is none yet, and gives it storage in the current context.
bool AllocateTexture(Ref<TextureGL2>& texture, const RectangleI& area, TextureFormat format) {
    if (!texture) {
        texture = MakeRef<TextureGL2>();
        texture->SetPixels(area.Width(), area.Height(), format, {});
    }
    return texture->CreateGLTexture();
}

}

FramebufferGL2::FramebufferGL2() = default;

FramebufferGL2::~FramebufferGL2() {
    FramebufferGL2::Destroy();
}

SizeT<uint32_t> FramebufferGL2::GetMipDimensions(unsigned level, uint32_t width, uint32_t height) {
    // Stopping at the first side of 1 keeps the other side as it is: 256 x 16 becomes 16 x 1 at
    // level 4 and remains so at level 5. Odd sides round down.
    for (; level > 0 && width > 1 && height > 1; --level) {
        width /= 2;
        height /= 2;
    }
    return {width, height};
}

RectangleI FramebufferGL2::GetArea(unsigned level) const {
    const auto [width, height] = GetMipDimensions(level, m_params.width, m_params.height);
    return {0, 0, static_cast<int>(width), static_cast<int>(height)};
}

// ---- Making and releasing the GL objects

bool FramebufferGL2::Create(const InitParams& params) {
    Destroy();
    // Stored before anything is allocated, because the sizes, the colour format and the depth
    // option are read from here.
    m_params = params;
    if (IsAbsurdSize(params.width, params.height) || !AllocateMipLevel(0)) {
        return false;
    }
    // Level 0 is never generated, so it counts as ready from the start. Lower levels stay pending
    // until CreateMip has drawn them.
    m_levels[0].pending = false;
    return true;
}

void FramebufferGL2::Destroy() {
    // The framebuffer objects go before the depth buffers attached to them. Within a level the
    // framebuffer is declared after its texture and is therefore destroyed first, too.
    m_levels.clear();
    m_depthTexture.reset();
    m_depthBuffer.Reset();
    m_stencilBuffer.Reset();
}

bool FramebufferGL2::AllocateMipLevel(unsigned level) {
    if (level >= m_levels.size()) {
        // Levels that are skipped get empty entries: asking for level 3 first adds 1 and 2 without
        // objects, and IsMipReady is false for them. Growing the vector also invalidates
        // references into it.
        m_levels.resize(level + 1);
    }
    if (m_levels[level].framebuffer) {
        return true;
    }

    // Declared before the binding, so that on an early return the old binding is restored first
    // and the unfinished framebuffer is released after it.
    GLName framebuffer = GenerateFramebuffer();
    const ScopedBinding binding(framebuffer.Get());
    if ((level == 0 && !AttachDepth()) || !AttachColor(level)) {
        return false;
    }
    if (const GLenum status = glCheckFramebufferStatus(GL_FRAMEBUFFER); status != GL_FRAMEBUFFER_COMPLETE) {
        Debug::Trace(TraceLevel::Error, "FramebufferGL2::Create(): glCheckFramebufferStatus fail: 0x%08X\n", status);
        return false;
    }
    // Stored only once it is complete. After a failure the entry has no framebuffer, and the next
    // call tries again with whatever texture was made.
    m_levels[level].framebuffer = std::move(framebuffer);
    return true;
}

bool FramebufferGL2::AttachColor(unsigned level) {
    // Without a colour format the framebuffer has depth alone. GetColorTexture then gives null,
    // and CreateMip has no source to draw from.
    if (m_params.format == TextureFormat::NotSet) {
        return true;
    }
    Ref<TextureGL2>& color = m_levels[level].color;
    if (!AllocateTexture(color, GetArea(level), m_params.format)) {
        return false;
    }
    color->Premultiply = true;
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color->GetGLTexture(), 0);
    return true;
}

bool FramebufferGL2::AttachDepth() {
    GraphicsDeviceGL2& device = *GraphicsDeviceGL2::GetGraphicsDevice();
    const auto attach = [](GLenum attachment, const GLName& buffer) {
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Get());
    };

    switch (m_params.depthOption) {
        case FramebufferDepthOption::None:
            return true;

        case FramebufferDepthOption::DepthTexture: {
            const bool nonLinear = device.IsExtensionSupported(kNonLinearDepth);
            if (!AllocateTexture(m_depthTexture, GetArea(0),
                                 nonLinear ? TextureFormat::Depth16NonLinear : TextureFormat::Depth16)) {
                return false;
            }
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_depthTexture->GetGLTexture(),
                                   0);
            return true;
        }

        case FramebufferDepthOption::Depth:
            // Framebuffers of equal size and format get the same renderbuffer, so the depth drawn
            // here lasts only until another of them draws or clears.
            m_depthBuffer = BorrowBuffer(device, m_params, BestDepthFormat(device));
            attach(GL_DEPTH_ATTACHMENT, m_depthBuffer);
            return true;

        case FramebufferDepthOption::DepthStencil: {
            const bool packed = HasPackedDepthStencil(device);
            // When packed, both requests have the same descriptor: they return one renderbuffer
            // with two users, and each member gives back its own share. Otherwise they are two
            // separate buffers.
            m_depthBuffer = BorrowBuffer(device, m_params, packed ? GL_DEPTH24_STENCIL8_OES : BestDepthFormat(device));
            m_stencilBuffer = BorrowBuffer(device, m_params, packed ? GL_DEPTH24_STENCIL8_OES : GL_STENCIL_INDEX8);
            attach(GL_DEPTH_ATTACHMENT, m_depthBuffer);
            attach(GL_STENCIL_ATTACHMENT, m_stencilBuffer);
            return true;
        }
    }
    Debug::Trace(TraceLevel::Error, "FramebufferGL2::Create(): Invalid FBO depth option\n");
    return false;
}

// ---- Drawing into it

void FramebufferGL2::Bind(GraphicsDevice& device, unsigned level) {
    device.FlushBatchedDraws();  // they belong to the previous target
    // Does nothing for a level that already has its framebuffer. It also grows m_levels, which the
    // indexing below relies on.
    AllocateMipLevel(level);
    // There is room for one saved state. Binding this framebuffer again before Unbind, at whatever
    // level, would overwrite the state to go back to; different framebuffers can be nested.
    m_savedBinding = GetBoundFramebuffer();
    glBindFramebuffer(GL_FRAMEBUFFER, m_levels[level].framebuffer.Get());
    if (m_clearOnBind) {
        static_cast<GraphicsDeviceGL2&>(device).ClearBuffers(GetBufferBits(), m_clearColor);
    }
    m_savedViewport = device.GetViewport();
    device.SetViewport(GetArea(level));

    if (level == 0) {
        for (unsigned lower = 1; lower < m_levels.size(); ++lower) {
            // Levels already pending are passed over, so two draws to level 0 in a row queue each
            // lower level once. A level that nobody has asked for is not queued either.
            if (IsMipReady(lower)) {  // a picture that is taken anew in every frame would lack it in every other
                EnqueMipGeneration(lower);
            }
            m_levels[lower].pending = true;
        }
    }
    m_bound = true;
}

void FramebufferGL2::Unbind(GraphicsDevice& device) {
    // Batched draws were meant for this framebuffer and have to reach it before the binding
    // changes.
    device.FlushBatchedDraws();
    device.SetViewport(m_savedViewport);
    glBindFramebuffer(GL_FRAMEBUFFER, std::exchange(m_savedBinding, 0));
    m_bound = false;
}

GLbitfield FramebufferGL2::GetBufferBits() const {
    switch (m_params.depthOption) {
        case FramebufferDepthOption::None:
            return GL_COLOR_BUFFER_BIT;
        case FramebufferDepthOption::DepthStencil:
            return GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
        default:
            // The colour bit is also given without a colour texture; GL ignores the bit of a
            // buffer that is not there.
            return GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT;
    }
}

// ---- Lower levels

bool FramebufferGL2::IsMipReady(unsigned level) const {
    return level < m_levels.size() && m_levels[level].framebuffer && !m_levels[level].pending;
}

void FramebufferGL2::EnqueMipGeneration(unsigned level) {
    // Takes a reference to itself, so the object must be one that is managed by Ref. Duplicates
    // are not looked for.
    PendingMips().push_back({this, level});
}

void FramebufferGL2::ProcessPendingMips(GraphicsDeviceGL2& device) {
    // The list is emptied before the drawing starts. Anything queued meanwhile waits for the next
    // call and does not disturb this loop.
    for (const auto& [framebuffer, level] : std::exchange(PendingMips(), {})) {
        framebuffer->CreateMip(device, level);
    }
}

void FramebufferGL2::ClearPendingMips() {
    PendingMips().clear();
}

void FramebufferGL2::CreateMip(GraphicsDeviceGL2& device, unsigned level) {
    // Level 0 is the source and cannot be drawn from itself.
    if (level == 0 || !GetColorTexture(0) || !AllocateMipLevel(level)) {
        return;
    }
    if (!m_mipProperty) {
        m_mipProperty = std::make_unique<MaterialProperty>();
    }
    m_mipProperty->SetMaterial(materials::kMip);
    // Every lower level is drawn straight from level 0 and not from the level above it, so levels
    // can be made in any order and with gaps between them.
    m_mipProperty->SetTexture(blocks::kDiffuseMap, GetColorTexture(0));

    Bind(device, level);
    device.SetBlendingEnabled(true);
    device.ApplyViewport(device.GetViewport());
    DrawFullscreenQuad(device, *m_mipProperty);
    // Binding a lower level leaves the pending marks alone, so this is what makes the level ready
    // again.
    m_levels[level].pending = false;
    Unbind(device);
}

// ---- What it holds

TextureGL2* FramebufferGL2::GetColorTexture(unsigned level) const {
    return level < m_levels.size() ? m_levels[level].color.get() : nullptr;
}

TextureGL2* FramebufferGL2::GetDepthTexture() const {
    if (m_params.depthOption != FramebufferDepthOption::DepthTexture) {
        Debug::Trace(TraceLevel::Warning,
                     "FramebufferGL2::GetDepthTexture(): Frame buffer was not created with depth texture option.\n");
    }
    return m_depthTexture;
}

Ref<Texture> FramebufferGL2::CreateTexture(GraphicsDeviceGL2& device, const RectangleI& rectangle) {
    if (!IsMipReady(0)) {
        return nullptr;
    }
    const RectangleI area = GetArea(0);
    // Only the size is limited, while the corner stays where it was asked for: 300 x 50 from a
    // level of 256 x 256 becomes 256 x 50.
    RectangleI source = rectangle == RectangleI{} ? area : rectangle;
    source.right = source.left + std::min(source.Width(), area.Width());
    source.bottom = source.top + std::min(source.Height(), area.Height());

    // The pixels are read from the bound framebuffer. The scope restores the former binding after
    // the read, whether or not it gave a texture.
    const ScopedBinding binding(m_levels[0].framebuffer.Get());
    Texture* texture = nullptr;
    device.ReadPixels(source, &texture, area, ReadPixelsMode::BottomUp);
    return texture;
}

void FramebufferGL2::Emit(MemoryTracer* tracer) {
    enum ReportTag { kColorBytes = 6 };
    Framebuffer::Emit(tracer);
    tracer->EmitType(MemoryType::Graphics);
    uint32_t textureBytes = 0;
    for (const FramebufferMipLevel& level : m_levels) {
        textureBytes += level.color ? level.color->GetAllocatedSize() : 0;
        tracer->EmitObject(level.color.get());
    }
    tracer->EmitTag(static_cast<int>(textureBytes), kColorBytes);
    // Framebuffer::Emit has reported the base part, so it is taken off here. Borrowed depth and
    // stencil buffers are left to DepthBufferManager, where shared ones count once.
    tracer->EmitAllocation(sizeof(FramebufferGL2) - sizeof(Framebuffer) +
                           m_levels.capacity() * sizeof(FramebufferMipLevel));
    tracer->EmitObject(m_depthTexture.get());
    tracer->EmitObject(m_mipProperty.get());
}

}
