/*
 * Registers the material, its configuration and the blocks of the catalog with a class factory,
 * each under a name.
 */
#include "material/MaterialTypes.h"

#include "material/Material.h"
#include "material/blocks/BlockCatalog.h"

namespace morvik::tilano {
namespace {

struct BlockRegistrar {
    template <typename Block>
    void Visit() {
        // Name() is static, so no block is built just to learn it.
        factory.AddType<Block>(Block::Name().Registered());
    }

    IClassFactory& factory;
};

}

void RegisterMaterialTypes(IClassFactory& factory) {
    factory.AddType<Material>(u"Material");
    factory.AddType<MaterialConfig>(u"MaterialConfig");
    BlockRegistrar registrar{factory};
    BlockCatalog<BlockRegistrar>::Visit(registrar);
}

}
