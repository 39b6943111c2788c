#pragma once

#include "core/containers/List.h"
#include "core/math/Vector3.h"
#include "core/memory/Referenced.h"

namespace morvik::fx {

class FxControl;

// All but the last have the numbers that Java gives them.
struct SensorType {
    enum Enum : int32_t {
        Accelerometer = 1,
        MagneticField,
        Orientation,
        Gyroscope,
        Light,
        Pressure,
        Temperature,
        Proximity,
        All,
    };
};

// A value of one sensor, or, in its router, the controls that want them.
class SensorData : public Referenced {
public:
    explicit SensorData(SensorType::Enum type) : m_type(type) {}

    SensorType::Enum GetType() const { return m_type; }
    // Zeros where the sensor has fewer than three numbers.
    const Vector3& GetValue() const { return m_value; }

private:
    friend class SensorRouter;

    const SensorType::Enum m_type;
    Vector3 m_value;
    List<FxControl*> m_handlers;  // in the order in which they were added
};

}
