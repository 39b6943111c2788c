/*
 * Provides one shared empty layout, detached from its reference so that it is never destroyed.
 */
#include "text/glyphs/ListGlyphLayout.h"

namespace morvik::tilano {

const ListGlyphLayout& ListGlyphLayout::Empty() {
    static const ListGlyphLayout* const empty = MakeRef<ListGlyphLayout>().Detach();
    return *empty;
}

}
