#include "content/Engine.h"

namespace morvik::tilano {

bool Graphics::Initialize(bool /*nullGraphics*/) {
    return true;
}

}
