#pragma once

#include "scene/Dirty.h"
#include "scene/Interpolate.h"
#include "scene/properties/Controller.h"

namespace morvik::tilano {

// Moves a property from one value to another in so many seconds, whatever the frame of its timeline.
template <class T>
class InterpolateController : public Controller<T> {
public:
    InterpolateController(const T& from, const T& to, RealFloat duration, RealFloat delay = 0,
                          Interpolate::Function function = Interpolate::NoEasing)
        : m_from(from), m_to(to), m_duration(duration), m_delay(delay), m_function(function) {}

    bool GetValue(RealFloat dt, RealFloat /*frame*/, T& value) override {
        Dirty::SetDirty();  // nothing else may be moving
        m_delay -= dt;
        if (m_delay > 0) {
            return false;
        }
        if (m_elapsed < m_duration) {
            const RealFloat eased = Interpolate::Tween(m_elapsed, 0, m_duration, m_duration, m_function);
            value = Tween(eased, m_duration, m_from, m_to);
            m_elapsed += dt;
        } else {
            value = m_to;
            m_complete = true;
        }
        return true;
    }

    bool IsComplete() const override { return m_complete; }

    void Emit(MemoryTracer* tracer) override { tracer->EmitAllocation(sizeof(*this)); }

protected:
    T m_from;
    T m_to;
    RealFloat m_duration;
    RealFloat m_delay;  // what is left of it
    RealFloat m_elapsed = 0;
    Interpolate::Function m_function;
    bool m_complete = false;
};

}
