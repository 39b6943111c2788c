#pragma once

// The whole bridge to Java. A source that calls Java or defines natives includes this; a header that only holds a Java
// object needs no more than jni/Object.h and jni/JavaClasses.h.

#include "jni/Array.h"
#include "jni/Boxed.h"
#include "jni/CoreMarshalling.h"
#include "jni/DynamicObject.h"
#include "jni/ExceptionHandler.h"
#include "jni/Field.h"
#include "jni/Handle.h"
#include "jni/JavaClasses.h"
#include "jni/ListMarshalling.h"
#include "jni/Method.h"
#include "jni/NativeCall.h"
#include "jni/Throw.h"
#include "jni/VM.h"
#include "jni/WeakRef.h"
#include "scene/PlaybackMarshalling.h"
