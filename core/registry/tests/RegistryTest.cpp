#include "core/registry/ClassFactory.h"
#include "core/registry/Guid.h"

#include <gtest/gtest.h>

namespace morvik {
namespace {

struct Shape : Referenced {};
struct DrawnShape : Shape {};
struct Sound : Referenced {};

TEST(ClassFactory, makesTheClassRegisteredLastUnderAName) {
    ClassFactory factory;
    factory.AddType<Shape>(u"Shape");
    factory.AddType<Sound>(u"Sound");
    factory.AddType<DrawnShape>(u"Shape");
    EXPECT_NE(factory.Create<DrawnShape>(NameHash("Shape")), nullptr);
    EXPECT_NE(factory.Create<Sound>(factory.GetRegisteredTypeByName(u"Sound")), nullptr);
    EXPECT_EQ(factory.GetRegisteredClassName(NameHash("Shape")), u"Shape");
}

TEST(ClassFactory, makesNothingOfUnknownNamesOrWrongClasses) {
    ClassFactory factory;
    EXPECT_FALSE(factory.AddType(nullptr));
    factory.AddType<Shape>(u"ab");
    EXPECT_EQ(factory.Create<Sound>(NameHash("ab")), nullptr);

    static_assert(NameHash("bA") == NameHash("ab"));
    const uint32_t unknown = factory.GetRegisteredTypeByName(u"bA");
    EXPECT_EQ(unknown, NameHash("BogusClassThatWeWontEverBuild"));
    EXPECT_EQ(factory.Create(unknown), nullptr);
    EXPECT_TRUE(factory.GetRegisteredClassName(unknown).IsEmpty());
}

TEST(ClassFactory, startsEmptyAfterRelease) {
    ClassFactory::Instance().AddType<Shape>(u"Shape");
    EXPECT_NE(ClassFactory::Instance().Create<Shape>(NameHash("Shape")), nullptr);
    ClassFactory::Release();
    EXPECT_EQ(ClassFactory::Instance().Create<Shape>(NameHash("Shape")), nullptr);
}

TEST(Guid, readsAsMuchAsHasTheRightForm) {
    struct Case {
        const char* text;
        std::array<uint16_t, 8> words;
    };
    for (const auto& [text, words] :
         std::initializer_list<Case>{{"{00010002-0003-0004-0005-000600070008}", {8, 7, 6, 5, 4, 3, 2, 1}},
                                     {"{ABCDef01-0003x0004-0005-000600070008}", {0, 0, 0, 0, 0, 3, 0xef01, 0xabcd}},
                                     {"00010002-0003-0004-0005-000600070008", {}},
                                     {"", {}}}) {
        EXPECT_EQ(Guid(text).words, words) << text;
    }
}

TEST(Guid, printsWhatItReads) {
    EXPECT_EQ(Guid("{0001ABCD-0003-0004-0005-000600070008}").ToString(), u"{0001abcd-0003-0004-0005-000600070008}");
    const Guid fresh = Guid::GenerateNew();
    EXPECT_EQ(Guid(fresh.ToString()), fresh);
    EXPECT_NE(fresh, Guid::Null());
    EXPECT_NE(fresh, Guid::GenerateNew());
}

}
}
