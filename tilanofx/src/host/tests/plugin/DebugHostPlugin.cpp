// A live-preview plug-in that hands out the debug host which the test has put here.

namespace morvik::debug {
class IDebugHost;
}

extern "C" {

__attribute__((visibility("default"))) morvik::debug::IDebugHost* nextDebugHost;

__attribute__((visibility("default"))) morvik::debug::IDebugHost* CreateDebugHost() {
    return nextDebugHost;
}
}
