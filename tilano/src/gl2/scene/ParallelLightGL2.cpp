/*
 * Renders a light's shadow map and the matrix that leads from world space into it.
 * PrepareShadowMap gathers the bounds of the nodes that take part, creates the map once, aims the
 * borrowed 2D camera along the light and draws the timeline's children into the map. The matrix is
 * taken from that camera before it is given back. GetShadowMap then hands out the depth or the
 * colour texture, by the same device capability that decided how the map was created.
 */
#include "gl2/scene/ParallelLightGL2.h"

#include "gl2/graphics/GraphicsDeviceGL2.h"
#include "gl2/scene/BorrowedCamera.h"

#include "graphics/Framebuffer.h"
#include "scene/RenderableNode.h"
#include "scene/timeline/Timeline.h"

#include <cmath>

namespace morvik::tilano {

namespace {

constexpr uint32_t kShadowMapSide = 1024;
constexpr RealFloat kNearClip = 1;

// Goes into timelines, and into no other node.
template <class Visitor>
void IterateRenderableNodes(const Timeline& timeline, const Visitor& visit) {
    for (const Node* child : timeline.GetChildren()) {
        if (const auto* renderable = tilano_cast<RenderableNode>(child)) {
            visit(*renderable);
        } else if (const auto* nested = tilano_cast<Timeline>(child)) {
            IterateRenderableNodes(*nested, visit);
        }
    }
}

AABB GetShadowBounds(const Timeline& timeline) {
    AABB bounds = AABB::AroundNothing();
    IterateRenderableNodes(timeline, [&](const RenderableNode& node) {
        // Nodes that merely accept shadows count too, since the map has to cover the places where
        // shadows are looked up.
        if (!node.CastsShadows.Value() && !node.AcceptsShadows.Value()) {
            return;
        }
        const auto [first, second] = node.GetAABounds(node.GetWorldMatrix());
        // Without vertices the bounds are infinite, and including them would stretch the box
        // beyond use.
        if (std::isfinite((second - first).Length())) {  // it has vertices
            bounds.Include(first);
            bounds.Include(second);
        }
    });
    return bounds;
}

bool HasVolume(const AABB& box) {
    const Vector3 extent = box.max - box.min;
    return extent.x >= kEpsilon && extent.y >= kEpsilon && extent.z >= kEpsilon;
}

// Null when the GPU cannot draw into such a one.
Ref<Framebuffer> CreateFramebuffer(FramebufferDepthOption depth, TextureFormat format) {
    const auto framebuffer = ClassFactory::Instance().Create<Framebuffer>(NameHash("Framebuffer"));
    // White stands for the greatest depth, so places that no caster covers count as lit.
    framebuffer->SetClearColor(Color::White);
    return framebuffer->Create({kShadowMapSide, kShadowMapSide, depth, format}) ? framebuffer : nullptr;
}

// Without depth textures, the casters write their depth as a colour.
Ref<Framebuffer> CreateShadowMap(const GraphicsDeviceGL2& device) {
    if (device.SupportsDepthTexture()) {
        return CreateFramebuffer(FramebufferDepthOption::DepthTexture, TextureFormat::NotSet);
    }
    const Ref<Framebuffer> grey = CreateFramebuffer(FramebufferDepthOption::Depth, TextureFormat::Luminance);
    return grey ? grey : CreateFramebuffer(FramebufferDepthOption::Depth, TextureFormat::RGBX8888);
}

}

AABB ParallelLightGL2::CalculateAABB(const AABB& box, const Matrix4& matrix) {
    AABB moved = AABB::AroundNothing();
    // All eight corners are needed: turning a unit square by 45 degrees puts its lowest and
    // highest corners at the same x, and the other two make up its width.
    for (const RealFloat x : {box.min.x, box.max.x}) {
        for (const RealFloat y : {box.min.y, box.max.y}) {
            for (const RealFloat z : {box.min.z, box.max.z}) {
                moved.Include(matrix * Vector3{x, y, z});
            }
        }
    }
    return moved;
}

void ParallelLightGL2::PrepareShadowMap(GraphicsDevice& device, Timeline* timeline) {
    if (!CastsShadows.Value() || !timeline) {
        return;
    }
    const AABB bounds = GetShadowBounds(*timeline);
    if (!HasVolume(bounds)) {
        return;
    }
    auto& deviceGL2 = static_cast<GraphicsDeviceGL2&>(device);
    // The map is kept from frame to frame. After a failure it stays null, and the next call tries
    // again.
    if (!m_shadowMap && !(m_shadowMap = CreateShadowMap(deviceGL2))) {
        return;
    }

    BorrowedCamera camera(deviceGL2);
    AimCamera(camera, bounds);
    DrawCasters(deviceGL2, *timeline);

    constexpr Vector3 kHalf{0.5f, 0.5f, 0.5f};
    // Vectors are multiplied from the left, so scaling comes first: -1 becomes -0.5 and then 0,
    // and 1 becomes 1. Clip coordinates thus turn into texture coordinates and depths from 0 to 1.
    const Matrix4 clipSpaceToMap = Matrix4::Scale(kHalf) * Matrix4::Translation(kHalf);
    m_worldToShadowMap = camera->GetViewMatrix() * camera->GetProjectionMatrix() * clipSpaceToMap;
}

// The box stays clear of both clip planes, so that a flat caster on its front still casts.
void ParallelLightGL2::AimCamera(BorrowedCamera& camera, const AABB& bounds) const {
    const Vector3 direction = GetLightDirection(GetWorldMatrix());
    // In the light's own space the box's least z is the side nearest to the light. The middle of
    // that side, moved back to world space, is what the camera is placed in front of.
    const AABB lit = CalculateAABB(bounds, InverseOf(GetWorldMatrix()));
    const Vector3 front =
        GetWorldMatrix() * Vector3{(lit.min.x + lit.max.x) / 2, (lit.min.y + lit.max.y) / 2, lit.min.z};
    Quaternion rotation;
    rotation.BuildLookAt({0, 0, -1}, direction);
    camera->Position = front - direction * (2 * kNearClip);
    camera->Rotation = rotation;
    // The view matrix must follow the new position and rotation before the box is measured with it
    // below; the second update brings in the projection.
    camera.Update();

    const AABB seen = CalculateAABB(bounds, camera->GetViewMatrix());
    camera->Ortho = true;
    camera->UseOrthoViewport = true;
    camera->OrthoViewport = RectangleF{seen.min.x, seen.max.y, seen.max.x, seen.min.y};
    camera->NearClip = kNearClip;
    // The box begins two near clips from the camera. With a depth of 10 it spans 2 to 12, between
    // clip planes at 1 and 13, which leaves a margin of 1 at both ends.
    camera->FarClip = seen.max.z - seen.min.z + 3 * kNearClip;
    camera.Update();
}

void ParallelLightGL2::DrawCasters(GraphicsDeviceGL2& device, Timeline& timeline) const {
    const bool depthTest = device.IsDepthTestEnabled();
    const bool depthWrite = device.IsDepthWriteEnabled();
    const DeviceDrawMode drawMode = device.GetDrawMode();
    device.SetDrawMode(DeviceDrawMode::BackToFront);  // the other mode gives each draw its rank for a depth
    device.EnableDepthOfTarget();
    device.SetShadowMapMode();  // in which the draws cannot switch depth off
    m_shadowMap->Bind(device);

    device.BeginScene();
    // The qualified call bypasses the timeline's own DrawSetup, while nested timelines still run
    // theirs.
    timeline.Node::DrawSetup(device);  // the children alone: without the timeline's camera, lights and masks
    device.EndScene(false);

    m_shadowMap->Unbind(device);
    // The render mode is set anew, not restored; the draw mode and both depth flags return to what
    // the caller had.
    device.SetRenderMode();
    device.SetDrawMode(drawMode);
    device.SetDepthTestEnabled(depthTest);
    device.SetDepthWriteEnabled(depthWrite);
}

Ref<Texture> ParallelLightGL2::GetShadowMap(GraphicsDevice& device) {
    // Null until a map has been created, which includes the case that the GPU could not provide
    // one.
    if (!m_shadowMap) {
        return nullptr;
    }
    const bool inDepthTexture = static_cast<GraphicsDeviceGL2&>(device).SupportsDepthTexture();
    return inDepthTexture ? m_shadowMap->GetDepthTexture() : m_shadowMap->GetColorTexture();
}

}
