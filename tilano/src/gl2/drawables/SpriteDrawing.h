#pragma once

// What sprites and nine-patches do alike when they set up and play their draws.
namespace morvik::tilano {

class GraphicsDevice;
class GraphicsDeviceGL2;
class MaterialProperty;
class RenderableNode;
class SpriteBatcher;
class SpriteVertexList;
struct DrawParams;

// Leaves a draw batched only if it looks the same so, and gives the material the matrix that goes with that.
void SetUpBatching(RenderableNode& node, const GraphicsDevice& device, DrawParams& params);

// For a batched draw. What is drawn through another camera is flushed first.
SpriteBatcher& OpenSpriteBatch(GraphicsDeviceGL2& device, const DrawParams& params);

// The material reads the lists when it draws. A wipe's mask lies over the `shape`.
void SetVertices(MaterialProperty& material, const SpriteVertexList& vertices, const SpriteVertexList& shape);

}
