#pragma once

// Starting and stopping the engine. The host calls these on one thread, while its render thread does not run.

#include <cstdint>

namespace morvik::tilano {

class GraphicsDevice;
class IHostInterface;

#pragma GCC visibility push(default)  // for programs that bring a host of their own

// Registers every engine type by name and starts the engine's services. Without a host the engine runs in tool
// mode: it loads, updates and saves, but starts no thread and draws nothing. Always true.
bool Initialize(IHostInterface* host);
bool IsInitialized();

// Stops the engine's own worker threads; Shutdown begins with it.
void ShutdownThreads();

// Releases the libraries, the registered types and the settings. The engine may be started again afterwards.
void Shutdown();

// For embedders that have no frame loop of their own.
void BeginFrame(GraphicsDevice& device);
void EndFrame(GraphicsDevice& device, int64_t time);

namespace Graphics {

// Follows tilano::Initialize: puts the GLES2 classes in the place of the neutral ones, unless there is no host
// or it asks for null graphics, and builds the built-in materials. False when the back end failed.
bool Initialize(bool nullGraphics);

// A new GLES2 device, which the caller owns.
GraphicsDevice* CreateDevice();

}

#pragma GCC visibility pop

}
