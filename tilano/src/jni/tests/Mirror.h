/*
 * Names the Java class on which tests of the bridge run.
 */
#pragma once

#include "testing/java/BridgeTest.h"

namespace morvik::jni {

inline constexpr StaticClass<"com/korvi/morvik/bridge/Mirror"> mirrorClass;

}
