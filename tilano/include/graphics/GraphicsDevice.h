#pragma once

#include "core/callables/function.h"
#include "core/containers/List.h"
#include "core/diagnostics/MemoryTracer.h"
#include "core/math/AABB.h"
#include "core/math/Color.h"
#include "core/math/Matrix4.h"
#include "core/math/Rectangle.h"
#include "core/math/Size.h"
#include "core/math/Sphere.h"
#include "core/math/Vector2.h"
#include "core/memory/Ref.h"
#include "core/text/StringEncoded.h"
#include "graphics/DeviceModes.h"
#include "graphics/TextureFormat.h"
#include "graphics/WindowHandle.h"
#include "scene/DrawList.h"
#include "scene/MaskList.h"

#include <atomic>

namespace morvik::tilano {

class AmbientLight;
class Camera;
class Effect;
class EffectResource;
class Mask;
class Node;
class ParallelLight;
class RenderableNode;
class Texture;
class Timeline;
class TransformNode;
struct SelectionPoint;

// What the engine draws through. It keeps the state that nodes hand down to their children, collects a scene's
// draws and plays them in order. Whatever needs a GPU is left to a subclass, so a plain instance is the null
// device, on which scenes animate, set up their draws and are hit-tested without showing.
//
// A frame:  BeginFrame;  for each view  BeginScene, DrawSetup, EndScene, Present;  EndFrame.
// Render thread, or under the host lock. Callers balance every Push with its Pop.
class GraphicsDevice : public ITraceable {
public:
    GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;
    GraphicsDevice& operator=(const GraphicsDevice&) = delete;
    ~GraphicsDevice() override;

    void Emit(MemoryTracer* tracer) override;

    // Both trace, and give the invalid value, for a format without a counterpart.
    static TextureFormat DeviceFormatToTextureFormat(DeviceFormat format);
    static DeviceFormat TextureFormatToDeviceFormat(TextureFormat format);

    // ---- Process-wide switches, set by the host before it initialises a device

    static void SetUseDepthBuffer(bool use) { s_bUseDepthBuffer = use; }
    static bool GetUseDepthBuffer() { return s_bUseDepthBuffer; }
    static void SetUseStencilBuffer(bool use) { s_bUseStencilBuffer = use; }
    static bool GetUseStencilBuffer() { return s_bUseStencilBuffer; }
    static void SetClearColorBufferRGB(bool clear) { s_bClearColorBufferRGB = clear; }
    static bool GetClearColorBufferRGB() { return s_bClearColorBufferRGB; }
    static void SetClearColorBufferRGBA(bool clear) { s_bClearColorBufferRGBA = clear; }
    static bool GetClearColorBufferRGBA() { return s_bClearColorBufferRGBA; }
    static void SetClearDepthBuffer(bool clear) { s_bClearDepthBuffer = clear; }
    static bool GetClearDepthBuffer() { return s_bClearDepthBuffer; }
    static void SetClearStencilBuffer(bool clear) { s_bClearStencilBuffer = clear; }
    static bool GetClearStencilBuffer() { return s_bClearStencilBuffer; }
    // 0 switches multisampling off.
    static void SetUseMSAA(unsigned samples) { s_nMSAASamples = samples; }
    static bool GetUseMSAA() { return s_nMSAASamples != 0; }
    static unsigned GetMSAASamples() { return s_nMSAASamples; }

    // ---- The surface

    // `cachePath` is the folder for the shader cache; it may be empty.
    virtual bool Initialize(const Ref<WindowHandle>& window, DeviceFormat format, const SizeI& size,
                            unsigned msaaSamples, const String& cachePath);
    // Draws into that window from now on, in the colours of the device format.
    virtual bool ResetWindow(const Ref<WindowHandle>& /*window*/) { return true; }
    // Leaves the viewport as it is.
    virtual bool ResetSize(const SizeI& size);
    virtual SizeI GetSize() const { return m_size; }
    virtual String GetCachePath() const { return m_cachePath; }
    // For the windows that follow.
    void SetDeviceFormat(DeviceFormat format) { m_format = format; }
    DeviceFormat GetDeviceFormat() const { return m_format; }
    // How many uniform vectors a vertex shader may have.
    virtual int GetUniformCount() const { return 0; }

    // These only record the viewport; ApplyViewport gives one to the render target.
    void SetViewport(int x, int y, int width, int height);
    void SetViewport(const RectangleI& viewport);
    const RectangleI& GetViewport() const { return m_viewport; }
    // From normalised device coordinates to window pixels, with y pointing down.
    const Matrix4& GetViewportMatrix() const { return m_viewportMatrix; }
    virtual void ApplyViewport(const RectangleI& /*viewport*/) {}

