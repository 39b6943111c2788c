#pragma once

namespace morvik {
class IClassFactory;
}

namespace morvik::tilano {

// Registers the GLES2 classes of Material, MaterialConfig and the blocks, under the names of the neutral ones.
void RegisterMaterialTypesGL2(IClassFactory& factory);

}
