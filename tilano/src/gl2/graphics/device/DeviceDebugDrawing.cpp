// Plain shapes that show where things are. Nothing here is made for speed.

#include "gl2/graphics/GraphicsDeviceGL2.h"

#include "gl2/material/DrawArrays.h"
#include "material/MaterialProperty.h"

#include <cmath>
#include <numbers>

namespace morvik::tilano {

void GraphicsDeviceGL2::DebugVertices(std::span<const Vector3> points, const Matrix4& matrix, const Color& color,
                                      DebugPrimitive primitive) {
    // What is still batched was drawn earlier by the caller, so it has to reach GL before this
    // shape.
    FlushBatchedDraws();
    MaterialProperty material;
    material.SetMaterial(materials::kSolid);
    // The material is local to this call, so the switches affect no other draw.
    for (const MaterialSwitch& stage :
         {switches::kLighting, switches::kOpacity, switches::kHighlight, switches::kShadowMap, switches::kZOffset}) {
        material.SetEnabled(stage, false);
    }
    material.SetFragmentParameter(blocks::kDiffuseColor, color);
    material.SetVertexParameter(blocks::kWorldToView, matrix);
    material.SetPerVertexAttribute<Vector3>(blocks::kPosition, points.data());

    // GL_LINES takes the points in pairs. The fan joins them all to the first, so they must run in
    // order round a convex outline.
    DrawArrays(*this, material, primitive == DebugPrimitive::Lines ? GL_LINES : GL_TRIANGLE_FAN, points.size());
}

void GraphicsDeviceGL2::DebugSphere(const Sphere& sphere, const Matrix4& matrix, const Color& color) {
    std::array<Vector3, 16> circle;
    // A sixteenth of a turn, 22.5 degrees. The last point lies at 337.5 degrees, and the first
    // need not be repeated, because the fan fills the outline without it.
    constexpr RealFloat step = 2 * std::numbers::pi_v<RealFloat> / std::tuple_size_v<decltype(circle)>;
    RealFloat angle = 0;
    for (Vector3& point : circle) {
        // The disc lies in the XY plane of the sphere's own space, so from the side it shrinks to
        // a line.
        point = sphere.center + Vector3{std::cos(angle), std::sin(angle), 0} * sphere.radius;
        angle += step;
    }
    DebugVertices(circle, matrix, color, DebugPrimitive::TriangleFan);
}

void GraphicsDeviceGL2::DebugRect(const RectangleF& rectangle, const Vector3& origin, const Matrix4& matrix,
                                  const Color& color) {
    const auto corner = [&](RealFloat x, RealFloat y) { return origin + Vector3{x, y, 0}; };
    // Relies on the rectangle's fields standing in this order.
    const auto& [left, top, right, bottom] = rectangle;
    const Vector3 corners[] = {corner(left, top), corner(right, top), corner(right, bottom), corner(left, bottom)};
    DebugVertices(corners, matrix, color, DebugPrimitive::TriangleFan);
}

void GraphicsDeviceGL2::DebugAABB(const AABB& box, const Matrix4& matrix, const Color& color) {
    constexpr RealFloat kLineWidth = 2;
    constexpr unsigned kCorners = 8;
    enum Axis : unsigned { X = 1, Y = 2, Z = 4 };  // a corner is the set of axes on which it lies at the maximum
    // Corner 5 is X | Z and gives the maximum x, minimum y and maximum z.
    const auto pointAt = [&](unsigned corner) {
        return Vector3{(corner & X ? box.max : box.min).x, (corner & Y ? box.max : box.min).y,
                       (corner & Z ? box.max : box.min).z};
    };

    std::vector<Vector3> ends;
    for (unsigned corner = 0; corner < kCorners; ++corner) {
        for (const Axis axis : {X, Y, Z}) {
            // An edge is added only from its end at the minimum, so each of the 12 appears once.
            // Corner 0 starts three edges and corner 7 none, which makes 24 points.
            if (!(corner & axis)) {
                ends.insert(ends.end(), {pointAt(corner), pointAt(corner | axis)});
            }
        }
    }
    DebugLines(ends.data(), static_cast<unsigned>(ends.size()), matrix, color, kLineWidth);
}

void GraphicsDeviceGL2::DebugLine(const Vector3& from, const Vector3& to, const Matrix4& matrix, const Color& color,
                                  RealFloat width) {
    const Vector3 ends[] = {from, to};
    DebugLines(ends, std::size(ends), matrix, color, width);
}

void GraphicsDeviceGL2::DebugLines(const Vector3* ends, unsigned count, const Matrix4& matrix, const Color& color,
                                   RealFloat width) {
    // This is GL state, which DebugVertices does not set, so it has to come before the draw. GL
    // limits the width to the range it supports.
    glLineWidth(width);
    DebugVertices({ends, count}, matrix, color, DebugPrimitive::Lines);
}

}