    virtual void SetClearColor(const Color& color) { m_clearColor = color; }
    virtual Color GetClearColor() const { return m_clearColor; }
    // Clears the buffers that the switches above name; ForceClear clears them all.
    virtual void Clear() {}
    virtual void ForceClear() {}

    // Into `*texture`, which is created when null; the caller takes the first reference to a new one.
    virtual bool ReadPixels(const RectangleI& /*rectangle*/, Texture** /*texture*/, ReadPixelsMode /*mode*/) {
        return false;
    }
    // Four bytes a pixel, the bottom row first.
    virtual bool ReadPixels(const RectangleI& /*rectangle*/, unsigned char* /*pixels*/) { return false; }

    // ---- Frames and scenes

    virtual void BeginFrame() {}
    virtual void EndFrame(bool rendered);
    virtual void ProcessPendingRendering(PendingRenderingMode /*mode*/) {}
    // Called before a timeline is pictured, to give the device the size and viewport that it is seen in. With false a
    // freeze frame is left for another time.
    using PictureSetup = function<bool(const Timeline&)>;
    void SetPictureSetup(PictureSetup setup) { m_setUpPicture = std::move(setup); }
    // `frameTime` is the time since the last frame, in seconds.
    virtual void Present(RealFloat /*frameTime*/) {}
    // Waits for the GPU.
    virtual void Finish() {}
    // Leaves to the next process what has been compiled since the last call.
    virtual void SaveShaderCache() {}
    // Has the memory freed of the textures that have been released.
    virtual void TrimMemory() {}

    void BeginScene();
    // Lets the node queue its draws: at once, or in its turn when a timeline around it sorts by depth.
    void DrawSetup(Node* node);
    // The timeline's children alone, sorted as it asks, without what it puts in force for them.
    void DrawSetupOfChildren(Timeline& timeline);
    // Plays the queued draws into the current render target.
    void EndScene(bool clear);

    void SetDrawMode(DeviceDrawMode mode) { m_drawMode = mode; }
    DeviceDrawMode GetDrawMode() const { return m_drawMode; }
    DrawList& GetOpaqueDrawList() { return m_opaqueDrawList; }
    DrawList& GetTransparentDrawList() { return m_transparentDrawList; }
    uint32_t GetNextDrawIndex() { return m_drawIndex++; }

    // Both set up, farthest first, the nodes gathered for depth sorting from index `first` on.
    // FlushDepthSorting then forgets them.
    void SortAndDraw(size_t first);
    void FlushDepthSorting(size_t first);

    // The light gets to render its shadow map in this frame's ProcessPendingRendering.
    void AddPendingShadowMapLight(const Ref<ParallelLight>& light);

    // ---- Render modes and picking

    RenderMode GetRenderMode() const { return m_renderMode; }
    virtual void SetRenderMode();
    virtual void SetShadowMapMode();
    // `point` is in window pixels. Hits are appended to `hits`, which may be null, until the mode changes.
    virtual void SetSelectionMode(const Vector2& point, List<SelectionPoint>* hits);
    virtual Vector2 GetSelectionPoint() const { return m_selectionPoint; }
    virtual void PushSelected(Node* node, const Vector2& point, RealFloat depth);
    // Until the mode changes, DrawSetup queues no draws, but appends the nodes to the list: each before those that
    // cover it. Those in a freeze frame count as well, and boxes that are only there to be hit.
    virtual void SetListingMode(List<const Node*>& nodes);

    // Where a point of a node lies in the window.
    virtual Vector2 ProjectCoordinate(const Matrix4& world, const Vector4& point) const;
    // Where the pick ray meets the plane of a, b and c: at a + uv.x (b - a) + uv.y (c - a), which may lie outside
    // the triangle. False when it runs parallel to the plane.
    virtual bool HitProjection(const Matrix4& world, const Vector3& a, const Vector3& b, const Vector3& c, Vector2& uv,
                               RealFloat& distance) const;

    // ---- Cameras and culling

