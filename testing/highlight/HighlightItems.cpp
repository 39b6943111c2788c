/*
 * Makes media items for tests and finds items again by their ids. Video starts from Photo and
 * RandomMedia draws on both, so one rule for ids holds for whatever is made here. KnownItems
 * answers both of its lookups with the same search.
 */
#include "testing/highlight/HighlightItems.h"

#include <algorithm>

namespace morvik::test {

namespace {

template <class Item>
std::shared_ptr<Item> FindById(const std::vector<std::shared_ptr<Item>>& items, const std::string& id) {
    // Goes through the list in order, so of two items with one id the first is found. Each element
    // is dereferenced for its id, so the list must hold no null.
    const auto found = std::ranges::find(items, id, &Item::getId);
    return found == items.end() ? nullptr : *found;
}

}

std::shared_ptr<MediaItem> Photo(const std::string& filename) {
    auto item = std::make_shared<MediaItem>();
    item->id = "id:" + filename;
    item->filename = filename;
    return item;
}

std::shared_ptr<MediaItem> Video(uint32_t durationMs, const std::string& filename) {
    auto item = Photo(filename);
    item->type = korvi::MediaItemType::VIDEO;
    item->durationMs = durationMs;
    return item;
}

zarvoapi::MediaList RandomMedia(size_t count, std::mt19937& random) {
    constexpr uint32_t kLongestVideoMs = 20000;

    zarvoapi::MediaList media;
    for (size_t index = 0; index < count; ++index) {
        const std::string name = std::to_string(index);
        // An odd draw makes a photo. Otherwise the remainder is 0 to 19999 and the 1 keeps a video
        // from lasting 0 ms: a draw of 20000 gives 1 ms. The index in the name keeps ids apart
        // within one list, as in "id:0.jpg" and "id:1.mp4".
        const auto item = random() % 2 ? Photo(name + ".jpg") : Video(1 + random() % kLongestVideoMs, name + ".mp4");
        item->format = random() % 2 ? zarvoapi::MediaItemFormat::PORTRAIT : zarvoapi::MediaItemFormat::LANDSCAPE;
        media.push_back(item);
    }
    return media;
}

std::shared_ptr<zarvoapi::IMediaItem> KnownItems::loadMediaItem(const std::string& id) const {
    return FindById(media, id);
}

std::shared_ptr<const zarvoapi::IMusicItem> KnownItems::loadMusicItem(const std::string& id) const {
    return FindById(music, id);
}

}
