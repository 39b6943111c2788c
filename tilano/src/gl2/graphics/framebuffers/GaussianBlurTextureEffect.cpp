/*
 * Blurs a region of a texture in two passes, one across and one down, on a picture scaled so that
 * a fixed kernel gives the wanted strength. Apply queues the effect and at once returns a texture
 * that has no pixels yet. RenderEffect later draws with the device into two framebuffers and hands
 * the second to the delegate, through which the returned texture gets its content. The constructor
 * needs no GL, so limits of the GPU are applied only when the framebuffers are obtained.
 */
#include "gl2/graphics/framebuffers/GaussianBlurTextureEffect.h"

#include "content/IHostInterface.h"
#include "gl2/graphics/FullscreenQuad.h"
#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "graphics/FramebufferManager.h"
#include "material/MaterialProperty.h"

#include "core/math/SaturatingCast.h"
#include "core/registry/ClassFactory.h"

#include <algorithm>
#include <cmath>

namespace morvik::tilano {
namespace {

constexpr RectangleF kWhole{0, 0, 1, 1};

// The side of the picture on which the kernel covers `strength` texels of the source.
uint32_t TargetSide(RealFloat share, int sourceSide, RealFloat strength) {
    constexpr RealFloat kernelTaps = 5;
    // For a whole side of 1000 texels and a strength of 10 this is 5 / 10 * 1000 = 500 pixels:
    // each covers 2 texels, and 5 taps cover 10. A strength of 0.1 would give 50000, which
    // CreateFBO cuts down. The side is at least 1.
    return std::max(SaturatingCast<uint32_t>(kernelTaps / strength * share * static_cast<RealFloat>(sourceSide)), 1u);
}

RectangleF CoordinatesOf(const Texture& texture, const RectangleF& region) {
    // The picture may fill only part of its texture, so a region given in fractions of the picture
    // is mapped into that part. With coordinates from 0 to 0.5, a region from 0.5 to 1 becomes
    // 0.25 to 0.5.
    const RectangleF all = texture.GetUVCoordinates();
    return {all.left + all.Width() * region.left, all.top + all.Height() * region.top,
            all.left + all.Width() * region.right, all.top + all.Height() * region.bottom};
}

// Fills the whole target, also a pooled one that is larger than was asked for.
void RenderPass(GraphicsDeviceGL2& device, Framebuffer& target, MaterialProperty& material, Texture& input,
                const RectangleF& uv) {
    target.Bind(device);
    // The targets are not cleared, and blending would let their old content show through.
    device.SetBlendingEnabled(false);
    device.SetDepthTestEnabled(false);  // a pooled target may have a depth buffer
    device.ApplyViewport(device.GetViewport());
    material.SetTexture(blocks::kDiffuseMap, &input);
    DrawFullscreenQuad(device, material, uv);
    target.Unbind(device);
}

void RenderMIP(GraphicsDeviceGL2& device, Framebuffer& target, Texture& input, const RectangleF& region) {
    MaterialProperty downsample;
    downsample.SetMaterial(materials::kMip);
    downsample.SetEnabled(switches::kUVTransform, true);
    RenderPass(device, target, downsample, input, CoordinatesOf(input, region));
}

// `step` is one pixel of the target along the pass, as a fraction of the target.
void RenderEffectStep(GraphicsDeviceGL2& device, Framebuffer& target, Texture& input, const RectangleF& region,
                      const Vector2& step) {
    MaterialProperty blur;
    blur.SetMaterial(materials::kGaussianBlurMip);
    if (IHostInterface* host = GetHostInterface(); !host || !host->IsOverridden(blur, BlendMode::Unset)) {
        blur.SetBlendMode(BlendMode::Unset);
    }
    const RectangleF uv = CoordinatesOf(input, region);
    // The step is turned from a fraction of the target into one of the input's coordinates. With
    // 100 pixels across and a uv width of 0.5, 0.01 becomes 0.005.
    blur.SetVertexParameter(blocks::kSingleStepOffset, Vector2{uv.Width() * step.x, uv.Height() * step.y});

    const TextureWrapMode wrapMode = input.GetWrapMode();
    // Taps beyond the edge of the texture then read its mirror image and not the opposite edge.
    // The former mode is put back after the pass, as the source is also used by others.
    input.SetWrapMode(TextureWrapMode::MirroredRepeat);
    RenderPass(device, target, blur, input, uv);
    input.SetWrapMode(wrapMode);
}

}

Ref<Texture> GaussianBlurTextureEffect::Apply(const Ref<Texture>& source, const RectangleF& region,
                                              RealFloat strength) {
    const auto effect = MakeRef<GaussianBlurTextureEffect>(source, region, strength);
    PushPendingEffect(effect);
    return effect->GetEffectTexture();
}

GaussianBlurTextureEffect::GaussianBlurTextureEffect(const Ref<Texture>& source, const RectangleF& region,
                                                     RealFloat strength)
    : m_source(dynamic_pointer_cast<TextureGL2>(source)), m_region(region), m_strength(strength) {
    // A source that is null or not a TextureGL2 leaves m_result null, and RenderEffect then draws
    // nothing.
    m_result = m_source ? ClassFactory::Instance().Create<TextureGL2>(NameHash("Texture")) : nullptr;
    if (!m_result) {
        return;
    }
    const SizeI size = m_source->GetDimensions();
    const bool transparent = m_source->IsTransparent();
    m_target.width = TargetSide(region.Width(), size.width, strength);
    m_target.height = TargetSide(region.Height(), size.height, strength);
    m_target.format = transparent ? TextureFormat::RGBA8888 : TextureFormat::RGB888;

    // It needs no storage of its own, since what it shows comes from the framebuffer that the
    // delegate is given later.
    m_result->SetPixels(0, 0, m_target.format, {});
    m_result->FullyOpaque = !transparent;
    m_result->Premultiply = m_source->IsPremultiplied();  // the passes do not blend
    m_delegate = MakeRef<FrameBufferTextureDelegate>(m_result);
    m_result->SetDelegate(m_delegate);
}

void GaussianBlurTextureEffect::RenderEffect(GraphicsDeviceGL2& device) {
    // If either framebuffer cannot be had, `down` is null and the delegate stays without one.
    const Ref<Framebuffer> across = m_result ? CreateFBO() : nullptr;
    const Ref<Framebuffer> down = across ? CreateFBO() : nullptr;
    if (!down) {
        return;
    }
    // Measured on the framebuffer obtained and not on m_target, because its size may have been
    // capped or come larger from the pool.
    const Vector2 horizontalStep{1 / static_cast<RealFloat>(across->GetWidth()), 0};
    const Vector2 verticalStep{0, 1 / static_cast<RealFloat>(across->GetHeight())};

    // Uploads the source under its own wrap mode, which chooses its filter for good.
    m_source->PreRender();
    // At a strength of 1 the first pass reads the source itself. Otherwise the region is first
    // scaled into `down`, which can be reused as the last target because its picture has by then
    // been read into `across`.
    if (std::abs(m_strength - 1) < kEpsilon) {
        RenderEffectStep(device, *across, *m_source, m_region, horizontalStep);
    } else {
        RenderMIP(device, *down, *m_source, m_region);
        RenderEffectStep(device, *across, *down->GetColorTexture(), kWhole, horizontalStep);
    }
    m_source->PostRender();

    // The region was cut out by the first draw; applying it again would crop the picture twice.
    RenderEffectStep(device, *down, *across->GetColorTexture(), kWhole, verticalStep);
    m_delegate->SetFramebuffer(down);
}

Ref<Framebuffer> GaussianBlurTextureEffect::CreateFBO() const {
    // The fainter the blur, the larger its picture. At this side the kernel is already too narrow to be seen.
    constexpr GLint kFinestSide = 4096;
    // The query needs a current context, which is there when the effect is rendered. Each side is
    // capped by itself: where the GPU allows 4096 or more, 50000 x 300 becomes 4096 x 300.
    const GLint longestSide = std::min(gl::GetInteger(GL_MAX_TEXTURE_SIZE), kFinestSide);
    Framebuffer::InitParams params = m_target;
    params.width = std::min<uint32_t>(params.width, longestSide);
    params.height = std::min<uint32_t>(params.height, longestSide);

    const Vector3 size{static_cast<RealFloat>(params.width), static_cast<RealFloat>(params.height), 0};
    Ref<Framebuffer> framebuffer = FramebufferManager::Instance().Obtain(size, 1, params);
    if (framebuffer) {
        framebuffer->SetClearOnBind(false);  // every pass fills all of it
    }
    return framebuffer;
}

}
