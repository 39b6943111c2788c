#pragma once

#include "core/memory/Ref.h"
#include "core/memory/Referenced.h"
#include "core/text/NameHash.h"
#include "scene/properties/PropertyList.h"

// Opens the body of an effect class, as MORVIK_NODE does for a node (see NodeType.h, also for CopyFrom).
#define MORVIK_EFFECT(Self, Base)                                    \
public:                                                              \
    ::morvik::Ref<::morvik::tilano::Effect> Clone() const override { \
        auto clone = ::morvik::MakeRef<Self>();                      \
        clone->CopyFrom(*this);                                      \
        return clone;                                                \
    }                                                                \
    MORVIK_ABSTRACT_EFFECT(Self, Base)

#define MORVIK_ABSTRACT_EFFECT(Self, Base)                                 \
public:                                                                    \
    static constexpr uint32_t s_ClassNameHash = ::morvik::NameHash(#Self); \
    bool IsType(uint32_t type) const override {                            \
        return type == s_ClassNameHash || Base::IsType(type);              \
    }                                                                      \
    uint32_t GetType() const override {                                    \
        return s_ClassNameHash;                                            \
    }                                                                      \
    size_t GetTypeSize() const override {                                  \
        return sizeof(Self);                                               \
    }                                                                      \
                                                                           \
private:

namespace morvik::tilano {

class EffectResource;
class GraphicsDevice;
class MaterialProperty;
class TransformNode;

// Changes how a node, or everything under a timeline, is coloured or masked. Used with its node.
class Effect : public Referenced, public ITraceable {
public:
    static constexpr uint32_t s_ClassNameHash = NameHash("Effect");

    virtual bool IsType(uint32_t type) const { return type == s_ClassNameHash; }
    virtual uint32_t GetType() const { return s_ClassNameHash; }
    virtual size_t GetTypeSize() const { return sizeof(Effect); }
    virtual uint32_t GetResourceType() const { return NameHash("EffectResource"); }

    // A clone has the properties, but no node, and initialises itself anew.
    virtual Ref<Effect> Clone() const;

    // The node is borrowed, and may be null.
    void SetNode(TransformNode* node) { m_node = node; }
    TransformNode* GetNode() const { return m_node; }

    // The first Update calls Init.
    virtual bool Init(GraphicsDevice& device);
    virtual void Update(GraphicsDevice& device, RealFloat dt, RealFloat frame, bool synchronous);

    virtual void PreRender(GraphicsDevice& /*device*/) {}
    virtual void PostRender(GraphicsDevice& /*device*/) {}

    // Writes the effect into the material that a node is about to draw with.
    virtual void UpdateMaterialProperty(MaterialProperty& /*material*/) {}
    // The same for a node that draws without the material system.
    virtual void UpdateMaterialProperty(TransformNode* /*node*/) {}

    // Whether what is behind its node may show through, even if the node is opaque without the effect.
    virtual bool NeedsBlending() const { return false; }

    // A timeline calls these around its children, so that the effect can reach them through the device.
    virtual void Push(GraphicsDevice& /*device*/) {}
    virtual void Pop(GraphicsDevice& /*device*/) {}

    bool Save(Serializer& out);
    bool Load(Deserializer& in);
    void Emit(MemoryTracer* tracer) override;

protected:
    void CopyFrom(const Effect& other) { m_properties.CopyValues(other.m_properties); }

    // `resource` is null unless the device has one of the effect's resource type.
    virtual bool InternalInit(EffectResource* /*resource*/) { return true; }
    // Follows the loading of the properties.
    virtual bool InternalLoad() { return true; }
    virtual void InternalUpdate(GraphicsDevice& /*device*/, RealFloat /*dt*/, RealFloat /*frame*/,
                                bool /*synchronous*/) {}

    PropertyList m_properties;

private:
    TransformNode* m_node = nullptr;
    bool m_initialized = false;
};

class EffectVisitor {
public:
    virtual ~EffectVisitor() = default;

    virtual void Visit(Effect* effect) = 0;
};

}
