#pragma once

#include "content/Library.h"
#include "gl2/material/ShaderProgramGL2.h"

namespace morvik::tilano {

// The programs of the device's context, by the id of their sources. It is what the shader cache file holds.
// Render thread.
class ShaderLibrary final : public Library<ShaderProgramGL2> {
public:
    ShaderLibrary() : Library("ShaderLibrary") {}
    ~ShaderLibrary() override;

    static ShaderLibrary& Instance();
    // The next Instance() is an empty one.
    static void Release();

    // Preparing a program compiles it.
    bool Add(const Ref<ShaderProgramGL2>& program, bool prepare) override;
    void Remove(const uint32_t& id) override;
    void Clear() override;

    // Leaves out the programs that have no binary.
    bool Save(Serializer& out) override;

    // Whether it differs from the cache file.
    bool IsDirty() const { return m_dirty; }
    void ClearDirty() { m_dirty = false; }

protected:
    bool PrepareEntry(ShaderProgramGL2& program) override { return program.Init(); }

private:
    void OnShaderChanged(const Binary&) { m_dirty = true; }

    static inline ShaderLibrary* m_pInstance = nullptr;

    bool m_dirty = false;
};

}
