#pragma once

#include "testing/BridgeTest.h"

namespace morvik::jni {

inline constexpr StaticClass<"com/korvi/morvik/bridge/Mirror"> mirrorClass;

}
