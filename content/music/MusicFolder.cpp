/*
 * Performs the built-in tracks and writes each as a wave file with a beat map, then lists them in
 * a manifest. WriteMusicFolder starts one thread per track and builds the manifest's entries while
 * they run. It waits for all of them before it writes the manifest. MakeItem serves both this
 * manifest and the themes', which differ only in the folder put before the file names.
 */
#include "content/music/MusicFolder.h"

#include "content/Files.h"
#include "content/music/Mixer.h"
#include "highlight/api/IMusicItem.h"
#include "highlight/theme/FileLoader.h"

#include <bit>
#include <cstdint>
#include <future>
#include <stdexcept>

namespace morvik::content {

using std::filesystem::path;

namespace {

constexpr char kFolder[] = "music";
constexpr char kSoundSuffix[] = ".wav";
constexpr char kBeatMapSuffix[] = ".beats.json";

// Uncompressed, because an encoder's padding would move the beats and leave a gap where the track repeats.
struct WaveHeader {
    char riff[4] = {'R', 'I', 'F', 'F'};
    uint32_t bytesAfterThis = 0;
    char waveFormat[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    uint32_t formatBytes = 16;
    uint16_t encoding = 1;  // whole numbers
    uint16_t channels = 2;
    uint32_t sampleRate = kSampleRate;
    uint32_t bytesPerSecond = 4 * kSampleRate;
    uint16_t bytesPerSample = 4;
    uint16_t bitsPerChannel = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    uint32_t dataBytes = 0;
};
// The header goes out as the bytes it has in memory, so padding between fields or another byte
// order would spoil the file.
static_assert(sizeof(WaveHeader) == 44 && std::endian::native == std::endian::little);

// Levels must lie within -1 and 1, or they do not fit 16 bits. Perform sees to that: its peaks
// stay at or below -2 dB, about 26028 of 32767.
std::string ToWave(const Sound& sound) {
    std::vector<int16_t> levels;
    levels.reserve(2 * sound.size());
    for (const auto& [left, right] : sound) {
        levels.push_back(static_cast<int16_t>(std::lrint(left * INT16_MAX)));
        levels.push_back(static_cast<int16_t>(std::lrint(right * INT16_MAX)));
    }
    WaveHeader header{.dataBytes = static_cast<uint32_t>(levels.size() * sizeof(int16_t))};
    // Counts what follows the first 8 bytes. One bar is 86400 samples, so 345600 bytes of data and
    // 345636 here.
    header.bytesAfterThis = sizeof header - offsetof(WaveHeader, waveFormat) + header.dataBytes;
    std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
    return bytes.append(reinterpret_cast<const char*>(levels.data()), header.dataBytes);
}

// Cuts belong on the first and the third beat of a bar.
Json::Value MakeBeatMap(int beatCount) {
    using Beat = zarvoapi::IMusicItem::Beat;
    Json::Value root;
    Json::Value& map = root["beatMap"];
    map["beatMapVersion"] = kFormatVersion;
    // One bar gives 0, 450, 900 and 1350 ms, with kMain at 0 and 900.
    for (int index = 0; index < beatCount; ++index) {
        map["beats"][index]["type"] = index % 2 == 0 ? Beat::kMain : Beat::kMinor;
        map["beats"][index]["time"] = index * kBeatMs;
    }
    return root;
}

int CountBeats(const Track& track) {
    return static_cast<int>(track.Bars()) * kBeatsPerBar;
}

void WriteTrack(const path& folder, const Track& track) {
    WriteFile(folder / (track.name + kSoundSuffix), ToWave(Perform(track)));
    WriteJson(folder / (track.name + kBeatMapSuffix), MakeBeatMap(CountBeats(track)));
}

Json::Value MakeItem(const Track& track, const path& folder) {
    Json::Value item;
    item["uri"] = "brevan:music:" + track.name;
    item["file"] = (folder / (track.name + kSoundSuffix)).string();
    item["beatMapFile"] = (folder / (track.name + kBeatMapSuffix)).string();
    item["titles"] = Titles(track.title);
    // Exactly as long as the sound, because a beat is a whole number of samples: 450 ms are 21600.
    item["durationMs"] = CountBeats(track) * kBeatMs;
    for (const std::string& genre : track.genres) {
        item["genres"].append(genre);
    }
    return item;
}

}

Json::Value MusicItemForTheme(const std::string& trackName) {
    for (const Track& track : BuiltInTracks()) {
        if (track.name == trackName) {
            return MakeItem(track, path("../..") / kFolder);
        }
    }
    // A misspelt name stops here instead of leaving a theme with an entry for a file that nobody
    // writes.
    throw std::invalid_argument("there is no track " + trackName);
}

void WriteMusicFolder(const path& root) {
    const path folder = root / kFolder;
    Json::Value file;
    Json::Value& manifest = file["musicManifest"];
    manifest["manifestVersion"] = kFormatVersion;
    std::vector<std::future<void>> performances;
    for (const Track& track : BuiltInTracks()) {
        // The thread gets its own copies of the folder and the track, so it does not depend on the
        // loop's variables.
        performances.push_back(std::async(std::launch::async, WriteTrack, folder, track));
        manifest["musicList"].append(MakeItem(track, ""));
    }
    for (std::future<void>& performance : performances) {
        // Also throws again what went wrong in the thread, so a failed track leaves no new
        // manifest behind.
        performance.get();
    }
    WriteJson(folder / zarvo::kManifestFile, file);
}

}
