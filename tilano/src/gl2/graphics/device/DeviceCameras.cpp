// The device's cameras, and what it projects through them.

#include "gl2/graphics/GraphicsDeviceGL2.h"

#include "gl2/scene/CameraGL2.h"

namespace morvik::tilano {
namespace {

// The 2D camera is a normal lens on 35 mm film.
constexpr RealFloat kFocalLength = 50;
constexpr RealFloat kFilmWidth = 36;

// Undoes the perspective scale: (2, 4, 6, 2) becomes (1, 2, 3). The w must not be 0.
Vector3 DivideByW(const Vector4& point) {
    return {point.x / point.w, point.y / point.w, point.z / point.w};
}

}

void GraphicsDeviceGL2::Setup2DCamera(unsigned width, unsigned height) {
    const auto realWidth = static_cast<RealFloat>(width);
    const auto realHeight = static_cast<RealFloat>(height);
    // The film height follows the shape of the surface: 1920 by 1080 gives 36 * 1080 / 1920 =
    // 20.25. The width must not be 0.
    m_camera2D->SetupMillimeter(kFocalLength, kFilmWidth * realHeight / realWidth, realWidth, realHeight, true);

    // Over a surface of a few dozen pixels the camera stands so close that the usual near plane would hide it all.
    if (const RealFloat distance = m_camera2D->Position.Value().z; distance < Camera::DefaultNearClip + 1) {
        // Half the distance puts the near plane midway between the camera and the surface, which
        // so stays in view.
        m_camera2D->NearClip = distance / 2;
    }
    m_camera2D->Update(*this, 0, 0, false);
}

// ---- Which camera sees a node

void GraphicsDeviceGL2::PushCamera(Camera* camera) {
    // A null camera adds no entry, so no PopCamera may follow for it; that would remove an outer
    // camera.
    if (camera) {
        m_cameras.push_back(camera);
    }
}

void GraphicsDeviceGL2::PushCamera2D(RealFloat width, RealFloat height) {
    const auto camera = MakeRef<CameraGL2>();
    camera->Ortho = true;
    camera->Viewport = RectangleF{0, 0, width - 1, height - 1};
    camera->Update(*this, 0, 0, false);
    PushCamera(camera);
}

void GraphicsDeviceGL2::PopCamera() {
    if (!m_cameras.empty()) {
        m_cameras.pop_back();
    }
}

void GraphicsDeviceGL2::PushCameraDepth(bool twoDimensional) {
    // The flag is saved for 2D nodes too. Each push therefore needs its pop, with the same
    // argument, or the depth and the saved flags no longer match the nodes.
    m_savedUse2DCamera.push_back(m_use2DCamera);
    if (!twoDimensional) {
        ++m_cameraDepth;
    }
}

void GraphicsDeviceGL2::PopCameraDepth(bool twoDimensional) {
    if (!twoDimensional && m_cameraDepth > 0) {
        --m_cameraDepth;
    }
    if (!m_savedUse2DCamera.empty()) {
        m_use2DCamera = m_savedUse2DCamera.back();
        m_savedUse2DCamera.pop_back();
    }
}

void GraphicsDeviceGL2::SetCameraDepth(bool twoDimensional) {
    // A 2D node inside a 3D one finds a depth above 0 and is seen through the active camera. With
    // no camera pushed, the 2D camera serves both kinds.
    m_use2DCamera = (twoDimensional && m_cameraDepth == 0) || m_cameras.empty();
}

Camera* GraphicsDeviceGL2::GetActiveCamera() const {
    return m_cameras.empty() ? m_camera2D.get() : m_cameras.back().get();
}

Vector3 GraphicsDeviceGL2::GetEye() const {
    // The adjusted eye counts only while no camera is pushed; otherwise the eye is where the
    // active camera stands in the world.
    return m_viewAdjusted && m_cameras.empty() ? m_adjustedEye : GetActiveCamera()->GetWorldMatrix().GetTranslation();
}

const Camera* GraphicsDeviceGL2::GetViewingCamera() const {
    return m_use2DCamera ? m_camera2D.get() : GetActiveCamera();
}

Matrix4 GraphicsDeviceGL2::GetProjectionMatrix() const {
    return GetViewingCamera()->GetProjectionMatrix();
}

Matrix4 GraphicsDeviceGL2::GetViewMatrix() const {
    const Matrix4& view = GetViewingCamera()->GetViewMatrix();
    // Products here apply from left to right, so the adjustment moves points before the camera's
    // view does.
    return m_viewAdjusted ? m_viewAdjustment * view : view;
}

// ---- Between a node and the window

Vector2 GraphicsDeviceGL2::ProjectCoordinate(const Matrix4& world, const Vector4& point) const {
    const Vector4 inClipSpace = (world * GetViewMatrix() * GetProjectionMatrix()) * point;
    const Vector3 inWindow = GetViewportMatrix() * DivideByW(inClipSpace);
    return {inWindow.x, inWindow.y};
}

// In view space, where the camera is the origin. The rays of an orthographic camera are parallel.
bool GraphicsDeviceGL2::HitProjection(const Matrix4& world, const Vector3& a, const Vector3& b, const Vector3& c,
                                      Vector2& uv, RealFloat& distance) const {
    Matrix4 fromWindow;
    Matrix4 fromClipSpace;
    if (!GetViewportMatrix().GetInverse(fromWindow) ||
        !GetProjectionMatrix().GetInverse(fromClipSpace, /*threshold=*/0)) {
        return false;
    }
    const Vector2 picked = GetSelectionPoint();
    // For a perspective camera this point gives only the direction of a ray from the origin. For
    // an orthographic one its x and y are where the ray starts, and the ray runs along -z.
    const Vector3 inView = DivideByW((fromWindow * fromClipSpace) * Vector4{picked.x, picked.y, 0, 1});
    const bool parallel = GetViewingCamera()->Ortho.Value();
    const Vector3 origin = parallel ? Vector3{inView.x, inView.y, 0} : Vector3{};
    Vector3 direction = parallel ? Vector3{0, 0, -1} : inView;
    direction.Normalize();

    // The triangle is brought to the ray, whose direction has length 1 in view space, so the world
    // matrix needs no inverse.
    const Matrix4 toView = world * GetViewMatrix();
    return IntersectRay(origin, direction, toView * a, toView * b, toView * c, uv, distance);
}

bool GraphicsDeviceGL2::IsViewportCulling(const Matrix4& world, const List<Vector3>& points) const {
    if (!IsViewportCullingEnable()) {
        return false;
    }
    const Matrix4 toClipSpace = world * GetViewMatrix() * GetProjectionMatrix();
    bool allLeft = true;
    bool allRight = true;
    for (const Vector3& point : points) {
        const Vector4 seen = toClipSpace * Vector4{point.x, point.y, point.z, 1};
        // Comparing with w instead of dividing by it also works where w is 0. Points at x = -3 and
        // x = 3 with w = 1 clear both flags, since what they span may cross the view.
        allLeft = allLeft && seen.x < -seen.w;
        allRight = allRight && seen.x > seen.w;
    }
    // An empty list leaves both flags true and counts as outside.
    return allLeft || allRight;
}

}
