/*
 * Builds a small animated timeline and carries whole scenes through bytes in memory, by way of the
 * engine's own SaveTimeline and LoadTimeline.
 */
#include "testing/engine/SceneFiles.h"

#include "content/Loading.h"
#include "scene/properties/SampleController.h"
#include "testing/engine/Content.h"

namespace morvik::test {

using namespace tilano;

Ref<Timeline> MakeSmallScene(const String& name) {
    constexpr int kFrames = 10;
    const auto root = AddNode<Timeline>(nullptr, name);
    root->TimelineInFrame = 0;
    root->TimelineDuration = kFrames;
    root->Markers.Set({{.name = u"Intro", .length = kFrames}});

    List<Vector3> positions;
    // One sample a frame, the first for frame 0: the fourth is x = 3.
    for (int frame = 0; frame < kFrames; ++frame) {
        positions.push_back({static_cast<RealFloat>(frame), 0, 0});
    }
    AddNode<TransformNode>(root, u"Mover")->Position.AddController(MakeRef<SampleController<Vector3>>(0, positions));
    AddNode<Timeline>(root, u"Inner");
    return root;
}

std::string SceneBytes(Timeline& scene) {
    Serializer out;
    // SaveTimeline gets a bare serializer, without the "Root" tag that ContentBytes would open.
    SaveTimeline(out, &scene);
    return FileBytes(out);
}

Ref<Timeline> LoadScene(std::string_view bytes) {
    const Ref<Deserializer> in = ReadContent(bytes);
    // Bytes that the reader refuses never get to LoadTimeline.
    return in ? LoadTimeline(*in, /*prepare=*/true) : nullptr;
}

}
