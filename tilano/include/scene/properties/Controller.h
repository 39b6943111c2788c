#pragma once

#include "core/diagnostics/MemoryTracer.h"
#include "core/math/RealFloat.h"
#include "core/memory/Referenced.h"

namespace morvik::tilano {

class Deserializer;
class Serializer;

// Drives an animated property. Copies of a property share its controllers.
template <class T>
class Controller : public Referenced, public ITraceable {
public:
    // Brings `value` to this frame and tells whether it changed. `dt` is in seconds.
    virtual bool GetValue(RealFloat /*dt*/, RealFloat /*frame*/, T& /*value*/) { return false; }

    // A complete controller is removed, which uncovers the one below it.
    virtual bool IsComplete() const { return false; }

    // Whether Serialize writes anything.
    virtual bool HasStoredForm() const { return false; }
    virtual bool Load(Deserializer&) { return true; }
    virtual bool Serialize(Serializer&) { return true; }

    void Emit(MemoryTracer*) override {}
};

}
