#include "content/IHostInterface.h"

#include "settings/FileObserver.h"

#include <atomic>

namespace morvik::tilano {

namespace {

std::atomic<IHostInterface*> s_host = nullptr;

}

bool IHostInterface::InHostMode(HOST_MODE) {
    return false;
}

void IHostInterface::OnDirty() {}

void IHostInterface::HoldTime() {}

bool IHostInterface::IsFrameExact() const {
    return true;
}

Ref<FileObserver> IHostInterface::GetFileObserver() {
    return nullptr;
}

bool IHostInterface::IsDisabled(const Ref<TransformNode>&, bool) {
    return false;
}

bool IHostInterface::IsDisabled(MaterialProperty&, uint32_t, const Ref<Texture>&) {
    return false;
}

bool IHostInterface::IsOverridden(MaterialProperty&, BlendMode::Enum) {
    return false;
}

bool IHostInterface::IsOverridden(const String&, void*) {
    return false;
}

IHostInterface* GetHostInterface() {
    return s_host;
}

void SetHostInterface(IHostInterface* host) {
    s_host = host;
}

void HoldTime() {
    if (IHostInterface* host = GetHostInterface()) {
        host->HoldTime();
    }
}

bool IsFrameExact() {
    const IHostInterface* host = GetHostInterface();
    return !host || host->IsFrameExact();
}

bool IsHostInMode(HOST_MODE mode) {
    IHostInterface* host = GetHostInterface();
    return host && host->InHostMode(mode);
}

}
