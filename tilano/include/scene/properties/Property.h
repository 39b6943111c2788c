#pragma once

#include "core/math/RealFloat.h"
#include "scene/properties/PropertyBase.h"

namespace morvik::tilano {

class Property;

// The properties that want an Update every frame.
class IPropertyUpdateList {
public:
    virtual ~IPropertyUpdateList() = default;

    virtual void AddToUpdateList(Property* property) = 0;
    virtual void RemoveFromUpdateList(Property* property) = 0;
};

// A property that can change by itself. It is on its owner's update list only while it does.
class Property : public PropertyBase {
public:
    Property() = default;
    // A copy belongs to nobody yet.
    Property(const Property&) : PropertyBase() {}
    Property& operator=(const Property&) = delete;

    virtual void SetUpdateList(IPropertyUpdateList* list) { m_updateList = list; }

    // `dt` is in seconds, `frame` on the owner's own clock.
    virtual void Update(RealFloat /*dt*/, RealFloat /*frame*/) {}

    // Forgets the animation that came from a file, so that another can be loaded.
    virtual void RemoveStoredControllers() {}

    void EnableUpdate();
    void DisableUpdate();

private:
    IPropertyUpdateList* m_updateList = nullptr;
};

}
