/*
 * Puts a property on its update list or takes it off; without a list both do nothing.
 */
#include "scene/properties/Property.h"

namespace morvik::tilano {

void Property::EnableUpdate() {
    if (m_updateList) {
        m_updateList->AddToUpdateList(this);
    }
}

void Property::DisableUpdate() {
    if (m_updateList) {
        m_updateList->RemoveFromUpdateList(this);
    }
}

}
