/*
 * Holds the linked programs and notes when they drift from the cache file. A program is listened
 * to from the moment it is added, and a change of its binary marks the library dirty. The
 * connection points at this object, so Remove and Clear cut it before the program leaves.
 */
#include "gl2/material/ShaderLibrary.h"

#include <utility>

namespace morvik::tilano {

// Called here because the base destructor could no longer reach this override.
ShaderLibrary::~ShaderLibrary() {
    Clear();
}

ShaderLibrary& ShaderLibrary::Instance() {
    if (!m_pInstance) {
        m_pInstance = new ShaderLibrary;
    }
    return *m_pInstance;
}

void ShaderLibrary::Release() {
    delete std::exchange(m_pInstance, nullptr);
}

bool ShaderLibrary::Add(const Ref<ShaderProgramGL2>& program, bool prepare) {
    if (!Library::Add(program, prepare)) {
        return false;
    }
    // Connected only after the base has prepared the program, so compiling it does not reach the
    // handler; IsRestored then tells whether its binary is new to the cache.
    program->CompiledShader.GetOnChange().connect(this, &ShaderLibrary::OnShaderChanged);
    m_dirty = m_dirty || !program->IsRestored();
    return true;
}

void ShaderLibrary::Remove(const uint32_t& id) {
    if (const Ref<ShaderProgramGL2> program = FindRef(id)) {
        program->CompiledShader.GetOnChange().disconnect(this, &ShaderLibrary::OnShaderChanged);
        m_dirty = true;
    }
    Library::Remove(id);
}

void ShaderLibrary::Clear() {
    const AutoMutex lock(GetLock());
    for (const Ref<ShaderProgramGL2>& program : GetCollection()) {
        program->CompiledShader.GetOnChange().disconnect(this, &ShaderLibrary::OnShaderChanged);
    }
    Library::Clear();
}

bool ShaderLibrary::Save(Serializer& out) {
    const AutoMutex lock(GetLock());
    // A program without a binary counts as saved, which keeps all_of going; the first real failure
    // ends the writing. The dirty flag is left to the caller.
    const auto save = [&](const Ref<ShaderProgramGL2>& program) {
        return program->CompiledShader.Value().empty() || program->Save(out);
    };
    return out.WriteElement(GetType(), [&] { return std::ranges::all_of(GetCollection(), save); });
}

}
