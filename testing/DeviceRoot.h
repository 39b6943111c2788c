#pragma once

#include "testing/TemporaryFolder.h"

namespace morvik::test {

// The folder that stands for the device's "/" in this process and its children. The first call makes it and points
// MORVIK_DEVICE_ROOT at it; it goes away when the process ends.
const TemporaryFolder& DeviceRoot();

}
