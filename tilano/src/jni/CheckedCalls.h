#pragma once

// How the bridge's own JNI calls are checked and named. In traces the bridge goes by two file names, whatever its
// sources are called: one for the VM, the classes and throwing, the other for the wrappers.

#include "jni/ExceptionHandler.h"

#define CHECKED_IN_UNIT(call) CHECKED_IN_UNIT_AS(#call, call)
#define CHECKED_IN_WRAPPER(call) CHECKED_IN_WRAPPER_AS(#call, call)

// For a call whose text in traces, which people search logs for, is not its source text.
#define CHECKED_IN_UNIT_AS(text, call) Checked(env, {"tilano/src/JObject", __LINE__, text}, [&] { return call; })
#define CHECKED_IN_WRAPPER_AS(text, call) Checked(env, {"tilano/include/JObject", __LINE__, text}, [&] { return call; })
