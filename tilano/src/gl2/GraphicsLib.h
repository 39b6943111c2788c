#pragma once

namespace morvik {
class IClassFactory;
}

namespace morvik::tilano {

class GraphicsDevice;

// The ways into the GLES2 back end. All else of it is reached through the class registry.
namespace GraphicsLib {

// Registers each GLES2 class under the name of its neutral base, in that one's place. Always true.
bool Initialize(IClassFactory* factory);
// The classes stay until the engine releases the registry.
inline void Shutdown() {}

// Not yet initialised. The caller owns it.
GraphicsDevice* CreateDevice();

}

}
