#pragma once

#include "scene/timeline/Timeline.h"

#include <limits>

namespace morvik::tilano {

// One of the items on a globe: the child of a billboard, whose parent controls the globe. It keeps what the code that
// builds such a scene knows of its place, and is otherwise a plain timeline. No file can hold one.
class GlobeItemTimeline : public Timeline {
    MORVIK_NODE(GlobeItemTimeline, Timeline)

public:
    // Its rank in depth among its siblings, which the billboard hands out.
    void UpdateZOrder(RealFloat zOrder);
    RealFloat GetZOrder() const { return m_zOrder; }

    void SetDistanceToCentralLocation(RealFloat distance) { m_distanceToCentralLocation = distance; }
    RealFloat GetDistanceToCentralLocation() const { return m_distanceToCentralLocation; }

    void EnableCentralizeCamera(bool enable) { m_centralizeCamera = enable; }
    void UpdateCentralizedCameraPos(const Vector3& position) { m_centralizedCameraPosition = position; }
    // Moves a camera's matrix to the x and y of that position: always, and only while that is enabled.
    void UseCentralizedCamera(Matrix4& camera) const;
    void CameraShiftRule(Matrix4& camera) const;

    // Its grandparent; null when that is no timeline.
    Timeline* GetGlobeController() const;
    const Matrix4& GetGlobeItemWorldMatrix() const { return GetWorldMatrix(); }
    // Unit vectors in the camera's view space: where the item faces, and from it to the eye. False without a camera.
    bool GetNormalAndLookAtVectorsInViewspace(const Camera* camera, Vector3& normal, Vector3& lookAt) const;

protected:
    // A clone keeps the rank alone.
    void CopyFrom(const GlobeItemTimeline& other);

private:
    RealFloat m_zOrder = 0;
    RealFloat m_distanceToCentralLocation = std::numeric_limits<RealFloat>::max();
    bool m_centralizeCamera = false;
    Vector3 m_centralizedCameraPosition;
};

}
