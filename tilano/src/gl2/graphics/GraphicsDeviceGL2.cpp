// The device's life: its context, its surface and what it holds for the drawables.

#include "gl2/graphics/GraphicsDeviceGL2.h"

#include "core/diagnostics/Trace.h"
#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/batching/BatchingManager.h"
#include "gl2/graphics/device/ShaderCache.h"
#include "gl2/graphics/device/StencilMasks.h"
#include "gl2/graphics/egl/EGLGraphicsContext.h"
#include "gl2/graphics/framebuffers/DepthBufferManager.h"
#include "gl2/graphics/framebuffers/FramebufferGL2.h"
#include "gl2/graphics/framebuffers/TextureEffect.h"
#include "gl2/material/MaterialGL2.h"
#include "gl2/material/ShaderLibrary.h"
#include "gl2/scene/CameraGL2.h"
#include "graphics/EffectResource.h"
#include "graphics/FramebufferManager.h"

#include <atomic>

namespace morvik::tilano {
namespace {

// Set once a context has started and cleared as it is released, so it is not null merely because a
// device was constructed.
std::atomic<GraphicsDeviceGL2*> s_device = nullptr;
std::atomic<uint32_t> s_longestTextureSide = 0;

std::unique_ptr<TilanoGLGraphicsContext> MakeGraphicsContextFromWindow(const WindowHandle* window) {
    // Null for a missing or invalid window, which makes Initialize fail before it touches GL.
    return window && window->IsValid() ? std::make_unique<EGLGraphicsContext>() : nullptr;
}

std::string GetGLString(GLenum name) {
    // GL returns null when it cannot answer, and a std::string must not be built from that.
    const GLubyte* text = glGetString(name);
    return text ? reinterpret_cast<const char*>(text) : "";
}

GLbitfield GetConfiguredClearMask(DeviceFormat format) {
    // The choice of whether to clear colour is kept apart for formats with and without alpha;
    // depth and stencil have one switch each.
    const bool color = format == DeviceFormat::RGBA8888 ? GraphicsDevice::GetClearColorBufferRGBA()
                                                        : GraphicsDevice::GetClearColorBufferRGB();
    return (color ? GL_COLOR_BUFFER_BIT : 0) | (GraphicsDevice::GetClearDepthBuffer() ? GL_DEPTH_BUFFER_BIT : 0) |
           (GraphicsDevice::GetClearStencilBuffer() ? GL_STENCIL_BUFFER_BIT : 0);
}

}

GraphicsDeviceGL2::GraphicsDeviceGL2(std::vector<StaticResources> staticResources)
    : m_staticResources(std::move(staticResources)),
      m_batchingManager(std::make_unique<BatchingManager>()),
      m_depthBuffers(std::make_unique<DepthBufferManager>()),
      m_masks(std::make_unique<StencilMasks>(*this)),
      m_camera2D(MakeRef<CameraGL2>()),
      m_postMaterial(std::make_unique<MaterialProperty>()) {}

GraphicsDeviceGL2::~GraphicsDeviceGL2() {
    ReleaseContext();
}

GraphicsDeviceGL2* GraphicsDeviceGL2::GetGraphicsDevice() {
    return s_device;
}

uint32_t GraphicsDeviceGL2::GetLongestTextureSide() {
    return s_longestTextureSide;
}

// ---- Starting

bool GraphicsDeviceGL2::Initialize(const Ref<WindowHandle>& window, DeviceFormat format, const SizeI& size,
                                   unsigned msaaSamples, const String& cachePath) {
    // Lets a device be started again: what the earlier context held is given up before the new one
    // is made. If the new one then fails, the device is left without any.
    ReleaseContext();
    GraphicsDevice::Initialize(window, format, size, msaaSamples, cachePath);
    std::unique_ptr<TilanoGLGraphicsContext> context = MakeGraphicsContextFromWindow(window);
    if (!context || !context->Initialize(format, window, this)) {
        return false;
    }
    // Kept only after it has started, so ReleaseContext, which goes by m_context, never has to
    // undo a context that failed.
    m_context = std::move(context);
    // Asked of the first context only. The string is never empty afterwards, since it holds at
    // least the space that joins its two halves.
    if (m_gpu.extensions.empty()) {
        SetupGraphicsHardwareInfo();
    }
    InitializeExtensions();
    // Published before the steps below, so shaders and static resources can already find the
    // device through GetGraphicsDevice while they are being set up.
    s_device = this;

    InitializeState();
    if (GetUseMSAA()) {
        InitializeMultisampling();
    }
    m_clearMask = GetConfiguredClearMask(format);
    Setup2DCamera(size.width, size.height);
    // The order counts, and the first failure skips the rest. The context then stays, with what
    // was started, until the next Initialize or the destructor releases it.
    return InitializeShaders() && m_postMaterial->SetMaterial(materials::kPost) && m_masks->Initialize() &&
           InitializeStaticResources();
}

void GraphicsDeviceGL2::SetupGraphicsHardwareInfo() {
    const std::string vendor = GetGLString(GL_VENDOR);
    const std::string renderer = GetGLString(GL_RENDERER);
    m_gpu = GpuInfo::Identify(vendor, renderer);
    s_longestTextureSide = gl::GetInteger(GL_MAX_TEXTURE_SIZE);
    // The space keeps the last GL extension and the first one of the context from running together
    // into one name.
    m_gpu.extensions = GetGLString(GL_EXTENSIONS) + " " + m_context->GenerateExtensionString();

    Debug::Trace(TraceLevel::Debug, "GL vendor: %s\n", vendor);
    Debug::Trace(TraceLevel::Debug, "GL renderer: %s\n", renderer);
    Debug::Trace(TraceLevel::Debug, "GL version: %s\n", GetGLString(GL_VERSION));
    Debug::Trace(TraceLevel::Debug, "GL extensions = %s.\n", m_gpu.extensions);
    Debug::Trace(TraceLevel::Debug, "Number of vertex uniforms supported: %d\n", GetUniformCount());
}

void GraphicsDeviceGL2::InitializeExtensions() {
    m_context->RegisterExtensions();
}

void GraphicsDeviceGL2::InitializeMultisampling() {
    glEnable(GL_SAMPLE_COVERAGE);
    // Full coverage, not inverted, so the enabled test masks out no samples.
    glSampleCoverage(1, GL_FALSE);
    // The surface may have come without samples although they were asked for; the setting is then
    // taken back and the device goes on without MSAA.
    if (gl::GetInteger(GL_SAMPLE_BUFFERS) == 0 || gl::GetInteger(GL_SAMPLES) == 0) {
        SetUseMSAA(0);
        Debug::Trace(TraceLevel::Error, "MSAA enabling is failed. Samples: %d\n", GetMSAASamples());
    }
}

bool GraphicsDeviceGL2::InitializeShaders() {
    m_shaderCache = std::make_unique<ShaderCache>(GetCachePath());
    // Loaded before the default materials are made, and saved after them, so that programs built
    // at this start are in the file even if the device never ends in an orderly way.
    m_shaderCache->Load();
    if (!MaterialGL2::InitializeDefaultMaterials()) {
        return false;
    }
    SaveShaderCache();
    return true;
}

void GraphicsDeviceGL2::SaveShaderCache() {
    if (m_shaderCache) {
        m_shaderCache->Save();
    }
}

bool GraphicsDeviceGL2::InitializeStaticResources() {
    for (const StaticResources& resources : m_staticResources) {
        // Counted before the call, so that a failed init is shut down too. If the second of three
        // fails, the count is 2, and ReleaseContext shuts down the second and then the first.
        ++m_staticResourcesStarted;
        if (!resources.init(*this)) {
            return false;
        }
    }
    return true;
}

// ---- Ending

// Textures, framebuffers and materials that others hold live on, and find their GL objects gone.
void GraphicsDeviceGL2::ReleaseContext() {
    // Makes a second call harmless, as when the destructor follows a failed Initialize.
    if (!m_context) {
        return;
    }
    // Runs backwards and takes the count down to 0, so the next Initialize starts the resources
    // afresh. It comes first, while the device and its context are still there for the shutdown
    // functions.
    while (m_staticResourcesStarted > 0) {
        if (const auto shutdown = m_staticResources[--m_staticResourcesStarted].shutdown) {
            shutdown();
        }
    }
    // These go while the context's generation is still current: a GLHandle that is released now
    // really deletes its object, whereas after Advance it would merely forget it.
    TextureEffect::ClearPending();
    FramebufferGL2::ClearPendingMips();
    FramebufferManager::Instance().TrimMemory();
    ReleaseEffectResources();
    m_targetBuffers = {};

    SetActiveShader(nullptr);
    // Must come before the cache is reset, since SaveShaderCache does nothing without one.
    SaveShaderCache();
    m_shaderCache.reset();
    ShaderLibrary::Release();

    // From here on, handles made in this context read as empty, and deletions still waiting for
    // the render thread are dropped. Otherwise they could hit objects of the next context that
    // were given the same names.
    GLContextGeneration::Advance();
    s_device = nullptr;
    // A new manager for the next context, so that no depth buffer of this one is found there.
    m_depthBuffers = std::make_unique<DepthBufferManager>();
    m_context.reset();
}

// ---- The surface

bool GraphicsDeviceGL2::ResetWindow(const Ref<WindowHandle>& window) {
    // Worked out again because the clear switches are static settings that may have changed since
    // the device started.
    m_clearMask = GetConfiguredClearMask(GetDeviceFormat());
    return m_context && m_context->ResetWindow(window, GetDeviceFormat());
}

bool GraphicsDeviceGL2::ResetSize(const SizeI& size) {
    Setup2DCamera(size.width, size.height);
    return GraphicsDevice::ResetSize(size);
}

EGLGraphicsContext* GraphicsDeviceGL2::GetGraphicsContext() const {
    // Null without a context, and also for one of another kind.
    return dynamic_cast<EGLGraphicsContext*>(m_context.get());
}

int GraphicsDeviceGL2::GetUniformCount() const {
    const GLint count = gl::GetInteger(GL_MAX_VERTEX_UNIFORM_VECTORS);
    if (count == 0) {
        Debug::Trace(TraceLevel::Error, "Environment not support GL_MAX_VERTEX_UNIFORM_VECTORS.\n");
    }
    return count;
}

// ---- What drawables share

void GraphicsDeviceGL2::EnableBatching(bool enable) {
    // Turning batching off draws what was collected, so that it does not end up behind the draws
    // that follow directly.
    m_batching = enable;
    if (!enable) {
        FlushBatchedDraws();
    }
}

void GraphicsDeviceGL2::FlushBatchedDraws() {
    m_batchingManager->Flush(*this);
}

void GraphicsDeviceGL2::DrawMask(Mask* mask, const DrawParams& params, MaskDrawType type) {
    // Draws collected so far belong under the masks that were in force when they were issued, so
    // they must go out before the stencil changes.
    FlushBatchedDraws();
    if (type == MaskDrawType::Push) {
        m_masks->Push(*mask, params);
    } else {
        m_masks->Pop();
    }
}

EffectResource* GraphicsDeviceGL2::GetEffectResource(uint32_t typeHash) {
    if (const Ref<EffectResource>* known = m_effectResources.Find(typeHash)) {
        return *known;
    }
    // Made at first request. A resource that fails is not stored, so the next request tries again;
    // one that works stays in the map, which keeps the returned pointer valid until
    // ReleaseEffectResources.
    const Ref<EffectResource> resource = CreateEffectResource(typeHash);
    if (!resource || !resource->Initialize(*this)) {
        return nullptr;
    }
    m_effectResources.Add(typeHash, resource);
    return resource;
}

void GraphicsDeviceGL2::ReleaseEffectResources() {
    m_effectResources.RemoveAll();
}

void GraphicsDeviceGL2::RegisterShader(ShaderProgramGL2* program, int index) {
    m_registeredShaders.SetAt(index, program);
}

ShaderProgramGL2* GraphicsDeviceGL2::GetShader(int index) const {
    const Ref<ShaderProgramGL2>* program = m_registeredShaders.Find(index);
    // Null for an index under which nothing was registered.
    return program ? program->get() : nullptr;
}

void GraphicsDeviceGL2::Emit(MemoryTracer* tracer) {
    GraphicsDevice::Emit(tracer);
    // Only what this class adds to its base, plus the text of the extensions.
    tracer->EmitAllocation(sizeof(GraphicsDeviceGL2) - sizeof(GraphicsDevice) + m_gpu.extensions.size());
    tracer->EmitAllocation(m_effectResources.size() * sizeof(EffectResource));
    tracer->EmitObject(m_camera2D);
    for (const Ref<Camera>& camera : m_cameras) {
        tracer->EmitObject(camera);
    }
    for (const Ref<FramebufferGL2>& target : m_targetBuffers) {
        tracer->EmitObject(target);
    }
    tracer->EmitMapObject(m_registeredShaders);
    tracer->EmitObject(m_batchingManager.get());
    tracer->EmitObject(m_depthBuffers.get());
    tracer->EmitObject(m_masks.get());
    tracer->EmitObject(m_postMaterial.get());
}

}
