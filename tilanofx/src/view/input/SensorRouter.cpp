/*
 * Hands each sensor value to the controls registered for its type. The lists hold plain pointers
 * and own nothing, so a delivery first turns them into references under the mutex, then calls the
 * controls with the mutex free, which lets OnSensor add or remove handlers. A sensor's entry goes
 * when its last handler does.
 */
#include "view/input/SensorRouter.h"

#include "object/FxControl.h"

namespace morvik::fx {

void SensorRouter::Update(SensorType::Enum type, const Vector3& value) {
    // Made anew for each value and apart from the one in the map, whose m_value stays untouched.
    const auto data = MakeRef<SensorData>(type);
    data->m_value = value;
    for (const auto& control : GetHandlers(type)) {
        if (IsHandler(control.get(), type)) {  // unless one before it has removed it
            control->OnSensor(*data);
        }
    }
}

List<Ref<FxControl>> SensorRouter::GetHandlers(SensorType::Enum type) const {
    List<Ref<FxControl>> handlers;
    AutoLock lock(m_mutex);
    if (const Ref<SensorData>* sensor = m_sensors.Find(type)) {
        for (FxControl* control : (*sensor)->m_handlers) {
            // A control whose last reference has gone may still be listed; it is skipped. A
            // reference won here passes to the Ref, hence no second count.
            if (control->TryAddRef()) {
                handlers.emplace_back(control, /*addRef=*/false);
            }
        }
    }
    return handlers;
}

bool SensorRouter::IsHandler(FxControl* control, SensorType::Enum type) const {
    AutoLock lock(m_mutex);
    const Ref<SensorData>* sensor = m_sensors.Find(type);
    return sensor && (*sensor)->m_handlers.Contains(control);
}

void SensorRouter::AddHandler(FxControl* control, SensorType::Enum type) {
    if (!control) {
        return;
    }
    AutoLock lock(m_mutex);
    Ref<SensorData>& sensor = m_sensors[type];
    if (!sensor) {
        sensor = MakeRef<SensorData>(type);
    }
    if (!sensor->m_handlers.Contains(control)) {
        sensor->m_handlers.push_back(control);
    }
}

void SensorRouter::RemoveHandler(const FxControl* control, SensorType::Enum type) {
    AutoLock lock(m_mutex);
    if (const Ref<SensorData>* sensor = m_sensors.Find(type)) {
        (*sensor)->m_handlers.Remove(control);
        // May erase the entry that sensor points into, so sensor must not be used after it.
        DropUnheardSensors_Locked();
    }
}

void SensorRouter::ForgetControl(const FxControl* control) {
    AutoLock lock(m_mutex);
    for (const auto& [type, sensor] : m_sensors) {
        sensor->m_handlers.Remove(control);
    }
    DropUnheardSensors_Locked();
}

void SensorRouter::Clear() {
    AutoLock lock(m_mutex);
    m_sensors.RemoveAll();
}

void SensorRouter::DropUnheardSensors_Locked() {
    m_sensors.RemoveIf([](const auto& entry) { return entry.value->m_handlers.empty(); });
}

}
