#pragma once

#include "core/containers/List.h"
#include "highlight/session/ZarvoSession.h"
#include "highlight/theme/ThemeRootData.h"
#include "view/FxScene.h"

namespace morvik::zarvo {

class ZarvoSegment;
class ZarvoTransition;

// A theme's scene, loaded for one script. Its segments and transitions are taken out of it, to be put back one by one
// as the script plays. Each has its twin from a copy of the scene as its backup, because a segment may be on both sides
// of a transition.
//
// Any thread may load and release it; the rest is for holders of the host lock.
class ThemeRoot {
public:
    // Empty, with a trace, unless the scene loads and has both segments and transitions.
    static std::shared_ptr<ThemeRoot> Load(const Ref<fx::SceneLoader>& loader, const ThemeRootData& data);

    virtual ~ThemeRoot();

    ThemeRootData getThemeRootData() const { return m_data; }
    // What is left of the scene: the frame around the segments.
    Ref<fx::FxScene> getRootScene() const { return m_rootScene; }

    // In the order of the scene.
    const List<Ref<ZarvoSegment>>& getSegments() const { return m_segments; }
    const List<Ref<ZarvoTransition>>& getTransitions() const { return m_transitions; }

    // The first of exactly that name, or null.
    Ref<ZarvoSegment> findSegmentByName(const String& name) const;
    Ref<ZarvoTransition> findTransitionByName(const String& name) const;

    // Lets go of the segments, the transitions and the root scene.
    void destroy();

private:
    explicit ThemeRoot(ThemeRootData data);

    bool load_HostLocked(const Ref<fx::SceneLoader>& loader);

    const std::shared_ptr<ZarvoSession> m_session = ZarvoSession::GetSession();
    const ThemeRootData m_data;
    Ref<fx::FxScene> m_rootScene;
    Ref<fx::FxScene> m_clonedScene;
    List<Ref<ZarvoSegment>> m_segments;
    List<Ref<ZarvoTransition>> m_transitions;
};

}
