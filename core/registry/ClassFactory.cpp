#include "core/registry/ClassFactory.h"

namespace morvik {

ClassFactory* ClassFactory::m_pInstance = nullptr;

ClassFactory& ClassFactory::Instance() {
    if (!m_pInstance) {
        m_pInstance = new ClassFactory;
    }
    return *m_pInstance;
}

void ClassFactory::Release() {
    delete std::exchange(m_pInstance, nullptr);
}

bool ClassFactory::AddType(ClassContainer* container) {
    if (!container) {
        return false;
    }
    m_containers.RemoveIf([&](const auto& earlier) { return earlier->GetHash() == container->GetHash(); });
    return m_containers.push_back(ScopedPointer<ClassContainer>(container));
}

Referenced* ClassFactory::Create(uint32_t hash) const {
    const ClassContainer* container = Find(hash);
    return container ? container->Create() : nullptr;
}

String ClassFactory::GetRegisteredClassName(uint32_t hash) const {
    const ClassContainer* container = Find(hash);
    return container ? container->GetName() : String::Empty();
}

uint32_t ClassFactory::GetRegisteredTypeByName(TextView name) const {
    const ClassContainer* container = Find(name.Hash());
    return container && container->GetName() == name ? container->GetHash() : unknownType;
}

const ClassContainer* ClassFactory::Find(uint32_t hash) const {
    for (const auto& container : m_containers) {
        if (container->GetHash() == hash) {
            return container.get();
        }
    }
    return nullptr;
}

}
