/*
 * Checks the math types against values worked out by hand: matrix order, inverses and
 * decomposition, quaternions, colour parsing, 2D lines and the cast from real to integer. Results
 * that pass through roots or divisions are mostly compared within a tolerance, the others exactly.
 * Cases that should or should not report an error also look at the captured traces.
 */
#include "core/math/Color.h"
#include "core/math/Line2D.h"
#include "core/math/Matrix3.h"
#include "core/math/Matrix4.h"
#include "core/math/SaturatingCast.h"
#include "testing/CapturedTraces.h"

#include <gmock/gmock.h>

#include <numbers>

namespace morvik {
namespace {

using testing::FloatNear;
using testing::Pointwise;

// An absolute bound, fit for the small numbers used here.
constexpr float kTolerance = 1e-5f;

void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_THAT((std::array{actual.x, actual.y, actual.z}),
                Pointwise(FloatNear(kTolerance), {expected.x, expected.y, expected.z}));
}

// Starts from the identity, so the result has no translation.
Matrix4 Rotation(const Quaternion& rotation) {
    Matrix4 matrix;
    matrix.SetRotation(rotation);
    return matrix;
}

TEST(Matrix4, appliesTheLeftOperandFirst) {
    // The origin moves to x = 1 and is then doubled to 2. The other order would leave it at 1.
    const auto moveThenScale = Matrix4::Translation({1, 0, 0}) * Matrix4::Scale({2, 2, 2});
    EXPECT_EQ(moveThenScale * Vector3{}, (Vector3{2, 0, 0}));

    Matrix4 perspective;
    // Element 11 is row 3, column 2, so w becomes w - z: after the move to z = 5 that is 1 - 5 =
    // -4.
    perspective[11] = -1;
    EXPECT_EQ(((Matrix4::Translation({0, 0, 5}) * perspective) * Vector4{0, 0, 0, 1}), (Vector4{0, 0, 5, -4}));
}

// The 4 x 4 matrix is not affine, so the general inverse is needed. It is inverted in place, which
// also covers an output that is the matrix itself.
TEST(Matrix, timesItsInverseIsTheIdentity) {
    const Matrix4 four{{2, 1, 0, 0.5f, -1, 3, 2, 0, 4, 0, 1, -1, 5, 6, 7, 1}};
    Matrix4 inverse = four;
    ASSERT_TRUE(inverse.Invert());
    EXPECT_THAT((four * inverse).m, Pointwise(FloatNear(kTolerance), Matrix4::Identity.m));

    const Matrix3 three{{2, 1, 0, -1, 3, 2, 4, 0, 1}};
    Matrix3 inverseOfThree;
    ASSERT_TRUE(three.GetInverse(inverseOfThree));
    EXPECT_THAT((three * inverseOfThree).m, Pointwise(FloatNear(kTolerance), Matrix3::Identity.m));
}

TEST(Matrix4, withATinyDeterminantHasNoInverseAndLeavesTheResultAlone) {
    auto out = Matrix4::Translation({1, 2, 3});
    // The determinant is 0.00005, below the usual threshold of 0.0001.
    EXPECT_FALSE(Matrix4::Scale({0.00005f, 1, 1}).GetInverse(out));
    EXPECT_EQ(out, Matrix4::Translation({1, 2, 3}));
}

TEST(Matrix4, givesBackTheRotationItWasMadeFrom) {
    // The 9 stands in w, x, y and z in turn, so each component is once the largest.
    for (Quaternion rotation : {Quaternion{1, 2, 3, 9}, {9, 1, 2, 3}, {1, 9, 2, 3}, {1, 2, 9, 3}}) {
        const Quaternion found = Rotation(rotation).GetRotation();
        rotation.Normalize();
        // For unit quaternions a dot product of 1 means the same one, sign included; the negated
        // one, though the same rotation, would give -1.
        EXPECT_NEAR(found.DotProduct(rotation), 1, kTolerance);
    }
}

TEST(Matrix4, comesApartIntoScaleRotationAndTranslation) {
    // Half of 90 degrees has equal sine and cosine, so z and w are both half the root of 2.
    const Quaternion quarterTurn{0, 0, std::numbers::sqrt2_v<float> / 2, std::numbers::sqrt2_v<float> / 2};
    Matrix4Decomposition parts;
    ASSERT_TRUE(ComputeRotationAndScale(
        Matrix4::Scale({2, 3, 4}) * Rotation(quarterTurn) * Matrix4::Translation({5, 6, 7}), parts));
    ExpectNear(parts.scale, {2, 3, 4});
    ExpectNear(parts.translation, {5, 6, 7});
    EXPECT_NEAR(parts.rotation.DotProduct(quarterTurn), 1, kTolerance);

    // `parts` still holds the first result here, so the zero scale below shows that a failed call
    // clears it, while the translation is filled in.
    EXPECT_FALSE(ComputeRotationAndScale(Matrix4::Scale({0, 1, 1}) * Matrix4::Translation({5, 6, 7}), parts));
    EXPECT_EQ(parts.scale, Vector3{});
    EXPECT_EQ(parts.translation, (Vector3{5, 6, 7}));
}

// The two opposite cases take different helper axes in BuildLookAt: x when `from` lies along z, y
// when it lies along x. Directions on one line are traced and must still give a working rotation.
TEST(Quaternion, turnsOneDirectionIntoAnother) {
    struct Case {
        const char* what;
        Vector3 from, to;
        bool traced;
    };
    for (const auto& [what, from, to, traced] :
         std::initializer_list<Case>{{"at right angles", {1, 0, 0}, {0, 0, 1}, false},
                                     {"the same", {0, 1, 0}, {0, 1, 0}, true},
                                     {"opposite along z", {0, 0, -1}, {0, 0, 1}, true},
                                     {"opposite along x", {1, 0, 0}, {-1, 0, 0}, true}}) {
        SCOPED_TRACE(what);
        test::CapturedTraces traces;
        Quaternion turn;
        turn.BuildLookAt(from, to);
        ExpectNear(Rotation(turn) * from, to);
        EXPECT_EQ(traces.Contains("co-linear"), traced);
    }
}

// The cases cover a text with alpha, one without the # and alpha, one that is too short, and one
// with two characters that are not hex digits, a space and an x, each expected to be traced once.
TEST(Color, isReadFromHtml) {
    struct Case {
        const char16_t* text;
        Color expected;
        size_t traces;
    };
    for (const auto& [text, expected, traceCount] :
         std::initializer_list<Case>{{u"#FF000080", {1, 0, 0, 128 / 255.0f}, 0},
                                     {u"00ff00", {0, 1, 0, 1}, 0},
                                     {u"#F", Color::White, 0},
                                     {u"#00 00x00", Color::Black, 2}}) {
        test::CapturedTraces traces;
        EXPECT_EQ(Color::FromHtmlString(text), expected);
        EXPECT_EQ(traces.Count("Unrecognized character"), traceCount);
    }
}

TEST(Line2D, tellsSidesAndCrossings) {
    const Line2D level({0, 2}, {10, 2});
    // A point 0.9 away still counts as on the line; the ones 2 away do not.
    EXPECT_EQ(level.GetSideOfLine({3, 2.9f}), Line2D::Side::On);
    EXPECT_EQ(level.GetSideOfLine({3, 4}), Line2D::Side::Positive);
    EXPECT_EQ(level.GetSideOfLine({3, 0}), Line2D::Side::Negative);
    EXPECT_EQ(level.GetProjectPoint({3, 9}), (Vector2{3, 2}));

    Vector2 crossing;
    EXPECT_TRUE(level.Intersection(level.GetPerpendicularLine({4, 0}), {0, 2}, {10, 2}, crossing));
    EXPECT_EQ(crossing, (Vector2{4, 2}));
    // The perpendicular at x = 11 meets the level line beyond the segment's end at x = 10.
    EXPECT_FALSE(level.Intersection(level.GetPerpendicularLine({11, 0}), {0, 2}, {10, 2}, crossing));
}

TEST(SaturatingCast, holdsAtTheEndsOfTheRange) {
    EXPECT_EQ(SaturatingCast<int>(-2.9f), -2);
    // This float is one above INT_MAX, which a float cannot hold exactly; the limit itself rounds
    // up to the same value, so the comparison has to include equality.
    EXPECT_EQ(SaturatingCast<int>(2147483648.0f), INT_MAX);
    EXPECT_EQ(SaturatingCast<int64_t>(-INFINITY), INT64_MIN);
    EXPECT_EQ(SaturatingCast<unsigned>(-1.0), 0u);
    EXPECT_EQ(SaturatingCast<int>(NAN), 0);
}

}
}
