#pragma once

#include "controls/FxSceneContainer.h"
#include "highlight/controls/ZarvoBase.h"
#include "highlight/theme/ITransition.h"

namespace morvik::zarvo {

// A stretch of a theme that blends the end of one segment into the start of the next. It shows them in two scene
// containers of its own. Under the host lock.
class ZarvoTransition : public fx::FxType<ZarvoTransition, ZarvoBase>, public ITransition {
public:
    using Container = fx::controls::FxSceneContainer;

    static constexpr fx::TypeIdentity kIdentity{fx::typeids::kZarvoTransition, u"morvik::zarvo::ZarvoTransition"};

    // Where the incoming segment takes over.
    static constexpr String SwitchMarker = u"switch";

    // The attributes with the names of the two containers. Both are required.
    static constexpr String kFromScene = u"From Scene";
    static constexpr String kToScene = u"To Scene";

    static Ref<ZarvoTransition> CreateInstance(fx::FxObject* parent);

    // For the authoring tool: whether the node has timelines of both names. It traces what is missing.
    static bool ValidateTimelines(tilano::Node* node, const String& fromName, const String& toName);

    // For the outgoing and the incoming segment. Null, with a trace, when there is no container of that name.
    Ref<Container> GetFromContainer();
    Ref<Container> GetToContainer();

    std::string GetScriptName() const override { return GetName().ToStdString(); }
    int GetDurationInFrames() override { return ZarvoBase::GetDurationInFrames(); }
    // 0 unless it has both markers.
    int GetSwitchFrameNumber() override;

    bool OnLoad(const fx::ControlAttributes& attributes) override;

protected:
    explicit ZarvoTransition(fx::FxObject* parent) : FxType(parent) {}

private:
    struct Side {
        String name = u"";
        Ref<Container> container;  // null until it has been found
    };

    void EnsureTransitionContainers();

    Side m_from;
    Side m_to;
};

}
