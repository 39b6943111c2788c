/*
 * Names blocks Op0, Op1 and so on; the counter is atomic, so concurrent callers get different
 * names.
 */
#include "material/graph/MaterialBlockExpression.h"

#include <atomic>

namespace morvik::tilano {

String MaterialBlockExpressionBlockNameGenerator::MakeName() {
    static std::atomic<int> nameIndex = 0;
    return Format(u"Op%d", nameIndex++);
}

}
