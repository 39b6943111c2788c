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

// A batch is drawn with the material and the depth of its first node, and compares no more than texture, colour and
// camera.
bool CanShareDraw(const RenderableNode& node, const GraphicsDevice& device);

// For the draw of a node that can. What is drawn through another camera is flushed first.
SpriteBatcher& OpenSpriteBatch(GraphicsDeviceGL2& device, const DrawParams& params);

// The material reads the lists when it draws. A wipe's mask lies over the `shape`.
void SetVertices(MaterialProperty& material, const SpriteVertexList& vertices, const SpriteVertexList& shape);

}
