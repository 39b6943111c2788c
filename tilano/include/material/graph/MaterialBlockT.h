#pragma once

#include "core/registry/ClassFactory.h"
#include "material/graph/MaterialBlock.h"

#include <memory>
#include <string_view>

namespace morvik::tilano {

// The numbers of components of these types, as the digits that end the name of a family.
template <typename... T>
inline constexpr char kSizeDigits[] = {static_cast<char>('0' + kComponentCount<T>)..., '\0'};

// The name of a block class: "MaterialBlock_", the family, and for a template its value type in angle brackets.
// A back end's class has a suffix before the brackets.
struct BlockClassName {
    std::string_view family;
    std::string_view typeWord = {};
    std::string_view typeParameter = "T";
    std::string_view digits = {};

    // What the class registry and stored materials know the class by.
    String Registered() const { return Join(Pieces({}, typeWord)); }

    constexpr uint32_t Hash(std::string_view suffix = {}) const {
        NameHasher hasher;
        for (const std::string_view piece : Pieces(suffix, typeWord)) {
            for (const char letter : piece) {
                hasher.Add(letter);
            }
        }
        return hasher.Value();
    }

    // The same for all instances of a template.
    String Shown(std::string_view suffix) const { return Join(Pieces(suffix, typeParameter)); }

private:
    using PieceList = std::array<std::string_view, 7>;

    constexpr PieceList Pieces(std::string_view suffix, std::string_view argument) const {
        if (typeWord.empty()) {
            return {"MaterialBlock_", family, digits, suffix};
        }
        return {"MaterialBlock_", family, digits, suffix, "<", argument, ">"};
    }

    static String Join(const PieceList& pieces);
};

// Gives a block class its identity and its copying. `Block` has a static constexpr Name() and can be assigned to.
template <typename Block, typename Base = MaterialBlock>
class MaterialBlockT : public Base {
public:
    static constexpr uint32_t s_ClassNameHash = Block::Name().Hash(Block::kClassSuffix);
    static constexpr std::string_view kClassSuffix = {};

    // A named block of the class that is registered for this one: the back end's, once there is one.
    static Ref<Block> CreateInstance(const String& name) {
        Ref<Block> block = ClassFactory::Instance().Create<Block>(s_ClassNameHash);
        block->SetName(name);
        return block;
    }

    uint32_t GetType() const override { return s_ClassNameHash; }
    uint32_t GetSerializeType() const override {
        constexpr uint32_t neutralHash = Block::Name().Hash();
        return neutralHash;
    }
    bool IsType(uint32_t classHash) const override { return classHash == s_ClassNameHash || Base::IsType(classHash); }
    String ClassName() const override { return Block::Name().Shown(Block::kClassSuffix); }

    MaterialBlock* Clone() const override { return CopyTo(new Block); }
    MaterialBlock* Clone(void* memory) const override { return memory ? CopyTo(::new (memory) Block) : nullptr; }
    size_t SizeOf() const override { return sizeof(Block); }

private:
    Block* CopyTo(Block* copy) const {
        static_assert(alignof(Block) <= MaterialBlock::kRecordAlignment);
        *copy = static_cast<const Block&>(*this);
        return copy;
    }
};

// The base of a block for which each node keeps one `Instance`, which it finds by the block's id.
template <typename Instance>
class MaterialBlockWithInstance : public MaterialBlock {
public:
    // The block's value within a node's instance bytes.
    Instance* GetProperty(std::byte* instance) const {
        static_assert(alignof(Instance) <= kRecordAlignment);
        return std::launder(static_cast<Instance*>(InstancePlace(instance)));
    }
    const Instance* GetProperty(const std::byte* instance) const {
        return GetProperty(const_cast<std::byte*>(instance));
    }

    bool HasInstance() const override { return true; }
    bool IsIndexed() const override { return true; }
    size_t SizeOfInstance() const override { return sizeof(Instance); }

    void InstanceCtor(std::byte* instance) const override { new (InstancePlace(instance)) Instance(StartInstance()); }
    void InstanceDtor(std::byte* instance) const override { std::destroy_at(GetProperty(instance)); }
    void CloneInstance(std::byte* unconstructed, const std::byte* source) const override {
        new (InstancePlace(unconstructed)) Instance(*GetProperty(source));
    }
    void CopyInstance(std::byte* target, const std::byte* source) const override {
        *GetProperty(target) = *GetProperty(source);
    }
    bool CompareInstance(const std::byte* a, const std::byte* b) const override {
        return *GetProperty(a) == *GetProperty(b);
    }

protected:
    virtual Instance StartInstance() const { return MaterialStartValue<Instance>(); }
};

}
