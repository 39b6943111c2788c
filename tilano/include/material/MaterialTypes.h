#pragma once

namespace morvik {
class IClassFactory;
}

namespace morvik::tilano {

// Registers Material, MaterialConfig and every class of block.
void RegisterMaterialTypes(IClassFactory& factory);

}
