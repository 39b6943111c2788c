#pragma once

// The graph of a material as content files hold it: the blocks, each after those that feed it and each with the peers
// of its inputs, and then the peers of the two roots. Blocks and ports are named by their ids.

namespace morvik::tilano {

class Deserializer;
class Material;
class Serializer;

// The material is initialised.
bool SaveGraph(const Material& material, Serializer& out);

// Connects the roots to the blocks that were read. A block that is of an unknown class or cannot be read is left out,
// which matters only if another names it. False comes with a trace.
bool LoadGraph(Material& material, Deserializer& in);

}
