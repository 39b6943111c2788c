#pragma once

#include "highlight/api/IScript.h"

namespace zarvoapi {

// Hears how a generation ended: exactly one call, under the host lock.
class IScriptRenderListener {
public:
    virtual ~IScriptRenderListener() = default;

    virtual void onRenderComplete(std::shared_ptr<IScript> script) = 0;
    virtual void onError(const std::string& message) = 0;
};

}
