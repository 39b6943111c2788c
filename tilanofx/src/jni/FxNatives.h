#pragma once

// What a source with natives of the scene layer includes: the bridge, and the rules by which objects with weak ids,
// message sources and futures cross it.

#include "jni/EntryCall.h"
#include "jni/FxFuture.h"
#include "jni/JObject.h"
#include "jni/MessageMarshalling.h"
#include "jni/WeakIdMarshalling.h"
