#pragma once

#include "content/AssetFile.h"
#include "testing/TemporaryFolder.h"

namespace morvik::test {

// An application's package, which a test fills with Write, and the Java objects that stand for it. Starts the JVM.
struct JavaPackage : TemporaryFolder {
    JavaPackage();

    tilano::ContextObject context;
    tilano::AssetManagerObject assets;
};

}
