#pragma once

// Whole scenes as files. An engine must be running.

#include "scene/timeline/Timeline.h"

#include <string>
#include <string_view>

namespace morvik::test {

// A node of the class that is registered for T, attached last to the parent if there is one.
template <typename T>
Ref<T> AddNode(tilano::Node* parent, const String& name) {
    Ref<T> node = ClassFactory::Instance().Create<T>(T::s_ClassNameHash);
    node->Name = name;
    if (parent) {
        parent->Attach(node);
    }
    return node;
}

// A timeline with a marker, holding "Mover", whose x is its frame from 0 to 9, and the timeline "Inner".
Ref<tilano::Timeline> MakeSmallScene(const String& name = u"Root");

// The bytes of the file that holds the current libraries and this scene.
std::string SceneBytes(tilano::Timeline& scene);

// Null when the bytes are no scene.
Ref<tilano::Timeline> LoadScene(std::string_view bytes);

}
