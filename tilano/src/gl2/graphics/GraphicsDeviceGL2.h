#pragma once

#include "core/containers/Map.h"
#include "gl2/graphics/RenderThreadRule.h"
#include "gl2/graphics/device/GpuInfo.h"
#include "graphics/GraphicsDevice.h"

#include <GLES2/gl2.h>

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace morvik::tilano {

class BatchingManager;
class CameraGL2;
class DepthBufferManager;
class EGLGraphicsContext;
class FramebufferGL2;
class GraphicsDeviceGL2;
class MaterialProperty;
class ShaderCache;
class ShaderProgramGL2;
class StencilMasks;
class TilanoGLGraphicsContext;

struct BlendFuncData {
    GLenum sourceRGB = GL_SRC_ALPHA;
    GLenum destinationRGB = GL_ONE_MINUS_SRC_ALPHA;
    GLenum sourceAlpha = GL_ONE;
    GLenum destinationAlpha = GL_ONE_MINUS_SRC_ALPHA;

    bool operator==(const BlendFuncData&) const = default;
};

struct BlendEquationData {
    GLenum rgb = GL_FUNC_ADD;
    GLenum alpha = GL_FUNC_ADD;
};

// What all drawables of one class share for as long as there is a device.
struct StaticResources {
    bool (*init)(GraphicsDeviceGL2& device) = nullptr;  // false fails the device
    void (*shutdown)() = nullptr;                       // may be null; also follows an init that failed
};

// The device that draws with OpenGL ES 2.0. One serves all views: its context stays while the windows change.
//
// It remembers the GL state that it sets and skips what would change nothing. So blending, depth, stencil, scissor,
// clears and the current program are changed only through it, and whoever draws unbatched flushes the batches first.
// Render thread, but for the static functions. The sources are this one's and device/Device*.cpp.
class GraphicsDeviceGL2 : public GraphicsDevice, public RenderThreadRule {
public:
    enum class DebugPrimitive { TriangleFan, Lines };

    // The resources are set up in this order and shut down in the reverse.
    explicit GraphicsDeviceGL2(std::vector<StaticResources> staticResources = {});
    ~GraphicsDeviceGL2() override;

    // The device that has a context; null while there is none.
    static GraphicsDeviceGL2* GetGraphicsDevice();
    // The longest side that a texture may have; 0 until the first device has started. Any thread.
    static uint32_t GetLongestTextureSide();

    void Emit(MemoryTracer* tracer) override;

    // ---- The context and its surface

    bool Initialize(const Ref<WindowHandle>& window, DeviceFormat format, const SizeI& size, unsigned msaaSamples,
                    const String& cachePath) override;
    // Without a window GL objects can still be made and released.
    bool ResetWindow(const Ref<WindowHandle>& window) override;
    bool ResetSize(const SizeI& size) override;
    EGLGraphicsContext* GetGraphicsContext() const;

    const GpuInfo& GetGpuInfo() const { return m_gpu; }
    bool IsExtensionSupported(const char* name) const { return m_gpu.HasExtension(name); }
    bool SupportsDepthTexture() const { return m_gpu.IsAdreno(); }
    int GetUniformCount() const override;

    // Writes the programs to the cache file if any is new. The device itself does it as it starts and as it ends.
    void SaveShaderCache() override;

    // ---- Frames

    void ProcessPendingRendering(PendingRenderingMode mode) override;
    void ProcessPendingSnapshot();
    void Present(RealFloat frameTime) override;
    void Finish() override;
    void TrimMemory() override;

    // Set by a timeline while it renders itself into a snapshot.
    void SetSnapshotRendering(bool rendering) { m_snapshotRendering = rendering; }
    bool IsSnapshotRendering() const { return m_snapshotRendering; }
    // Likewise for any picture that other masks are to clip as a whole. Those in it then find everything shown.
    void SetClippedLater(bool clippedLater) { m_clippedLater = clippedLater; }
    bool IsClippedLater() const { return m_clippedLater; }

    // From the bound target, which covers `area`. TopDown counts the rectangle from the area's top, BottomUp in
    // GL's rows. The texture is RGB888 for a target of 24 bits without alpha, else RGBA8888.
    bool ReadPixels(const RectangleI& rectangle, Texture** texture, const RectangleI& area, ReadPixelsMode mode);
    bool ReadPixels(const RectangleI& rectangle, Texture** texture, ReadPixelsMode mode) override;
    bool ReadPixels(const RectangleI& rectangle, unsigned char* pixels) override;

    // ---- GL state

    // Clears reach every pixel, whatever is masked, and leave the scissor and stencil tests off.
    void Clear() override;
    void ForceClear() override;
    void ClearBuffers(GLbitfield buffers, const Color& color);

    void ApplyViewport(const RectangleI& viewport) override;
    bool SetScissorEnabled(bool enable) override;
    // The rectangle's bottom is GL's y.
    bool SetScissorRect(const RectangleI& rectangle) override;

    // These two do nothing unless the mode is RenderMode::Render, and stay off without a depth buffer.
    void SetDepthTestEnabled(bool enable) override;
    void SetDepthWriteEnabled(bool enable) override;
    // Switches both on, for a target with a depth buffer of its own. The window may have none.
    void EnableDepthOfTarget();
    void SetStencilTestEnabled(bool enable);
    void SetStencilWriteEnabled(bool enable) override;
    // Stays off while a shadow map is drawn into a depth texture.
    void SetColorWriteEnabled(bool enable);

    void SetBlendingEnabled(bool enable) override;
    void SetBlendFuncSeparate(const BlendFuncData& function);
    // Skipped when the equation for RGB is the same.
    void SetBlendEquationSeparate(const BlendEquationData& equation);

    void SetRenderMode() override;
    void SetShadowMapMode() override;

    // Either a material's program or a shader policy's is current: each of these puts the other out of use.
    void SetActiveShader(ShaderProgramGL2* program);
    void SetActiveShaderProgram(GLuint program);

    // ---- Cameras

    Matrix4 GetProjectionMatrix() const override;
    Matrix4 GetViewMatrix() const override;
    // The innermost that was pushed, or else the 2D camera.
    Camera* GetActiveCamera() const override;
    const Camera* GetViewingCamera() const override;
    Vector3 GetEye() const override;
    void PushCamera(Camera* camera) override;
    void PushCamera2D(RealFloat width, RealFloat height) override;
    void PopCamera() override;
    void PushCameraDepth(bool twoDimensional) override;
    void PopCameraDepth(bool twoDimensional) override;
    void SetCameraDepth(bool twoDimensional) override;

    // Shows the plane z = 0 at one unit a pixel, with the origin at the top left.
    CameraGL2* Get2DCamera() const { return m_camera2D; }
    void Setup2DCamera(unsigned width, unsigned height);

    // While enabled, the matrix applies between a node's world matrix and the camera's view.
    void EnableViewAdjustment(bool enable) { m_viewAdjusted = enable; }
    void SetViewAdjustmentMatrix(const Matrix4& adjustment) { m_viewAdjustment = adjustment; }
    // Likewise the eye, unless a camera is pushed.
    void SetAdjustedEye(const Vector3& eye) { m_adjustedEye = eye; }

    Vector2 ProjectCoordinate(const Matrix4& world, const Vector4& point) const override;
    bool HitProjection(const Matrix4& world, const Vector3& a, const Vector3& b, const Vector3& c, Vector2& uv,
                       RealFloat& distance) const override;
    // By the camera that is in force. Looks only at the left and the right edge.
    bool IsViewportCulling(const Matrix4& world, const List<Vector3>& points) const override;

    // ---- What drawables share

    void EnableBatching(bool enable) override;
    void FlushBatchedDraws() override;
    BatchingManager& GetBatchingManager() { return *m_batchingManager; }
    DepthBufferManager& GetDepthBufferManager() { return *m_depthBuffers; }

    void DrawMask(Mask* mask, const DrawParams& params, MaskDrawType type) override;

    EffectResource* GetEffectResource(uint32_t typeHash) override;
    void ReleaseEffectResources();

    // ---- Post-processing: two targets of the viewport's size, of which the front one is drawn into

    bool InitializeTargetBuffers();
    void SwapTargetBuffers(bool toWindow);
    // Null while it is not bound.
    FramebufferGL2* GetFrontTargetBuffer() const;
    FramebufferGL2* GetBackTargetBuffer() const;
    // Covers the viewport with the back target's picture.
    void RenderForPostProcess();
    void RenderFullscreenQuad();

    // ---- Kept for callers; the device draws with none of these

    void RegisterShader(ShaderProgramGL2* program, int index);
    ShaderProgramGL2* GetShader(int index) const;
    void SetModelViewMatrix(const Matrix4& matrix) { m_modelView = matrix; }
    const Matrix4& GetModelViewMatrix() const { return m_modelView; }
    void SetAlphaTestEnabled(bool enable) { m_alphaTest = enable; }
    bool IsAlphaTestEnabled() const { return m_alphaTest; }

    // ---- Drawing aids

    void DebugVertices(std::span<const Vector3> points, const Matrix4& matrix, const Color& color,
                       DebugPrimitive primitive);
    void DebugSphere(const Sphere& sphere, const Matrix4& matrix, const Color& color) override;
    void DebugRect(const RectangleF& rectangle, const Vector3& origin, const Matrix4& matrix,
                   const Color& color) override;
    void DebugAABB(const AABB& box, const Matrix4& matrix, const Color& color) override;
    void DebugLine(const Vector3& from, const Vector3& to, const Matrix4& matrix, const Color& color,
                   RealFloat width) override;
    void DebugLines(const Vector3* ends, unsigned count, const Matrix4& matrix, const Color& color,
                    RealFloat width) override;

private:
    // What GL was last told, beside the switches that every device records.
    struct GLState {
        Color clearColor = Color::Black;
        bool scissorTest = false;
        bool stencilTest = false;
        bool colorWrite = true;
        BlendFuncData blendFunction;
        BlendEquationData blendEquation;
        GLuint policyProgram = 0;
    };

    void SetupGraphicsHardwareInfo();
    void InitializeExtensions();
    void InitializeState();
    void InitializeMultisampling();
    bool InitializeShaders();
    bool InitializeStaticResources();
    void ReleaseContext();

    void RenderPendingFreezeFrames();
    void RenderPendingShadowMaps();

    GpuInfo m_gpu;
    std::unique_ptr<TilanoGLGraphicsContext> m_context;
    GLState m_state;
    GLbitfield m_clearMask = 0;
    Ref<ShaderProgramGL2> m_activeShader;
    std::unique_ptr<ShaderCache> m_shaderCache;

    const std::vector<StaticResources> m_staticResources;
    size_t m_staticResourcesStarted = 0;
    Map<uint32_t, Ref<EffectResource>> m_effectResources;
    const std::unique_ptr<BatchingManager> m_batchingManager;
    std::unique_ptr<DepthBufferManager> m_depthBuffers;
    const std::unique_ptr<StencilMasks> m_masks;

    const Ref<CameraGL2> m_camera2D;
    List<Ref<Camera>> m_cameras;
    unsigned m_cameraDepth = 0;  // how many of the timelines being set up are three-dimensional
    bool m_use2DCamera = false;
    List<bool> m_savedUse2DCamera;
    bool m_viewAdjusted = false;
    Matrix4 m_viewAdjustment;
    Vector3 m_adjustedEye;
    bool m_snapshotRendering = false;
    bool m_clippedLater = false;

    const std::unique_ptr<MaterialProperty> m_postMaterial;
    std::array<Ref<FramebufferGL2>, 2> m_targetBuffers;  // the front one first

    Map<int, Ref<ShaderProgramGL2>> m_registeredShaders;
    Matrix4 m_modelView;
    bool m_alphaTest = false;
};

}
