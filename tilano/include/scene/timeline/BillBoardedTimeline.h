#pragma once

#include "scene/timeline/Timeline.h"

namespace morvik::tilano {

// A timeline that faces the camera, and sets its own Scale so that it keeps its size on screen at any distance.
// It ranks those of its children that are globe items by their order. No file can hold one.
class BillBoardedTimeline : public Timeline {
    MORVIK_NODE(BillBoardedTimeline, Timeline)

public:
    // From one child's rank to the next.
    static constexpr RealFloat ZOrderFactor = 0.1f;

    bool SendChildToFront(const Ref<Node>& child) override;
    bool SendChildToBack(const Ref<Node>& child) override;
    void UpdateChildrenZOrder();

protected:
    void CalculateTransform(GraphicsDevice& device) override;

private:
    bool FaceCamera(const Camera& camera);

    // The world matrices that it last saw.
    Matrix4 m_cameraMatrix;
    Matrix4 m_parentMatrix;
};

}
