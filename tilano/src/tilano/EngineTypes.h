#pragma once

namespace morvik {
class IClassFactory;
}

namespace morvik::tilano {

// Registers every class that content may name, or that a graphics back end may replace, in its neutral form.
void RegisterEngineTypes(IClassFactory& factory);

}