    virtual Matrix4 GetProjectionMatrix() const { return Matrix4::Identity; }
    virtual Matrix4 GetViewMatrix() const { return Matrix4::Identity; }
    virtual Camera* GetActiveCamera() const { return nullptr; }
    // The one that nodes are seen through: the active camera, unless they are flat.
    virtual const Camera* GetViewingCamera() const { return GetActiveCamera(); }
    // Where shiny surfaces are seen from, in the world.
    virtual Vector3 GetEye() const { return {}; }
    virtual void PushCamera(Camera* /*camera*/) {}
    virtual void PushCamera2D(RealFloat /*width*/, RealFloat /*height*/) {}
    virtual void PopCamera() {}
    // A flat node is seen through the 2D camera unless a timeline around it is three-dimensional.
    virtual void PushCameraDepth(bool /*twoDimensional*/) {}
    virtual void PopCameraDepth(bool /*twoDimensional*/) {}
    virtual void SetCameraDepth(bool /*twoDimensional*/) {}

    void EnableViewportCulling(bool enable) { m_viewportCulling = enable; }
    bool IsViewportCullingEnable() const { return m_viewportCulling; }
    // Whether all the points lie outside the viewport.
    virtual bool IsViewportCulling(const Matrix4& /*world*/, const List<Vector3>& /*points*/) const { return false; }

    // ---- The state of the render target

    virtual bool SetScissorEnabled(bool /*enable*/) { return false; }
    virtual bool SetScissorRect(const RectangleI& /*rectangle*/) { return false; }
    virtual void SetDepthTestEnabled(bool enable) { m_depthTest = enable; }
    virtual void SetDepthWriteEnabled(bool enable) { m_depthWrite = enable; }
    virtual void SetStencilWriteEnabled(bool enable) { m_stencilWrite = enable; }
    virtual void SetBlendingEnabled(bool enable) { m_blending = enable; }
    bool IsDepthTestEnabled() const { return m_depthTest; }
    bool IsDepthWriteEnabled() const { return m_depthWrite; }
    bool IsStencilWriteEnabled() const { return m_stencilWrite; }
    bool IsBlendingEnabled() const { return m_blending; }

    virtual void EnableBatching(bool /*enable*/) {}
    bool IsBatchingEnabled() const { return m_batching; }
    virtual void FlushBatchedDraws() {}

    // ---- What timelines hand down to their children

    // Values are pushed as they are: Merge combines a child's own value with the top of the stack.
    virtual void PushOpacity(RealFloat opacity);
    virtual void PopOpacity();
    virtual RealFloat MergeOpacity(RealFloat opacity) const;
    virtual RealFloat GetOpacity() const;

    virtual void PushTransformMatrix(const Matrix4& transform);
    virtual void PopTransformMatrix();
    virtual Matrix4 MergeTransformMatrix(const Matrix4& local) const;
    virtual const Matrix4& GetTransformMatrix() const;

    void PushDepthTestFlag(bool depthTest);
    void PopDepthTestFlag();
    bool GetDepthTestFlag() const;

    // Nested ambient lights add up.
    virtual void PushAmbientLight(const Ref<AmbientLight>& light);
    virtual void PopAmbientLight();
    virtual bool HasActiveAmbientLight() const { return !m_ambientColors.empty(); }
    virtual Color GetAmbientLightColor() const;
    size_t GetAmbientLightStackSize() const { return m_ambientColors.size(); }

    virtual void PushDirLight(const Ref<ParallelLight>& light);
    virtual void PopDirLight();
    virtual ParallelLight* GetActiveDirLight() const;
    size_t GetDirLightStackSize() const { return m_dirLights.size(); }

    // One stack for each kind of colour effect; the innermost of a kind is the one that applies.
    virtual void PushColorBlend(const Ref<Effect>& effect);
    virtual void PopColorBlend();
    virtual Ref<Effect> GetActiveColorBlend() const;
    size_t GetColorBlendStackSize() const { return m_colorBlends.size(); }

    virtual void PushColorAdjust(const Ref<Effect>& effect);
    virtual void PopColorAdjust();
    virtual Ref<Effect> GetActiveColorAdjust() const;
    size_t GetColorAdjustStackSize() const { return m_colorAdjusts.size(); }

    virtual void PushColorCurve(const Ref<Effect>& effect);
    virtual void PopColorCurve();
    virtual Ref<Effect> GetActiveColorCurve() const;
    size_t GetColorCurveStackSize() const { return m_colorCurves.size(); }

    // ---- Masks and effects

    // The masks clip every draw that is set up until they are popped. `scale` applies before `modelView`.
    void PushMasks(const List<Ref<Mask>>& masks, const Matrix4& modelView);
    void PushMasks(const List<Ref<Mask>>& masks, const Matrix4& modelView, const Vector3& scale);
    void PopMasks(const List<Ref<Mask>>& masks);
    virtual void DrawMask(Mask* /*mask*/, const DrawParams& /*params*/, MaskDrawType /*type*/) {}

