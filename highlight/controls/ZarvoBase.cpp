/*
 * Plays a timed piece through its marker "begin" and reads its settings for holding the theme's
 * moving layer. Play and PlayFrom both start the marker through PlayOnce; PlayFrom then moves to a
 * frame inside it, and the two frame queries read the same marker. OnLoad checks this class's own
 * attributes before it passes them all to the base class.
 */
#include "highlight/controls/ZarvoBase.h"

#include "object/TypeRegistry.h"

#include <algorithm>

namespace morvik::zarvo {

using namespace tilano;

namespace {

const fx::TypeRegistration<ZarvoBase> registration;

bool PlayOnce(fx::FxTimelineControl& control) {
    return control.PlayMarker(ZarvoBase::BeginMarker, PlaybackMode::Once, /*speed=*/1, /*notify=*/true,
                              /*frameDelay=*/0, Interpolate::NoEasing);
}

}

bool ZarvoBase::OnLoad(const fx::ControlAttributes& attributes) {
    // The layer name is required as soon as the choice is present, even when that is None. Without
    // the choice neither is read, and the defaults stay.
    if (attributes.Find(ContentMediaType::kLabel) &&
        !(ReadChoice<ContentMediaType>(attributes, m_motionSuppressionType) &&
          ReadRequired(attributes, SuppressGlobalMotionScene::kLabel, m_suppressedLayerName))) {
        return false;
    }
    return FxTimelineControl::OnLoad(attributes);
}

bool ZarvoBase::ReadRequired(const fx::ControlAttributes& attributes, const String& key, String& value) {
    const String* found = attributes.Find(key);
    if (!found) {
        Debug::Trace(TraceLevel::Warning, "%s property is missing or not defined\n", key);
        return false;
    }
    value = *found;
    return true;
}

void ZarvoBase::PostLoad() {
    FxTimelineControl::PostLoad();
    if (TransformNode* node = GetTransformNode()) {
        node->PivotPosition.SetConstant({});
    }
}

bool ZarvoBase::Play() {
    Debug::Trace(TraceLevel::Debug, "ZarvoBase::Play(); Control: '%s'/%p\n", GetName(), this);
    return PlayOnce(*this);
}

void ZarvoBase::PlayFrom(fx::FxTimelineControl& control, RealFloat offset) {
    // A control that is already playing is not started again, only moved.
    if (!control.IsPlaying()) {
        PlayOnce(control);
    }
    if (const std::optional<Marker> begin = control.GetMarker(BeginMarker)) {
        // With a marker that starts at frame 10, an offset of 20 gives frame 30, a negative one
        // gives 10, and one past the end stops at EndFrame().
        control.SetFrame(std::min<RealFloat>(begin->startFrame + std::max(offset, 0.0f), begin->EndFrame()));
    }
}

int ZarvoBase::GetDurationInFrames() {
    if (const std::optional<Marker> begin = GetMarker(BeginMarker)) {
        return begin->length;
    }
    Debug::Trace(TraceLevel::Error, "ZarvoBase::GetDurationInFrames(); No marker found!\n");
    return 0;
}

int ZarvoBase::GetEndFrame() {
    if (const std::optional<Marker> begin = GetMarker(BeginMarker)) {
        return begin->EndFrame();
    }
    Debug::Trace(TraceLevel::Error, "ZarvoBase::GetEndFrame(); No \"begin\" marker found!\n");
    return 0;
}

}
