/*
 * Ties a transition to the two scene containers that it names, and to its markers. OnLoad keeps
 * only the names; the containers are looked up when one is first asked for and then kept, so the
 * descendants must be there by that time. The switch frame is worked out from the markers at each
 * call.
 */
#include "highlight/controls/ZarvoTransition.h"

#include "core/math/SaturatingCast.h"
#include "object/TypeRegistry.h"
#include "view/ControlInformation.h"

namespace morvik::zarvo {

using namespace tilano;

namespace {

const fx::TypeRegistration<ZarvoTransition> registration;

void TraceMissingContainer(const String& name) {
    Debug::Trace(TraceLevel::Error, "Transition needs a SceneContainer named %s\n", name);
}

}

Ref<ZarvoTransition> ZarvoTransition::CreateInstance(fx::FxObject* parent) {
    return CreateControl<ZarvoTransition>(parent);
}

bool ZarvoTransition::ValidateTimelines(Node* node, const String& fromName, const String& toName) {
    if (!node || node->GetChildren().size() < 2) {
        Debug::Trace(TraceLevel::Error, "Composition must contain at least two timelines\n");
        return false;
    }
    for (const String& name : {fromName, toName}) {
        if (!fx::NodeValidation::FindAndValidateNode<Timeline>(node, name)) {
            TraceMissingContainer(name);
            return false;
        }
    }
    return true;
}

bool ZarvoTransition::OnLoad(const fx::ControlAttributes& attributes) {
    return ReadRequired(attributes, kFromScene, m_from.name) && ReadRequired(attributes, kToScene, m_to.name) &&
           ZarvoBase::OnLoad(attributes);
}

Ref<ZarvoTransition::Container> ZarvoTransition::GetFromContainer() {
    EnsureTransitionContainers();
    return m_from.container;
}

Ref<ZarvoTransition::Container> ZarvoTransition::GetToContainer() {
    EnsureTransitionContainers();
    return m_to.container;
}

// Both sides are looked up whichever is asked for, so a request for one also traces the other when
// that is missing. A missing side is searched for again at the next call.
void ZarvoTransition::EnsureTransitionContainers() {
    for (Side* side : {&m_from, &m_to}) {
        if (!side->container) {
            side->container = GetDescendant<Container>(side->name);
        }
        if (!side->container) {
            TraceMissingContainer(side->name);
        }
    }
}

int ZarvoTransition::GetSwitchFrameNumber() {
    const std::optional<Marker> handOver = GetMarker(SwitchMarker);
    const std::optional<Marker> begin = GetMarker(BeginMarker);
    if (!handOver || !begin) {
        Debug::Trace(TraceLevel::Error, "ZarvoTransition::GetSwitchFrameNumber(); No \"%s\" marker for transition %s\n",
                     handOver ? BeginMarker : SwitchMarker, GetName());
        return 0;
    }
    // Counted from the begin marker: switch at 22 and begin at 10 give 12. The double keeps the
    // subtraction from overflowing an int.
    return SaturatingCast<int>(static_cast<double>(handOver->startFrame) - begin->startFrame);
}

}
