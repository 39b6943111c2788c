/*
 * Reads main beat times from a music item, and separately checks a beat list for unknown types and
 * for times that do not rise. The check stops at the first fault and traces it.
 */
#include "highlight/generator/MusicBeats.h"

#include "highlight/session/TraceVerbose.h"

#include <algorithm>

namespace morvik::zarvo {

using Beat = zarvoapi::IMusicItem::Beat;

std::vector<uint32_t> loadMusicBeats(const zarvoapi::IMusicItem* item) {
    if (!item) {
        return {};
    }
    std::vector<uint32_t> timesMs;
    for (const Beat& beat : item->getBeats()) {
        // Minor beats are left out, so only main ones can serve for alignment.
        if (beat.type == Beat::kMain) {
            timesMs.push_back(beat.timeMs);
        }
    }
    return timesMs;
}

bool SanityCheckBeatData(const zarvoapi::IMusicItem& item, const std::vector<Beat>& beats) {
    const std::string id = item.getId();
    const std::string filename = item.getFilename();
    TraceVerbose("Sanity checking music file (id=%s filename=%s start=%dms end=%dms), with %d beats\n", id, filename,
                 item.getStartTimeMs(), item.getEndTimeMs(), beats.size());

    const auto isUnknown = [](const Beat& beat) { return beat.type != Beat::kMain && beat.type != Beat::kMinor; };
    // Types are checked before times, so a list with both faults reports the type.
    if (const auto unknown = std::ranges::find_if(beats, isUnknown); unknown != beats.end()) {
        Debug::Trace(TraceLevel::Error, "invalid beat type. music file: %s %s, type:%d\n", id, filename, unknown->type);
        return false;
    }
    // Finds the first beat that is not earlier than its successor. In 0, 500, 500 that is the
    // second, and the third is traced. An empty list or a single beat passes.
    const auto beforeFault = std::ranges::adjacent_find(beats, std::greater_equal(), &Beat::timeMs);
    if (beforeFault != beats.end()) {
        Debug::Trace(TraceLevel::Error, "beat times not increasing. music file: %s %s beat:%d\n", id, filename,
                     std::next(beforeFault)->timeMs);
        return false;
    }
    return true;
}

}
