/*
 * Checks the vertex and index buffers: how streams are laid out in memory, that sizes which
 * overflow are refused, that a mesh draws from them and follows an update, and that a buffer
 * released on another thread is deleted on the render thread.
 */
#include "gl2/graphics/tests/Quads.h"

#include "gl2/graphics/GLQueries.h"
#include "gl2/graphics/buffers/IndexBuffer.h"
#include "gl2/graphics/buffers/VertexBuffer.h"
#include "testing/CapturedTraces.h"

#include <thread>

namespace morvik::tilano {
namespace {

using BuffersTest = QuadTest;

TEST_F(BuffersTest, streamsAndTheirSetsLieOneAfterTheOther) {
    const test::CapturedTraces traces;
    VertexBuffer buffer;
    buffer.SetVertexCount(4);
    buffer.AddVertexData(AttributeType::Position, VertexType::Float3, 1, nullptr);
    buffer.AddVertexData(AttributeType::TextureCoordinate, VertexType::Float2, 2, nullptr);
    // Four positions of 12 bytes take 48, and two sets of four 8-byte coordinates take 64. The
    // second set starts at 48 + 32 = 80, and a third does not exist.
    EXPECT_EQ(buffer.GetDataBinary().size(), 112u);
    EXPECT_EQ(buffer.GetDataOffset(AttributeType::TextureCoordinate, 1), 80);
    EXPECT_EQ(buffer.GetDataOffset(AttributeType::TextureCoordinate, 2), -1);
    EXPECT_EQ(buffer.GetData(AttributeType::Color), nullptr);
    EXPECT_TRUE(traces.Contains("Could not locate attribute 6"));
}

TEST_F(BuffersTest, countsWhoseProductOverflowsAreRefused) {
    const char tooFew[16] = {};
    VertexBuffer vertices;
    // With 16 bytes a vertex, the first product is 2^32, which is 0 in 32 bits, and the second is
    // 2^64, which is 0 even in 64. A size that wrapped to 0 would pass for a small one.
    for (const auto& [vertexCount, setCount] : {std::pair{1u << 28, 1u}, {1u << 31, 1u << 29}, {1u, ~0u}}) {
        vertices.SetVertexCount(vertexCount);
        EXPECT_EQ(vertices.AddVertexData(AttributeType::Color, VertexType::Float4, setCount, tooFew), nullptr);
    }
    // Four bytes for each of 2^30 indices make 2^32, again 0 in 32 bits.
    EXPECT_FALSE(IndexBuffer().Init(1u << 30, tooFew, IndexType::UInt32));
}

TEST_F(BuffersTest, aMeshDrawsFromThemAndChangesWhenUpdated) {
    VertexBuffer vertices;
    vertices.SetVertexCount(4);
    // Added first, so the coordinates lie at offset 0, which the material is given below; the
    // positions start after them at 4 * 8 = 32.
    vertices.AddVertexData(AttributeType::TextureCoordinate, VertexType::Float2, 1, TextureCorners().data());
    vertices.AddVertexData(AttributeType::Position, VertexType::Float3, 1, Corners({0, 0, 10, 10}).data());
    ASSERT_TRUE(vertices.Init(VertexBufferType::Dynamic));
    IndexBuffer indices;
    constexpr uint16_t quad[] = {0, 1, 2, 0, 2, 3};
    ASSERT_TRUE(indices.Init(std::size(quad), quad, IndexType::UInt16));

    MaterialProperty material = MakeMaterial(materials::kTexture, MakeTexture({kRed}));
    material.SetPerVertexAttributeVBuffer<Vector3>(blocks::kPosition, vertices.GetDataOffset(AttributeType::Position),
                                                   0);
    material.SetPerVertexAttributeVBuffer<Vector2>(blocks::kUV, 0, 0);
    const auto draw = [&] {
        const MaterialRenderScopeGL2 scope(Device(), material, &vertices, &indices);
        // With an index buffer bound, the last argument is an offset into it, and null means its
        // start.
        glDrawElements(GL_TRIANGLES, std::size(quad), indices.GetGLType(), nullptr);
    };
    EXPECT_TRUE(engine.Draw(draw).Shows(2, 8, kRed));

    // The new corners go into the buffer's own memory, and UpdateVertexData has to follow for the
    // next draw to use them.
    std::memcpy(vertices.GetData(AttributeType::Position), Corners({20, 0, 30, 10}).data(), 4 * sizeof(Vector3));
    vertices.UpdateVertexData();
    const test::Picture moved = engine.Draw(draw);
    EXPECT_TRUE(moved.Shows(2, 8, kBlack));
    EXPECT_TRUE(moved.Shows(22, 8, kRed));
}

TEST_F(BuffersTest, oneReleasedElsewhereIsDeletedOnTheRenderThread) {
    VertexBuffer buffer;
    ASSERT_TRUE(buffer.Init(VertexBufferType::Static));
    buffer.Bind();
    // The name is read from GL while the buffer is bound, as the binding tells it.
    const GLuint name = gl::GetInteger(GL_ARRAY_BUFFER_BINDING);
    buffer.Unbind();

    // Joining at once makes sure that the release is over before the checks. The name must still
    // exist then, and go only when the render queue runs.
    std::jthread([&] { buffer.Release(); }).join();
    EXPECT_TRUE(glIsBuffer(name));
    engine.RunRenderQueue();
    EXPECT_FALSE(glIsBuffer(name));
}

}
}
