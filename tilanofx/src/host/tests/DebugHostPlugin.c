/* A live-preview plug-in that hands out the debug host which the test has put here. */

__attribute__((visibility("default"))) void* nextDebugHost;

__attribute__((visibility("default"))) void* CreateDebugHost(void) {
    return nextDebugHost;
}
