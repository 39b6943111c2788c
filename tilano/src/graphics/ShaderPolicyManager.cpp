/*
 * Keeps one shared policy manager, created on first use under a mutex, and tells whether the
 * material system is enabled.
 */
#include "graphics/ShaderPolicyManager.h"

#include "core/registry/ClassFactory.h"
#include "core/threads/Mutex.h"
#include "settings/PropertyManager.h"

namespace morvik::tilano {
namespace {

struct Singleton {
    Mutex mutex;
    Ref<ShaderPolicyManager> manager;
};

Singleton& GetSingleton() {
    // Never deleted, so the mutex can still be locked while other statics are being destroyed at
    // exit.
    static Singleton& singleton = *new Singleton;
    return singleton;
}

}

ShaderPolicyManager::ShaderPolicyManager()
    : m_policies{MakeRef<ShaderPolicy>(), MakeRef<ShaderPolicy>(), MakeRef<ShaderPolicy>()} {}

ShaderPolicyManager& ShaderPolicyManager::Instance() {
    auto& [mutex, manager] = GetSingleton();
    const AutoMutex lock(mutex);
    if (!manager) {
        manager = ClassFactory::Instance().Create<ShaderPolicyManager>(NameHash("ShaderPolicyManager"));
    }
    // The lock ends here, so the reference is good only while something holds the manager;
    // ReleaseInstance drops the shared hold, and the next call creates a new one.
    return *manager;
}

void ShaderPolicyManager::ReleaseInstance() {
    auto& [mutex, manager] = GetSingleton();
    const AutoMutex lock(mutex);
    manager.reset();
}

bool ShaderPolicyManager::IsMaterialSystemEnabled() {
    return PropertyManager::GetPropertyManager()->GetProperty(PropertyManager::ENABLE_MATERIAL,
                                                              PropertyManager::DefaultEnableMaterialSystem);
}

}
