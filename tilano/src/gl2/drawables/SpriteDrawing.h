#pragma once

// What sprites and nine-patches do alike when they set up and play their draws.
namespace morvik::tilano {

class GraphicsDevice;
class MaterialProperty;
class RenderableNode;
class SpriteVertexList;

// A batch is drawn with the material of its first node, and compares no more than texture and colour.
bool CanShareDraw(const RenderableNode& node, const GraphicsDevice& device);

// The material reads the lists when it draws.
void SetVertices(MaterialProperty& material, const SpriteVertexList& vertices);

}
