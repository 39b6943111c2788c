#include "tilano/EngineTypes.h"

#include "core/registry/ClassFactory.h"

#include <gtest/gtest.h>

#include <memory>
#include <set>

namespace morvik::tilano {
namespace {

struct NameCollector : IClassFactory {
    bool AddType(ClassContainer* container) override {
        return hashes.insert(std::unique_ptr<ClassContainer>(container)->GetHash()).second;
    }

    std::set<uint32_t> hashes;
};

// A class that is not registered is skipped, without a word, in every file that names it.
TEST(EngineTypes, areAllRegistered) {
    NameCollector collector;
    RegisterEngineTypes(collector);
    EXPECT_EQ(collector.hashes.size(), 178u);
}

}
}
