/*
 * Function statics are set up once and in order, so the folder exists before its path is exported.
 */
#include "testing/DeviceRoot.h"

#include <cstdlib>

namespace morvik::test {

const TemporaryFolder& DeviceRoot() {
    static const TemporaryFolder root;
    [[maybe_unused]] static const int exported = setenv("MORVIK_DEVICE_ROOT", root.Path().c_str(), 1);
    return root;
}

}
