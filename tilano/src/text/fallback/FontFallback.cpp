/*
 * Holds one shared instance, created on first use and never destroyed.
 */
#include "text/fallback/FontFallback.h"

namespace morvik::tilano {

FontFallback& FontFallback::Instance() {
    static FontFallback& instance = *new FontFallback;
    return instance;
}

}
