#pragma once

#include "core/containers/Map.h"
#include "core/memory/Ref.h"
#include "core/threads/Mutex.h"
#include "view/input/SensorData.h"

namespace morvik::fx {

// Hands sensor values to the controls of one view, on the thread that reports them. Any thread may call it; a handler
// that another thread removes may still hear the value of the moment.
class SensorRouter {
public:
    void Update(SensorType::Enum type, const Vector3& value);

    // Null, and one that is there already, are left out.
    void AddHandler(FxControl* control, SensorType::Enum type);
    void RemoveHandler(const FxControl* control, SensorType::Enum type);
    void ForgetControl(const FxControl* control);
    void Clear();

private:
    List<Ref<FxControl>> GetHandlers(SensorType::Enum type) const;
    bool IsHandler(FxControl* control, SensorType::Enum type) const;
    void DropUnheardSensors_Locked();

    mutable Mutex m_mutex;  // comes after the host lock
    Map<SensorType::Enum, Ref<SensorData>> m_sensors;
};

}
