#pragma once

#include "core/memory/Ref.h"
#include "core/text/NameHash.h"
#include "core/text/StringEncoded.h"
#include "scene/NodeVisitor.h"

// Opens the body of a node class, and gives it its name, its type tests, Clone and Accept:
//
//     class Light : public TransformNode {
//         MORVIK_NODE(Light, TransformNode)
//     public:
//         Light() { RegisterProperties(); }
//         RealAnimatedProperty Intensity{1};
//     private:
//         void RegisterProperties() { m_properties.Register("Intensity", &Intensity); }
//     };
//
// Each constructor registers the properties of its own class only. A clone is a new node that is given the values of
// all registered properties. A class with further state to copy declares a protected `CopyFrom(const Light&)`, which
// first calls that of its base.
#define MORVIK_NODE(Self, Base)                  \
public:                                          \
    uint32_t GetSerializeType() const override { \
        return s_ClassNameHash;                  \
    }                                            \
    MORVIK_NODE_VARIANT(Self, Base)

// The same for a back end's subclass, which files know by the name of its base.
#define MORVIK_NODE_VARIANT(Self, Base)                                    \
public:                                                                    \
    static constexpr uint32_t s_ClassNameHash = ::morvik::NameHash(#Self); \
    static constexpr bool StaticIsType(uint32_t type) {                    \
        return type == s_ClassNameHash || Base::StaticIsType(type);        \
    }                                                                      \
    bool IsType(uint32_t type) const override {                            \
        return StaticIsType(type);                                         \
    }                                                                      \
    uint32_t GetType() const override {                                    \
        return s_ClassNameHash;                                            \
    }                                                                      \
    ::morvik::String GetClassName() const override {                       \
        return u"" #Self;                                                  \
    }                                                                      \
    size_t GetClassSize() const override {                                 \
        return sizeof(Self);                                               \
    }                                                                      \
    ::morvik::Ref<::morvik::tilano::Node> Clone() const override {         \
        auto clone = ::morvik::MakeRef<Self>();                            \
        clone->CopyFrom(*this);                                            \
        return clone;                                                      \
    }                                                                      \
                                                                           \
private:                                                                   \
    void ApplyVisitor(::morvik::tilano::NodeVisitor& visitor) override {   \
        visitor.Apply(this);                                               \
    }
