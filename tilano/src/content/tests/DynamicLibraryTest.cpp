/*
 * Tests loading of shared libraries against a real test plug-in. The version check must refuse
 * another major version or a newer plug-in, and must fail once the plug-in is unloaded. Only the
 * GLES driver may be replaced by another library when it is missing.
 */
#include "content/DynamicLibrary.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

TEST(DynamicLibrary, acceptsPlugInsOfOurMajorVersionThatAreNoNewerThanWeAre) {
    using Version = std::array<int, 3>;
    DynamicLibrary plugIn;
    ASSERT_TRUE(plugIn.Load(u"testplugin"));
    // Refers to a variable inside the plug-in, so that each case can change what VersionCheck
    // finds. It dangles after Unload.
    auto& claimed = *static_cast<Version*>(plugIn.GetFunctionAddress("claimedVersion"));
    for (const auto& [version, accepted] : std::initializer_list<std::pair<Version, bool>>{{{1, 2213, 1}, true},
                                                                                           {{1, 2000, 0}, true},
                                                                                           {{1, 2214, 1}, false},
                                                                                           {{1, 0, 2}, false},
                                                                                           {{2, 0, 0}, false}}) {
        claimed = version;
        EXPECT_EQ(plugIn.VersionCheck(), accepted) << testing::PrintToString(version);
    }
    plugIn.Unload();
    EXPECT_FALSE(plugIn.VersionCheck());
}

TEST(DynamicLibrary, onlyAMissingGlesDriverHasAFallback) {
    DynamicLibrary library;
    EXPECT_FALSE(library.Load(u"tilanoNetwork"));
    // Every process has malloc, so a lookup that was not tied to a loaded library would find it.
    EXPECT_EQ(library.GetFunctionAddress("malloc"), nullptr);
    EXPECT_TRUE(library.Load(u"GLESv2_absent"));
    EXPECT_NE(library.GetFunctionAddress("glClear"), nullptr);
}

}
}
