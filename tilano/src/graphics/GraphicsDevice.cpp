/*
 * Holds the drawing state that does not depend on a graphics API: surface size and viewport,
 * render mode, and stacks of what a timeline hands down to its children. A parent pushes a value
 * before its children are visited and pops it afterwards, so the top is what applies to the
 * current node. Pushes store values as given; MergeOpacity and MergeTransformMatrix combine a
 * node's own value with the top. In selection mode, rays from the selection point are tested
 * against triangles and hits go to a list of the caller's.
 */
#include "graphics/GraphicsDevice.h"

#include "graphics/EffectResource.h"
#include "graphics/SelectionPoint.h"
#include "scene/Effect.h"
#include "scene/Mask.h"
#include "scene/lights/AmbientLight.h"
#include "scene/lights/ParallelLight.h"

#include "core/diagnostics/Trace.h"
#include "core/registry/ClassFactory.h"

#include <cmath>

namespace morvik::tilano {
namespace {

struct FormatPair {
    DeviceFormat device;
    TextureFormat texture;
};

// Read in both directions. The pair of Invalid and NotSet lets these two convert without a trace
// message.
constexpr FormatPair kFormatPairs[] = {
    {DeviceFormat::Invalid, TextureFormat::NotSet},    {DeviceFormat::RGB565, TextureFormat::RGB565},
    {DeviceFormat::RGB888, TextureFormat::RGB888},     {DeviceFormat::RGBX8888, TextureFormat::RGBX8888},
    {DeviceFormat::RGBA8888, TextureFormat::RGBA8888},
};

// Returns a copy, so the result stays valid after a pop. Without a second argument an empty stack
// gives a default value, which for a Ref is null.
template <class T>
T TopOr(const List<T>& stack, const T& whenEmpty = {}) {
    return stack.empty() ? whenEmpty : stack.back();
}

Color HighlightOf(const Node* node) {
    const auto* transformNode = tilano_cast<TransformNode>(node);
    return transformNode ? transformNode->Highlight.Value() : Color::None;
}

// Counts reserved room, not elements in use. The fold has no value for an empty pack, so at least
// one list is needed.
template <class... T>
size_t CapacityBytes(const List<T>&... lists) {
    return (... + (lists.capacity() * sizeof(T)));
}

}

// The identity at the bottom lets the transform getters read the top without a check, as long as
// pops match pushes. Both draw lists get the address of the one mask list that PushMasks fills.
GraphicsDevice::GraphicsDevice() {
    m_transforms.push_back(Matrix4::Identity);
    m_opaqueDrawList.Initialize(&m_maskList);
    m_transparentDrawList.Initialize(&m_maskList);
}

GraphicsDevice::~GraphicsDevice() = default;

void GraphicsDevice::Emit(MemoryTracer* tracer) {
    tracer->EmitTag(u"GraphicsDevice");
    tracer->EmitType(MemoryType::Graphics);
    tracer->EmitAllocation(sizeof(GraphicsDevice));
    tracer->EmitAllocation(CapacityBytes(m_opacities, m_transforms, m_depthTestFlags, m_ambientColors, m_dirLights,
                                         m_colorBlends, m_colorAdjusts, m_colorCurves, m_highlightColors,
                                         m_pendingShadowMapLights, m_gathered.nodes, m_gathered.keys,
                                         m_sortScratch.nodes, m_sortScratch.keys));
    for (const auto& effect : m_colorBlends) {
        tracer->EmitObject(effect.get());
    }
    tracer->EmitObject(&m_transparentDrawList);
    tracer->EmitObject(&m_opaqueDrawList);
    tracer->EmitObject(&m_maskList);
}

TextureFormat GraphicsDevice::DeviceFormatToTextureFormat(DeviceFormat format) {
    for (const FormatPair& pair : kFormatPairs) {
        if (pair.device == format) {
            return pair.texture;
        }
    }
    Debug::Trace(TraceLevel::Error, "GraphicsDevice::DeviceFormatToTextureFormat(): Unknown device format detected.\n");
    return TextureFormat::NotSet;
}

DeviceFormat GraphicsDevice::TextureFormatToDeviceFormat(TextureFormat format) {
    for (const FormatPair& pair : kFormatPairs) {
        if (pair.texture == format) {
            return pair.device;
        }
    }
    Debug::Trace(
        TraceLevel::Info,
        "GraphicsDevice::TextureFormatToDeviceFormat(): Given texture format has no coresponding device format.\n");
    return DeviceFormat::Invalid;
}

// ---- The surface

bool GraphicsDevice::Initialize(const Ref<WindowHandle>&, DeviceFormat format, const SizeI& size, unsigned msaaSamples,
                                const String& cachePath) {
    m_format = format;
    m_size = size;
    m_msaaSamples = msaaSamples;
    m_cachePath = cachePath;
    return true;
}

// Only the size changes; the viewport and its matrix stay until SetViewport is called.
bool GraphicsDevice::ResetSize(const SizeI& size) {
    m_size = size;
    return true;
}

void GraphicsDevice::SetViewport(int x, int y, int width, int height) {
    m_viewport = {x, y, x + width, y + height};

    // Whole pixels, so that the centre of an odd viewport does not put everything between two of them.
    const auto halfWidth = static_cast<RealFloat>(width >> 1);
    const auto halfHeight = static_cast<RealFloat>(height >> 1);
    // Maps -1 to 1 onto pixels, with y negated because rows run downwards. A viewport of 101 by 50
    // at (0, 0) has halves of 50 and 25, so (1, 1) lands on (100, 0) and (-1, -1) on (0, 50).
    m_viewportMatrix = Matrix4::Scale({halfWidth, -halfHeight, 1});
    m_viewportMatrix.SetTranslation({static_cast<RealFloat>(x) + halfWidth, static_cast<RealFloat>(y) + halfHeight, 0});
}

void GraphicsDevice::SetViewport(const RectangleI& viewport) {
    SetViewport(viewport.left, viewport.top, viewport.Width(), viewport.Height());
}

// ---- Frames

void GraphicsDevice::AddPendingShadowMapLight(const Ref<ParallelLight>& light) {
    m_pendingShadowMapLights.push_back(light);
}

void GraphicsDevice::EndFrame(bool) {
    m_pendingShadowMapLights.resize(0);
}

// ---- Render modes and picking

void GraphicsDevice::SetRenderMode() {
    m_renderMode = RenderMode::Render;
    m_selectionHits = nullptr;
}

void GraphicsDevice::SetShadowMapMode() {
    m_renderMode = RenderMode::ShadowMap;
    m_selectionHits = nullptr;
}

// The list belongs to the caller and is kept by address, so it must live until SetRenderMode or
// SetShadowMapMode lets go of it.
void GraphicsDevice::SetSelectionMode(const Vector2& point, List<SelectionPoint>* hits) {
    m_renderMode = RenderMode::Selection;
    m_selectionPoint = point;
    m_selectionHits = hits;
}

// Does nothing without a hit list, so nodes may report hits without asking for the mode.
void GraphicsDevice::PushSelected(Node* node, const Vector2& point, RealFloat depth) {
    if (m_selectionHits && node) {
        m_selectionHits->push_back({node, point, depth});
    }
}

// Keeps the address of the list, which must therefore outlive the listing.
void GraphicsDevice::SetListingMode(List<const Node*>& nodes) {
    m_renderMode = RenderMode::Listing;
    m_listedNodes = &nodes;
}

// Drops z and w without dividing by w, so a perspective matrix gives no screen position here.
Vector2 GraphicsDevice::ProjectCoordinate(const Matrix4& world, const Vector4& point) const {
    const Vector4 moved = world * point;
    return {moved.x, moved.y};
}

// The ray starts at the selection point on z = 0 and runs towards negative z. The corners are
// moved by world first, so the point must be in the space that world leads to.
bool GraphicsDevice::HitProjection(const Matrix4& world, const Vector3& a, const Vector3& b, const Vector3& c,
                                   Vector2& uv, RealFloat& distance) const {
    constexpr Vector3 awayFromViewer{0, 0, -1};
    const Vector3 origin{m_selectionPoint.x, m_selectionPoint.y, 0};
    return IntersectRay(origin, awayFromViewer, world * a, world * b, world * c, uv, distance);
}

// Cramer's rule, with the determinants written as triple products.
bool GraphicsDevice::IntersectRay(const Vector3& origin, const Vector3& direction, const Vector3& a, const Vector3& b,
                                  const Vector3& c, Vector2& uv, RealFloat& distance) {
    const Vector3 firstEdge = b - a;
    const Vector3 secondEdge = c - a;
    const Vector3 acrossSecond = direction.CrossProduct(secondEdge);
    const RealFloat determinant = firstEdge.DotProduct(acrossSecond);
    // Near zero when the ray runs along the triangle's plane or the triangle has no area. Written
    // as a negation so that NaN is refused too.
    if (!(std::abs(determinant) > kSmallestDeterminant)) {
        return false;
    }
    const Vector3 toOrigin = origin - a;
    const Vector3 acrossFirst = toOrigin.CrossProduct(firstEdge);
    // For a = (0, 0, -5), b = (10, 0, -5), c = (0, 10, -5) and a ray from (2, 3, 0) along (0, 0,
    // -1), the determinant is 100, uv is (0.2, 0.3) and the distance 5. Nothing is limited to the
    // triangle: true only means that the plane is met, so the caller must check that u and v are
    // not negative and add up to at most 1, and that the distance is not negative.
    uv = Vector2{toOrigin.DotProduct(acrossSecond), direction.DotProduct(acrossFirst)} / determinant;
    distance = secondEdge.DotProduct(acrossFirst) / determinant;
    return true;
}

// ---- What timelines hand down to their children

void GraphicsDevice::PushOpacity(RealFloat opacity) {
    // Not multiplied by the opacity below it; for nested fading the caller pushes the result of
    // MergeOpacity, as 0.5 within 0.5 gives 0.25.
    m_opacities.push_back(opacity);
}

void GraphicsDevice::PopOpacity() {
    m_opacities.pop_back();
}

RealFloat GraphicsDevice::MergeOpacity(RealFloat opacity) const {
    return opacity * GetOpacity();
}

RealFloat GraphicsDevice::GetOpacity() const {
    return TopOr(m_opacities, 1.0f);
}

void GraphicsDevice::PushTransformMatrix(const Matrix4& transform) {
    m_transforms.push_back(transform);
}

// One pop too many would remove the identity from the constructor and leave nothing for the
// getters to read.
void GraphicsDevice::PopTransformMatrix() {
    m_transforms.pop_back();
}

Matrix4 GraphicsDevice::MergeTransformMatrix(const Matrix4& local) const {
    // The local transform comes first and the parent's after it; swapped, a child would not move
    // within its parent's space.
    return local * m_transforms.back();
}

const Matrix4& GraphicsDevice::GetTransformMatrix() const {
    return m_transforms.back();
}

void GraphicsDevice::PushDepthTestFlag(bool depthTest) {
    m_depthTestFlags.push_back(depthTest);
}

void GraphicsDevice::PopDepthTestFlag() {
    m_depthTestFlags.pop_back();
}

bool GraphicsDevice::GetDepthTestFlag() const {
    return TopOr(m_depthTestFlags, false);
}

// Each entry is the sum of this light and those outside it, so popping one restores the outer sum.
// The light's alpha acts as a further strength: alpha 0.5 at intensity 2 adds the colour once. The
// alpha of the sum is set back to 1, as the addition changes it too.
void GraphicsDevice::PushAmbientLight(const Ref<AmbientLight>& light) {
    const Color color = light->LightColor.Value();
    Color sum = GetAmbientLightColor() + color * (color.a * light->Intensity.Value());
    sum.a = 1;
    m_ambientColors.push_back(sum);
}

void GraphicsDevice::PopAmbientLight() {
    m_ambientColors.pop_back();
}

Color GraphicsDevice::GetAmbientLightColor() const {
    return TopOr(m_ambientColors, Color::Black);
}

void GraphicsDevice::PushDirLight(const Ref<ParallelLight>& light) {
    m_dirLights.push_back(light);
}

void GraphicsDevice::PopDirLight() {
    m_dirLights.pop_back();
}

// Directional lights do not add up; the innermost one counts. The pointer is borrowed from the
// stack and null when there is no light.
ParallelLight* GraphicsDevice::GetActiveDirLight() const {
    return m_dirLights.empty() ? nullptr : m_dirLights.back().get();
}

void GraphicsDevice::PushColorBlend(const Ref<Effect>& effect) {
    m_colorBlends.push_back(effect);
}

void GraphicsDevice::PopColorBlend() {
    m_colorBlends.pop_back();
}

// Only the innermost effect is active, or null if there is none. Blends, adjustments and curves
// have separate stacks, so each kind needs pops of its own.
Ref<Effect> GraphicsDevice::GetActiveColorBlend() const {
    return TopOr(m_colorBlends);
}

void GraphicsDevice::PushColorAdjust(const Ref<Effect>& effect) {
    m_colorAdjusts.push_back(effect);
}

void GraphicsDevice::PopColorAdjust() {
    m_colorAdjusts.pop_back();
}

Ref<Effect> GraphicsDevice::GetActiveColorAdjust() const {
    return TopOr(m_colorAdjusts);
}

void GraphicsDevice::PushColorCurve(const Ref<Effect>& effect) {
    m_colorCurves.push_back(effect);
}

void GraphicsDevice::PopColorCurve() {
    m_colorCurves.pop_back();
}

Ref<Effect> GraphicsDevice::GetActiveColorCurve() const {
    return TopOr(m_colorCurves);
}

// ---- Masks and effects

void GraphicsDevice::PushMasks(const List<Ref<Mask>>& masks, const Matrix4& modelView) {
    if (masks.empty()) {
        return;
    }
    // The product is the same for all masks of the list, so it is computed once, and not at all
    // for an empty list.
    const Matrix4 modelViewProjection = modelView * GetProjectionMatrix();
    for (const Ref<Mask>& mask : masks) {
        m_maskList.PushMask(mask, modelViewProjection, m_viewport);
    }
}

void GraphicsDevice::PushMasks(const List<Ref<Mask>>& masks, const Matrix4& modelView, const Vector3& scale) {
    if (!masks.empty()) {
        // The scale is applied to the points first, before modelView places them.
        PushMasks(masks, Matrix4::Scale(scale) * modelView);
    }
}

// Undoes PushMasks in reverse, last mask first, so it needs the same list in the same order.
void GraphicsDevice::PopMasks(const List<Ref<Mask>>& masks) {
    for (auto mask = masks.rbegin(); mask != masks.rend(); ++mask) {
        m_maskList.PopMask(*mask);
    }
}

Ref<EffectResource> GraphicsDevice::CreateEffectResource(uint32_t typeHash) {
    return ClassFactory::Instance().Create<EffectResource>(typeHash);
}

// ---- Highlighting

Color GraphicsDevice::GetHighlightColor(RealFloat opacity) const {
    // Only alpha is scaled by the opacity; the colour itself stays as it was pushed.
    Color color = TopOr(m_highlightColors, Color::None);
    color.a *= opacity;
    return color;
}

// Clear highlights are not pushed, so a child without one keeps its parent's.
void GraphicsDevice::PushHighlighting(const Node* node) {
    if (const Color color = HighlightOf(node); color.a != 0) {
        m_highlightColors.push_back(color);
    }
}

// Reads the node's highlight again to learn whether there was a push. Its alpha must not change
// between zero and non-zero in the meantime, or the stack loses its balance.
void GraphicsDevice::PopHighlighting(const Node* node) {
    if (HighlightOf(node).a != 0) {
        m_highlightColors.pop_back();
    }
}

}
