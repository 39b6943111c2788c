#pragma once

#include "gl2/material/ShaderProgramGL2.h"
#include "material/MaterialConfig.h"

namespace morvik::tilano {

// A shader variant and its program, which MaterialGL2 builds at the variant's first draw.
class MaterialConfigGL2 final : public MaterialConfig {
public:
    void Emit(MemoryTracer* tracer) override {
        MaterialConfig::Emit(tracer);
        tracer->EmitAllocation(sizeof m_program, MemoryType::Material);
    }

private:
    friend class MaterialGL2;

    Ref<ShaderProgramGL2> m_program;
};

}
