#pragma once

#include "core/memory/Ref.h"
#include "core/text/StringEncoded.h"
#include "material/BlendMode.h"

namespace morvik::tilano {
class MaterialProperty;
class Node;
class Texture;
class Timeline;
class TransformNode;
}

namespace morvik::fx {
class FxNodeControl;
class FxScene;
class FxTimelineControl;
}

namespace morvik::debug {

// What an optional live-preview plug-in gives the host: the library "libtilanoNetwork.so" exports
//     extern "C" IDebugHost* CreateDebugHost();
// The three operations on its connection are called from any thread, the others under the host lock.
class __attribute__((visibility("default"))) IDebugHost : public Referenced {
public:
    // At the start of every update pass.
    virtual void OnFrameUpdate() = 0;

    virtual bool IsConnected() = 0;
    virtual bool InitializeNetworkDebugging(int options, uint16_t port) = 0;
    virtual void ShutdownDebugging() = 0;

    // As in tilano::IHostInterface.
    virtual bool IsDisabled(const Ref<tilano::TransformNode>& node, bool visible) = 0;
    virtual bool IsDisabled(tilano::MaterialProperty& property, uint32_t blockId,
                            const Ref<tilano::Texture>& texture) = 0;
    virtual bool IsOverridden(tilano::MaterialProperty& property, tilano::BlendMode::Enum mode) = 0;
    virtual bool IsOverridden(const String& name, void* value) = 0;

    virtual void AddScene(fx::FxScene* scene) = 0;
    virtual void RemoveScene(fx::FxScene* scene) = 0;

    // ---- What the library does for the plug-in. Any thread.

    // The control of that node in any hosted view, or null.
    Ref<fx::FxNodeControl> GetControlForNode(const Ref<tilano::Node>& node);
    void ClearControlOnScene(const Ref<fx::FxScene>& scene, const Ref<tilano::Node>& node);
    Ref<tilano::Timeline> GetTimelineForControl(const Ref<fx::FxTimelineControl>& control);

    // Makes room for new content: clears the controls of the timeline's plain children, and takes out the child
    // timelines that hold meshes.
    void CleanupTimelineForUpdate(const Ref<fx::FxScene>& scene, const Ref<tilano::Timeline>& timeline);
};

}
