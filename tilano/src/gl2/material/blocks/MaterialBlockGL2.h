#pragma once

#include "gl2/material/blocks/BlockWriterGL2.h"
#include "material/graph/MaterialBlockT.h"

namespace morvik::tilano {

// The GLES2 side of a block. It is called only for variants that use the block, and on the render thread.
class IMaterialBlockImplGL2 : public IMaterialBlockImpl {
public:
    // Once for each variant.
    virtual void BuildShader(BlockWriterGL2& out) const = 0;

    // Before each draw, with the program current, if the block asks for it.
    virtual bool NeedsConfigShaderNotifications() const = 0;
    virtual void ConfigureShader(const std::byte* instance, MaterialBlock::Config& record,
                                 ShaderProgramGL2& program) const = 0;

protected:
    ~IMaterialBlockImplGL2() = default;
};

// A block's GLES2 code is one or two free functions, found by the type of the block.
template <typename Block>
concept WritesGLSL = requires(const Block& block, BlockWriterGL2& out) { WriteGLSL(block, out); };

template <typename Block>
concept BindsToProgram = requires(const Block& block, const std::byte* instance, VariableConfigGL2& record,
                                  ShaderProgramGL2& program) { BindToProgram(block, instance, record, program); };

// The GLES2 class of any neutral block. It has the neutral name with "GL2" in it, and is saved as the neutral class.
template <WritesGLSL Neutral>
class MaterialBlockGL2 final : public MaterialBlockT<MaterialBlockGL2<Neutral>, Neutral>, public IMaterialBlockImplGL2 {
    using Record = std::conditional_t<BindsToProgram<Neutral>, VariableConfigGL2, BlockConfigGL2>;

public:
    static constexpr std::string_view kClassSuffix = "GL2";

    const IMaterialBlockImpl* GetImpl() const override { return this; }

    size_t SizeOfConfig() const override { return sizeof(Record); }
    void ConfigCtor(std::byte* config, uint32_t key) const override { new (this->ConfigPlace(config)) Record(key); }
    void EmitConfig(MemoryTracer* tracer, const std::byte* config) const override {
        for (const String& lValue : static_cast<const Record&>(this->GetConfig(config)).lValues) {
            tracer->EmitAllocation(lValue.size() * sizeof(char16_t), MemoryType::Material);
        }
    }

    void BuildShader(BlockWriterGL2& out) const override { WriteGLSL(static_cast<const Neutral&>(*this), out); }

    bool NeedsConfigShaderNotifications() const override { return BindsToProgram<Neutral>; }
    void ConfigureShader(const std::byte* instance, MaterialBlock::Config& record,
                         ShaderProgramGL2& program) const override {
        if constexpr (BindsToProgram<Neutral>) {
            BindToProgram(static_cast<const Neutral&>(*this), instance, static_cast<Record&>(record), program);
        }
    }
};

}
