#include "content/XmlDocument.h"

#include "testing/LogCapture.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

std::string Nested(int depth) {
    std::string opening;
    std::string closing;
    for (int level = 0; level < depth; ++level) {
        opening += "<a>";
        closing += "</a>";
    }
    return opening + closing;
}

TEST(XmlDocument, offersElementsButNotTheTextAndCommentsBetweenThem) {
    XmlDocument xml;
    ASSERT_TRUE(xml.Parse("\xEF\xBB\xBF<list kind='a&amp;b'>text<!-- note --><one>1 &lt; 2</one><two/></list>"));
    const XmlElement list = xml.Top().Child("list");
    EXPECT_EQ(list.Attribute("kind"), "a&b");
    EXPECT_EQ(list.Children().size(), 2u);
    EXPECT_EQ(list.Child("one").Text(), "1 < 2");
    EXPECT_FALSE(list.Child("One").Child("deeper").Attribute("kind"));
}

TEST(XmlDocument, aBadTextIsTracedAndLeavesNothing) {
    for (const std::string& text : {std::string("<ok/><a x=\"1"), std::string("<a>&#xFFFFFFF;</a>"), Nested(200'000)}) {
        const test::LogCapture log;
        XmlDocument xml;
        EXPECT_FALSE(xml.Parse(text));
        EXPECT_TRUE(xml.Top().Children().empty());
        EXPECT_TRUE(log.Contains("Not well formed XML"));
    }
    EXPECT_TRUE(XmlDocument().Parse(Nested(100)));
}

}
}
