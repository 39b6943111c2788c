/*
 * Joins the pieces of a block's class name in order, with nothing between them.
 */
#include "material/graph/MaterialBlockT.h"

namespace morvik::tilano {

String BlockClassName::Join(const PieceList& pieces) {
    String name;
    for (const std::string_view piece : pieces) {
        name += piece;
    }
    return name;
}

}
