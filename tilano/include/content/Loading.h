#pragma once

// Loading and saving whole content files. LoadTimeline may be called on any thread, while others load, play and unload
// their scenes; all else on the render thread or under the host lock.
//
// A path is looked for in the designer folder (if it is relative), then in the file system, then in the package of
// the asset manager, which may be unset. The first file that parses is used. With `prepare`, library entries are
// made ready for use as they are added; with `applyLayout`, the scene's layout file is applied if there is one.
// Of a file that LoadLibraries or LoadTimeline refuses, nothing stays in the libraries.

#include "content/AssetFile.h"
#include "core/containers/List.h"
#include "core/memory/Ref.h"
#include "core/text/StringEncoded.h"

namespace morvik::tilano {

class Deserializer;
class Node;
class Serializer;
class Timeline;

#pragma GCC visibility push(default)  // for programs that bring a host of their own

// Adds a file's assets, and what the shared ones among them stand for, to the current libraries.
bool LoadLibraries(const String& path, const AssetManagerObject& assetManager, bool prepare);
bool LoadLibraries(const void* data, size_t size, bool prepare);

// Loads a scene's libraries, the shared assets they name, and its tree. Null on failure, and for a file that is being
// loaded around this call: one that links to itself, by whatever way and under whatever name.
Ref<Timeline> LoadTimeline(Deserializer& in, bool prepare);
Ref<Timeline> LoadTimeline(const String& path, const AssetManagerObject& assetManager, bool prepare, bool applyLayout);

// Rebuilds the timeline's tree, reusing the timelines listed; assets that are present read themselves again. Also false
// when only some nodes do not load: then the others stand.
bool ReloadTimeline(const Ref<Timeline>& timeline, Deserializer& in, bool prepare, Node* parent,
                    const List<Ref<Timeline>>& reusable);

// Empties the timeline first, so it stays empty when no file is found.
bool ReloadTimeline(const Ref<Timeline>& timeline, const String& path, const AssetManagerObject& assetManager,
                    bool prepare, bool applyLayout);

// Writes the current libraries and the tree.
bool SaveTimeline(Serializer& out, Timeline* timeline);

// Once the file is written, these clear the current libraries.
bool SaveTimeline(const String& path, Timeline* timeline);
bool SaveLibraries(const String& path);

// Ends every library of both sets, and the platform context.
void ClearLibraries();

#pragma GCC visibility pop

}
