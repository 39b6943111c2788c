#pragma once

#include "core/callables/function.h"
#include "core/math/Color.h"
#include "object/FxObject.h"
#include "view/ViewSurface.h"

namespace morvik::tilano {
class GraphicsDevice;
class NodeVisitor;
}

namespace morvik::fx {

class FxNodeControl;
class FxScene;

// One rendering surface of the host, and the root of the scenes that are drawn on it.
// Any thread may call it, except where a comment asks for the host lock.
class FxView : public FxType<FxView, FxObject> {
public:
    static constexpr TypeIdentity kIdentity{typeids::kFxView, u"morvik::fx::FxView"};
    static constexpr jni::StaticClass<"com/korvi/morvik/fx/FxViewObject"> s_javaWrapperClass{};

    // A hosted view that renders as soon as it has a surface; null when the host refuses it. Views have no parent.
    static Ref<FxView> CreateInstance(FxObject* parent = nullptr);
    ~FxView() override;

    // Takes the view off the host. The destructor and the host's shutdown call it.
    void Dispose();

    // These wait for the render thread.
    void SetSurface(const ViewSurface& surface);
    ViewSurface GetSurface() const;
    // Keeps the format and the sizes.
    void ReleaseSurface();
    bool HasSurface() const;

    // These do not wait.
    void PauseRendering();
    void ResumeRendering();
    bool IsRendering() const { return m_rendering; }
    void TrimMemory();

    // The control that is bound to the node, or null. Waits.
    Ref<FxNodeControl> FindControlByNode(const tilano::Node* node) const;

    // ---- For the host, under the host lock

    virtual void Update(tilano::GraphicsDevice& device, RealFloat frameTime);
    void Render(tilano::GraphicsDevice& device);
    void Accept(tilano::NodeVisitor& visitor);

    bool IsFirstFrame() const { return m_firstFrame; }
    void ClearFirstFrame() { m_firstFrame = false; }
    const Color& GetClearColor() const { return m_clearColor; }
    void SetClearColor(const Color& color) { m_clearColor = color; }
    // The folder for the shader cache. It counts only for the view that the device is created for.
    const String& GetDeviceCachePath() const { return m_deviceCachePath; }
    void SetDeviceCachePath(const String& path) { m_deviceCachePath = path; }

    // Set while the view is hosted.
    function<void(FxView*)> m_onRenderStateChanged;
    function<void(FxView*)> m_onSurfaceChanged;

protected:
    FxView() = default;

private:
    void SetRendering(bool rendering);
    List<Ref<FxScene>> GetScenes_HostLocked() const;

    std::atomic<bool> m_rendering = false;
    ViewSurface m_surface;
    Color m_clearColor = Color::None;
    String m_deviceCachePath;
    bool m_firstFrame = true;
};

}
