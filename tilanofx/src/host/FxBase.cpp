#include "host/FxBase.h"

#include "core/diagnostics/Trace.h"
#include "host/FxHost.h"
#include "host/TypeIds.h"
#include "host/ids/NativeWeakIdTable.h"

namespace morvik::fx {

// Here and no earlier, since the destructors of subclasses may still post calls.
FxBase::~FxBase() {
    m_onEnd(*this);
    FxHost::Instance().CancelOperations(this);
}

Ref<FxBase> FxBase::GetObjectFromId(const NativeWeakId& id) {
    Ref<FxBase> object = GetNativeWeakIdTable().Get<FxBase>(id);
    if (!object) {
        Debug::Trace(TraceLevel::Debug, "%s (%d) %s invalid weakid\n", __PRETTY_FUNCTION__, __LINE__, id.ToString());
    }
    return object;
}

const Guid& FxBase::GetTypeIdStatic() {
    return typeids::kFxBase;
}

}
