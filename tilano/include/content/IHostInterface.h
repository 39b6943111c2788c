#pragma once

#include "core/memory/Ref.h"
#include "core/text/StringEncoded.h"
#include "core/threads/ThreadId.h"
#include "material/BlendMode.h"

#include <cstdint>

namespace morvik {
class Dispatcher;
}

namespace morvik::tilano {

class FileObserver;
class GraphicsDevice;
class MaterialProperty;
class Texture;
class TransformNode;

// Bits that only the host sets and clears.
enum HOST_MODE : uint32_t {
    HOST_MODE_PREVIEW = 1,           // controls show their preview values, textures keep their pixels
    HOST_MODE_SECOND_LIBRARIES = 2,  // the second set of libraries is current; no text is laid out
    HOST_MODE_UNRESOLVED_LINKS = 4,  // a link node does not load its target when it is attached
};

// What the engine asks of the program that runs it. Called from any thread that runs engine code.
class __attribute__((visibility("default"))) IHostInterface {
public:
    virtual GraphicsDevice* GetGraphicsDevice() const = 0;

    // The only thread that may call GL; an invalid id while there is none.
    virtual ThreadId GetRenderThread() const = 0;

    // Drained on the render thread after a frame.
    virtual Dispatcher* GetRenderDispatcher() const = 0;

    // Whether every bit of the mode is set.
    virtual bool InHostMode(HOST_MODE mode);

    // The engine has something new to draw.
    virtual void OnDirty();

    // The next picture waits for a clip or a photo. Until it is drawn, no time passes in any scene, and no clip is
    // heard. For the render thread.
    virtual void HoldTime();

    // Whether somebody waits for the frame that is being updated. It must show all that was asked for before it.
    virtual bool IsFrameExact() const;

    virtual Ref<FileObserver> GetFileObserver();

    // True vetoes the change: of a node's visibility, or of the texture in a material's block.
    virtual bool IsDisabled(const Ref<TransformNode>& node, bool visible);
    virtual bool IsDisabled(MaterialProperty& property, uint32_t blockId, const Ref<Texture>& texture);

    // True when the host has taken the value over and the caller must leave it alone.
    virtual bool IsOverridden(MaterialProperty& property, BlendMode::Enum mode);
    virtual bool IsOverridden(const String& name, void* value);

protected:
    virtual ~IHostInterface() = default;
};

// Null in tool mode, and while the engine is not running.
IHostInterface* GetHostInterface();

// For the engine's start and stop. The host stays its caller's.
void SetHostInterface(IHostInterface* host);

// Has the host, if there is one, do so.
void HoldTime();

// Whether it says so; true without a host.
bool IsFrameExact();

// Whether there is a host and it is in that mode.
bool IsHostInMode(HOST_MODE mode);

}
