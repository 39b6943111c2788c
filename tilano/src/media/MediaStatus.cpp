/*
 * Turns media statuses and track types into readable text. A value outside the named cases,
 * MediaStatus::Error among them, comes out as "Error" and is not rejected.
 */
#include "media/MediaStatus.h"

namespace morvik::tilano {

String MediaStatusToString(MediaStatus status) {
    switch (status) {
        case MediaStatus::Invalid:
            return u"Invalid";
        case MediaStatus::Ready:
            return u"Ready";
        case MediaStatus::Active:
            return u"Active";
        case MediaStatus::Done:
            return u"Done";
        default:
            return u"Error";
    }
}

String MediaTrackTypeToString(MediaTrackType type) {
    switch (type) {
        case MediaTrackType::Audio:
            return u"Audio";
        case MediaTrackType::Video:
            return u"Video";
        default:
            return u"Error";
    }
}

}