    // What all effects of one type share on this device; null when there is none.
    virtual EffectResource* GetEffectResource(uint32_t /*typeHash*/) { return nullptr; }
    // A new one that is not initialised yet.
    static Ref<EffectResource> CreateEffectResource(uint32_t typeHash);

    // ---- Highlighting nodes, each with all below it

    // While a node is set up, its own highlight is in force, or else that of the nearest node above it.
    void PushHighlighting(const Node* node);
    void PopHighlighting(const Node* node);
    Color GetHighlightColor(RealFloat opacity) const;
    bool IsHighlightEnabled() const { return GetHighlightColor(1).a != 0; }

    // ---- Drawing aids. The matrix leads to clip space.

    virtual void DebugSphere(const Sphere& /*sphere*/, const Matrix4& /*matrix*/, const Color& /*color*/) {}
    virtual void DebugRect(const RectangleF& /*rectangle*/, const Vector3& /*origin*/, const Matrix4& /*matrix*/,
                           const Color& /*color*/) {}
    virtual void DebugAABB(const AABB& /*box*/, const Matrix4& /*matrix*/, const Color& /*color*/) {}
    virtual void DebugLine(const Vector3& /*from*/, const Vector3& /*to*/, const Matrix4& /*matrix*/,
                           const Color& /*color*/, RealFloat /*width*/) {}
    virtual void DebugLines(const Vector3* /*ends*/, unsigned /*count*/, const Matrix4& /*matrix*/,
                            const Color& /*color*/, RealFloat /*width*/) {}

protected:
    // HitProjection for the line origin + distance * direction, in the space of the corners.
    static bool IntersectRay(const Vector3& origin, const Vector3& direction, const Vector3& a, const Vector3& b,
                             const Vector3& c, Vector2& uv, RealFloat& distance);

    bool m_batching = false;
    bool m_depthTest = false;
    bool m_depthWrite = false;
    bool m_stencilWrite = false;
    bool m_blending = false;
    unsigned m_msaaSamples = 0;
    List<Ref<ParallelLight>> m_pendingShadowMapLights;
    PictureSetup m_setUpPicture = [](const Timeline&) { return true; };

private:
    // Nodes with the keys that order them by depth.
    struct SortList {
        List<Node*> nodes;
        List<uint32_t> keys;

        void Resize(size_t count);
    };

    void ListNode(Node& node);
    void SetUpRenderable(RenderableNode& node);
    void SetUpTimeline(Timeline& timeline);
    void GatherForSorting(TransformNode& node);
    void PushNestedTimelines(Node* innermost);
    void PopNestedTimelines(Node* innermost);

    static inline bool s_bUseDepthBuffer = true;
    static inline bool s_bUseStencilBuffer = true;
    static inline bool s_bClearColorBufferRGB = true;
    static inline bool s_bClearColorBufferRGBA = true;
    static inline bool s_bClearDepthBuffer = true;
    static inline bool s_bClearStencilBuffer = true;
    static inline std::atomic<unsigned> s_nMSAASamples = 0;  // a device resets it while others may ask

    DeviceFormat m_format = DeviceFormat::Invalid;
    RenderMode m_renderMode = RenderMode::Render;
    DeviceDrawMode m_drawMode = DeviceDrawMode::BackToFront;
    SizeI m_size;
    RectangleI m_viewport;
    Matrix4 m_viewportMatrix;
    Color m_clearColor = Color::Black;
    String m_cachePath;
    bool m_viewportCulling = false;

    List<RealFloat> m_opacities;
    List<Matrix4> m_transforms;  // the identity lies at the bottom
    List<bool> m_depthTestFlags;
    List<Color> m_ambientColors;
    List<Ref<ParallelLight>> m_dirLights;
    List<Ref<Effect>> m_colorBlends;
    List<Ref<Effect>> m_colorAdjusts;
    List<Ref<Effect>> m_colorCurves;

    List<SelectionPoint>* m_selectionHits = nullptr;
    Vector2 m_selectionPoint;
    List<const Node*>* m_listedNodes = nullptr;  // only in the mode for it

    List<Color> m_highlightColors;

    int m_depthSortLevel = 0;  // how many more timelines deep nodes are gathered; 0 outside a sorting timeline
    SortList m_gathered;
    SortList m_sortScratch;

    MaskList m_maskList;
    DrawList m_transparentDrawList;
    DrawList m_opaqueDrawList;
    uint32_t m_drawIndex = 0;
};

}
