#pragma once

#include "core/diagnostics/Trace.h"
#include "highlight/controls/MotionSuppression.h"
#include "object/FxTimelineControl.h"

namespace morvik::zarvo {

// A timed piece of a theme: a segment or a transition. Its marker "begin" spans what it plays.
// Under the host lock.
class ZarvoBase : public fx::FxType<ZarvoBase, fx::FxTimelineControl> {
public:
    static constexpr fx::TypeIdentity kIdentity{fx::typeids::kZarvoBase, u"morvik::zarvo::ZarvoBase"};

    static constexpr String BeginMarker = u"begin";

    // How the name of a theme's moving layer begins.
    static String GetGlobalMotionSuppressionDefaultPrefix() { return u"Motion_"; }

    // Has a piece, or an end plate, play on as if its marker "begin" had started `offset` frames ago.
    static void PlayFrom(fx::FxTimelineControl& control, RealFloat offset);

    // Once, from its start. False without the marker.
    virtual bool Play();

    // Both are 0 without the marker.
    virtual int GetDurationInFrames();
    virtual int GetEndFrame();

    virtual ContentMediaType::Enum GetMotionSuppressionType() const { return m_motionSuppressionType; }
    virtual String GetGlobalMotionSuppressionLayerName() const { return m_suppressedLayerName; }

    // The same control out of a copy of the scene, for when this one is in use. May be null.
    const Ref<ZarvoBase>& GetBackupControl() const { return m_backupControl; }
    void SetBackupControl(const Ref<ZarvoBase>& control) { m_backupControl = control; }

    bool OnLoad(const fx::ControlAttributes& attributes) override;
    // Containers place a piece by its corner, so it loses the pivot that the file gave it.
    void PostLoad() override;

protected:
    explicit ZarvoBase(fx::FxObject* parent) : FxType(parent) {}

    // Leaves `choice` alone when the attribute is absent. False, with a trace, for a number that is no option.
    template <class Setting>
    static bool ReadChoice(const fx::ControlAttributes& attributes, typename Setting::Enum& choice);
    // False, with a trace, when the attribute is absent.
    static bool ReadRequired(const fx::ControlAttributes& attributes, const String& key, String& value);

private:
    ContentMediaType::Enum m_motionSuppressionType = ContentMediaType::None;
    String m_suppressedLayerName = u"";
    Ref<ZarvoBase> m_backupControl;
};

template <class Setting>
bool ZarvoBase::ReadChoice(const fx::ControlAttributes& attributes, typename Setting::Enum& choice) {
    const int value = fx::FindInteger(attributes, Setting::kLabel).value_or(choice);
    if (!Setting::IsValid(value)) {
        Debug::Trace(TraceLevel::Error, "Invalid value for parameter '%s'; value: '%d'\n", Setting::kLabel, value);
        return false;
    }
    choice = static_cast<typename Setting::Enum>(value);
    return true;
}

}
