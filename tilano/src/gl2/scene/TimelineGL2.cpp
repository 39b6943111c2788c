/*
 * Renders a timeline into a framebuffer, either as a freeze frame that later stands in for its
 * children or as a snapshot for a caller. Both go through RenderPicture, which forces the timeline
 * visible, draws it with the borrowed 2D camera and puts its state back. Once a freeze frame is
 * taken, DrawSetup queues a single quad instead of the children, and Draw later shows the picture
 * on it. The quad is drawn through a shader policy or through a material, depending on whether the
 * material system was enabled when the frame was taken.
 */
#include "gl2/scene/TimelineGL2.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "gl2/material/DrawArrays.h"
#include "gl2/scene/BorrowedCamera.h"

#include "graphics/ShaderPolicyManager.h"
#include "scene/RenderableNode.h"

#include "core/diagnostics/Trace.h"
#include "core/math/Projection.h"

#include <algorithm>
#include <array>
#include <utility>

namespace morvik::tilano {

namespace {

// A strip. The framebuffer's bottom row comes first.
constexpr std::array<Vector3, 4> kQuadPositions = {{{-1, -1, 0}, {-1, 1, 0}, {1, -1, 0}, {1, 1, 0}}};
// Matched to the positions by index: y = -1 takes v = 1, and y = 1 takes v = 0.
constexpr std::array<Vector2, 4> kQuadUVs = {{{0, 1}, {0, 0}, {1, 1}, {1, 0}}};
constexpr std::array<Vector3, 4> kQuadNormals = {{{0, 0, 1}, {0, 0, 1}, {0, 0, 1}, {0, 0, 1}}};

Ref<SpriteRenderObject> CreateQuadObject() {
    const auto object = SpriteRenderObject::Create(PrimitiveType::TriangleStrip);
    object->item->vertexData->positions.Copy(kQuadPositions.data(), kQuadPositions.size());
    object->item->vertexData->uvs.Copy(kQuadUVs.data(), kQuadUVs.size());
    return object;
}

// Climbs through the parents until a timeline has a mask; a missing parent or one that is no
// timeline ends the search.
bool IsInsideMasks(Node* node) {
    const auto* timeline = tilano_cast<Timeline>(node);
    return timeline && (timeline->HasMask() || IsInsideMasks(timeline->GetParent()));
}

// Null when nothing of the rectangle lies on the target, which must be bound.
Ref<Texture> ReadBack(GraphicsDeviceGL2& device, const Framebuffer& target, const RectangleI& wanted,
                      ReadPixelsMode mode) {
    const RectangleI whole{0, 0, static_cast<int>(target.GetWidth()), static_cast<int>(target.GetHeight())};
    const RectangleI clipped{std::max(wanted.left, 0), std::max(wanted.top, 0), std::min(wanted.right, whole.right),
                             std::min(wanted.bottom, whole.bottom)};
    // A default rectangle asks for the whole target. Otherwise the wanted part is clipped: {-10,
    // 5, 50, 400} on a target of 100x200 becomes {0, 5, 50, 200}. One that starts at x = 120 ends
    // up with its left beyond its right, and nothing is read.
    const RectangleI& part = wanted == RectangleI() ? whole : clipped;
    Texture* picture = nullptr;
    if (part.left < part.right && part.top < part.bottom && device.ReadPixels(part, &picture, whole, mode)) {
        picture->Premultiply = true;
    }
    return picture;
}

}

// ---- Taking pictures

// At full opacity: the quad is faded as the timeline is, whenever that changes.
void TimelineGL2::RenderToFreezeFrame(GraphicsDevice& device) {
    const Ref<Framebuffer> target = GetStaticFramebuffer();
    // A picture already taken is kept, so the calls that follow cost nothing until it is marked as
    // not taken.
    if (!target || !(IsFrozen() || IsFadingAsOne()) || IsFreezeFrameTaken()) {
        return;
    }
    target->Bind(device);
    RenderPicture(static_cast<GraphicsDeviceGL2&>(device), 1);
    target->Unbind(device);

    const Vector3 middle = GetActualSize() / 2;
    const Vector3 half = GetPictureSize() / 2;
    // Takes the quad's -1 to 1 to the picture's place in the timeline. The scale is divided out
    // because the picture already contains it and the world matrix applies it again: for a size of
    // 200 and a scale of 2, the right edge goes from 1 to 200 and then to 100, which the world
    // matrix doubles.
    m_frozenPlace = Matrix4::Scale({half.x, half.y, 1}) * Matrix4::Translation({middle.x, middle.y, 0}) *
                    Matrix4::Scale({1 / Scale.GetX(), 1 / Scale.GetY(), 1});
    // Made once and then kept. RenderFrozenFrame takes its presence as the sign to draw through
    // the shader policy.
    if (!m_frozenObject && !ShaderPolicyManager::IsMaterialSystemEnabled()) {
        m_frozenObject = CreateQuadObject();
        m_shaderPolicy = ShaderPolicyManager::Instance().GetShaderPolicy(ShaderPolicyType::Sprite);
    }
    SetFreezeFrameTaken();
}

void TimelineGL2::RenderToSnapshot(GraphicsDevice& device, Framebuffer& target, Ref<Texture>& picture,
                                   const SnapshotRequestInfo& request) {
    auto& deviceGL2 = static_cast<GraphicsDeviceGL2&>(device);
    target.Bind(device);
    // Saved and not simply cleared afterwards, so that a snapshot taken during another one leaves
    // the outer one's flag set.
    const bool wasSnapshotRendering = deviceGL2.IsSnapshotRendering();
    deviceGL2.SetSnapshotRendering(true);
    const Timeline& carrier = GetCarrier();  // a glide also fades it
    RenderPicture(deviceGL2, &carrier == this ? Opacity.Value() : carrier.GetOpacity());
    deviceGL2.SetSnapshotRendering(wasSnapshotRendering);

    // Without a read mode the caller shares the target's own texture, which later drawing into the
    // target changes. Pixels are read while the target is still bound, hence the late Unbind.
    if (request.mode == ReadPixelsMode::None) {
        picture = target.GetColorTexture();
    } else {
        picture = ReadBack(deviceGL2, target, request.rectangle, request.mode);
    }
    target.Unbind(device);
}

void TimelineGL2::RenderPicture(GraphicsDeviceGL2& device, RealFloat opacity) {
    const NodeVisibilityData saved = PreRenderToFBO(device, opacity);
    // In a snapshot the timeline's own masks are applied while drawing, so just those of its
    // parents are still to come. A freeze frame is clipped by its own masks as well when it is
    // shown, so the search starts at the timeline itself.
    device.SetClippedLater(IsInsideMasks(device.IsSnapshotRendering() ? GetParent() : this));
    device.BeginScene();
    RenderToFBOCompCamera(device);
    device.EndScene(false);
    device.SetClippedLater(false);
    PostRenderToFBO(device, saved);
}

// The picture is taken even when the timeline is hidden or culled, and whatever the opacity of its parents.
TimelineGL2::NodeVisibilityData TimelineGL2::PreRenderToFBO(const GraphicsDevice& device, RealFloat opacity) {
    // Has to be asked before Visible is set below, or a hidden timeline would pass for a seen one.
    const bool isSeen = RenderEnabled() && GetCarrier().RenderEnabled();
    // FadeChildren sets the new opacity and returns the one before, which PostRenderToFBO passes
    // back to it. The initializers run in order, so Visible is also read before it changes.
    const NodeVisibilityData saved{.opacity = FadeChildren(opacity),
                                   .visible = Visible.Value(),
                                   .renderFlagsForced = !isSeen || device.IsViewportCullingEnable()};
    Visible = true;
    if (saved.renderFlagsForced) {
        AdjustRenderFlag(true, false);
    }
    return saved;
}

void TimelineGL2::PostRenderToFBO(const GraphicsDevice& device, const NodeVisibilityData& saved) {
    FadeChildren(saved.opacity);
    Visible = saved.visible;
    if (saved.renderFlagsForced) {
        AdjustRenderFlag(false, device.IsViewportCullingEnable());
    }
}

// From as far as the timeline is seen on screen, so that what leaves its plane keeps its perspective.
void TimelineGL2::RenderToFBOCompCamera(GraphicsDeviceGL2& device) {
    const Ref<Camera> onScreen = GetRenderCamera();
    // The eye is read before the 2D camera is borrowed and moved, since the active camera may be
    // that very one.
    device.SetAdjustedEye((onScreen ? *onScreen : *device.GetActiveCamera()).GetWorldMatrix().GetTranslation());
    BorrowedCamera camera(device);
    // A camera at or behind the timeline's plane gives no usable distance; the 2D camera's own is
    // used then.
    const bool usable = onScreen && onScreen->Position.GetZ() > 0;
    const RealFloat distance = usable ? onScreen->Position.GetZ() : camera->Position.GetZ();
    const Vector3 size = GetPictureSize();
    const Vector3 middle = GetActualSize() / 2;
    camera->SetupDistance(distance, size.x, size.y);
    camera->Position = {middle.x, middle.y, distance};
    // Keeps the near plane in front of the timeline's plane at z = 0: at a distance of 10 it lies
    // at 5 or nearer to the camera.
    camera->NearClip = std::min(Camera::DefaultNearClip, distance / 2);
    camera.Update();
    RenderToFBO(device);
}

// With the timeline's scale, effects and lights, but without its placement, camera and highlight. Its masks clip a
// freeze frame whenever that is drawn, and so are only in a snapshot.
void TimelineGL2::RenderToFBO(GraphicsDeviceGL2& device) {
    constexpr RealFloat kFaintest = 0.001f;
    const Timeline& carrier = GetCarrier();
    // This just warns; the picture is still drawn.
    if (carrier.Opacity.Value() < kFaintest) {
        Debug::Trace(TraceLevel::Warning,
                     "Timeline[%s] Opacity is [%f]. RenderToFramebuffer might return an empty texture.\n", Name.Value(),
                     carrier.Opacity.Value());
    }
    const Matrix4& world = carrier.GetWorldMatrix();
    Matrix4 fromWorld;
    world.GetInverse(fromWorld, 0);
    // Undoes the placement and puts the scale back. In a timeline at x = 300 with a scale of 2, a
    // child's point at 10 lies at 320 in the world; the inverse returns it to 10, and the scale
    // makes it 20.
    device.SetViewAdjustmentMatrix(fromWorld * Matrix4::Scale(Scale.Value()));

    device.EnableViewAdjustment(true);
    const List<Ref<Mask>> masks = device.IsSnapshotRendering() ? GetMasks() : List<Ref<Mask>>();
    device.PushMasks(masks, world * device.GetViewMatrix(), CalculateLayoutScale());
    PushLightsAround(device);
    PushEffects(device);
    device.DrawSetupOfChildren(*this);
    // Undone in the reverse order of the pushes. The mask list is kept in a variable so that the
    // same masks are popped as were pushed.
    PopEffects(device);
    PopLightsAround(device);
    device.PopMasks(masks);
    device.EnableViewAdjustment(false);
}

void TimelineGL2::ReleaseFreezeResources() {
    Timeline::ReleaseFreezeResources();
    // The last draw left its picture in the material or the quad object, which would otherwise go
    // on referring to it. The quad object itself is kept for the next freeze frame.
    m_frozenMaterial.SetTexture(blocks::kDiffuseMap, nullptr);
    if (m_frozenObject) {
        m_frozenObject->item->texture = nullptr;
    }
}

// ---- Showing the freeze frame

void TimelineGL2::DrawSetup(GraphicsDevice& device) {
    // Other render modes, such as that of a shadow map, need the children themselves, since the
    // flat picture has none of their depths. A snapshot also draws a frozen timeline's children
    // afresh, unless the timeline is fading as one; then the picture is used there too.
    if (!IsFreezeFrameTaken() || device.GetRenderMode() != RenderMode::Render) {
        Timeline::DrawSetup(device);
    } else if (static_cast<GraphicsDeviceGL2&>(device).IsSnapshotRendering() && !IsFadingAsOne()) {
        Debug::Trace(TraceLevel::Debug, "[Snapshot] Timeline %s, %p GetSnapshot at frozen state.\n", Name.Value(),
                     this);
        Timeline::DrawSetup(device);
    } else if (RenderEnabled()) {
        SetUpFrozenFrame(device);
    }
}

void TimelineGL2::SetUpFrozenFrame(GraphicsDevice& device) {
    PreDrawChildren(device);
    const Matrix4 modelView = GetCarrier().GetWorldMatrix() * device.GetViewMatrix();
    const Matrix4 projection = device.GetProjectionMatrix();
    DrawParams& params = *device.GetTransparentDrawList().PushDraw(this, device.GetNextDrawIndex());
    // The quad's place enters the combined matrix alone; the model-view matrix stays that of the
    // timeline.
    RenderableNode::SetupDrawParams(params, device, modelView, m_frozenPlace * modelView * projection, projection);
    PostDrawChildren(device);

    device.PushHighlighting(this);
    SetUpFrozenMaterial(device);
    // Asked between the push and the pop, while this timeline's own highlighting is in effect on
    // the device.
    m_hasHighlight = device.IsHighlightEnabled();
    if (m_hasHighlight) {
        SetOverlayColor(device.GetHighlightColor(1));
    }
    device.PopHighlighting(this);
}

void TimelineGL2::SetUpFrozenMaterial(const GraphicsDevice& device) {
    m_frozenMaterial.SetMaterial(materials::kTexture);
    const Timeline& carrier = GetCarrier();
    // The picture was taken at full opacity, so the current fade is applied here, and a fade needs
    // no new picture.
    RenderableNode::ApplyOpacity(m_frozenMaterial, carrier.IsTransparent(), carrier.GetOpacity());
    RenderableNode::ApplyHighlight(m_frozenMaterial, device.IsHighlightEnabled(), device.GetHighlightColor(1));
    // These stages already shaped the picture and would act twice. They are switched off before
    // the loop below, which may set up some of them again for inherited effects.
    for (const MaterialSwitch& stage : {switches::kLighting, switches::kShadowMap, switches::kColorOverlay,
                                        switches::kColorHSLAdjust, switches::kColorCurve}) {
        m_frozenMaterial.SetEnabled(stage, false);
    }
    // Its own effects are in the picture, and displace those of their kind around it.
    for (const Ref<Effect>& inherited :
         {device.GetActiveColorBlend(), device.GetActiveColorAdjust(), device.GetActiveColorCurve()}) {
        // If the timeline has a colour curve of its own and its surroundings have a curve and a
        // blend, just the blend is applied here.
        if (inherited && !HasEffect(inherited->GetType())) {
            inherited->UpdateMaterialProperty(m_frozenMaterial);
        }
    }
}

void TimelineGL2::Draw(GraphicsDevice& device, const DrawParams& params, DrawPass::Enum pass) {
    Timeline::Draw(device, params, pass);
    // The framebuffer is checked again because drawing happens later than the setup that queued
    // it.
    if (RenderEnabled() && GetStaticFramebuffer()) {
        RenderFrozenFrame(static_cast<GraphicsDeviceGL2&>(device), params);
    }
}

void TimelineGL2::RenderFrozenFrame(GraphicsDeviceGL2& device, const DrawParams& params) {
    auto& framebuffer = static_cast<FramebufferGL2&>(*GetStaticFramebuffer());
    const unsigned level = DetermineMipLevel(params.modelViewProjection, device.GetViewportMatrix(), framebuffer);
    Texture* picture = framebuffer.GetColorTexture(level);

    // The quad is drawn at once, so draws still waiting in a batch must go out first or they would
    // land on top of it.
    device.FlushBatchedDraws();
    if (m_frozenObject) {
        m_frozenObject->item->texture = picture;
        PreparePolicyDraw(device, params, *m_frozenObject);
        m_shaderPolicy->Draw(device, this, m_frozenObject);
        return;
    }
    m_frozenMaterial.SetTexture(blocks::kDiffuseMap, picture);
    // The quad's corners are in the range -1 to 1, and this matrix takes them all the way to clip
    // space, m_frozenPlace included.
    m_frozenMaterial.SetVertexParameter(blocks::kWorldToView, params.modelViewProjection);
    RenderableNode::SetZOffset(m_frozenMaterial, params.depth);
    m_frozenMaterial.SetPerVertexAttribute<Vector3>(blocks::kPosition, kQuadPositions.data());
    m_frozenMaterial.SetPerVertexAttribute<Vector2>(blocks::kUV, kQuadUVs.data());
    m_frozenMaterial.SetPerVertexAttribute<Vector3>(blocks::kNormal, kQuadNormals.data());
    DrawArrays(device, m_frozenMaterial, GL_TRIANGLE_STRIP, kQuadPositions.size());
}

unsigned TimelineGL2::DetermineMipLevel(const Matrix4& modelViewProjection, const Matrix4& viewport,
                                        FramebufferGL2& framebuffer) {
    constexpr RealFloat kTowardsSharper = 0.7f;
    const Matrix4 toWindow = modelViewProjection * viewport;
    const Vector2 middle = Project(toWindow, {0, 0, 0});
    // The quad's middle is at 0 and its edge at 1, so the projected distance between them is half
    // the width in pixels.
    const RealFloat width = 2 * (Project(toWindow, {1, 0, 0}) - middle).Length();
    const RealFloat height = 2 * (Project(toWindow, {0, 1, 0}) - middle).Length();
    // Written as a negation so that a NaN from the projection also ends at level 0, as a quad seen
    // edge-on does.
    if (!(width > 0 && height > 0)) {
        return 0;
    }
    // The axis that shrinks less decides, so that neither loses detail. A picture of 1000x500
    // shown at 250x250 has ratios of 4 and 2; the 2 is taken and lowered to 1.4.
    RealFloat texelsPerPixel = kTowardsSharper * std::min(static_cast<RealFloat>(framebuffer.GetWidth()) / width,
                                                          static_cast<RealFloat>(framebuffer.GetHeight()) / height);
    unsigned level = Framebuffer::GetMipLevelForPixelRatio(texelsPerPixel);
    // The wanted level is requested for later frames, and meanwhile the nearest sharper one that
    // is ready is shown. If 3 is wanted and just 1 is ready, 3 is queued and 1 returned; level 0
    // needs no check.
    if (level > 0 && !framebuffer.IsMipReady(level)) {
        framebuffer.EnqueMipGeneration(level);
    }
    while (level > 0 && !framebuffer.IsMipReady(level)) {
        --level;
    }
    return level;
}

void TimelineGL2::Emit(MemoryTracer* tracer) {
    Timeline::Emit(tracer);
    // Reports the material that this class adds to what the base class holds.
    m_frozenMaterial.Emit(tracer);
}

}
