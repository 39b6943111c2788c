/*
 * Checks the XML wrapper from parsing through element lookup to printing, including text that must
 * survive being rewritten and input that must be refused. A refused text has to leave an empty
 * document and a trace.
 */
#include "content/XmlDocument.h"

#include "testing/LogCapture.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

// A depth of 2 gives "<a><a></a></a>".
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
    // The text starts with a UTF-8 byte order mark, which the parser has to skip.
    ASSERT_TRUE(xml.Parse("\xEF\xBB\xBF<list kind='a&amp;b'>text<!-- note --><one>1 &lt; 2</one><two/></list>"));
    const XmlElement list = xml.Top().Child("list");
    EXPECT_EQ(list.Attribute("kind"), "a&b");
    EXPECT_EQ(list.Children().size(), 2u);
    EXPECT_EQ(list.Child("one").Text(), "1 < 2");
    // Names are case sensitive, and a missing element can be asked for children and attributes
    // without a check in between.
    EXPECT_FALSE(list.Child("One").Child("deeper").Attribute("kind"));
}

TEST(XmlDocument, textInCdataIsLikeAnyOtherAndIsWrittenAgain) {
    struct Case {
        const char* stored;
        const char* text;
    };
    for (const auto& [stored, text] : std::initializer_list<Case>{{"<![CDATA[a < b]]>", "a < b"},
                                                                  {"\n  <![CDATA[a &amp; b]]>\n", "a &amp; b"},
                                                                  {"1 &lt; <![CDATA[<2>]]> &lt; 3", "1 < <2> < 3"},
                                                                  {"<![CDATA[]]>", ""}}) {
        SCOPED_TRACE(stored);
        std::string document = std::string("<list><one>") + stored + "</one><two>2</two></list>";
        // The last round parses what the second one printed, so the text must come through a
        // rewrite unchanged.
        for (const auto use : {XmlDocument::Use::Read, XmlDocument::Use::Rewrite, XmlDocument::Use::Read}) {
            XmlDocument xml;
            ASSERT_TRUE(xml.Parse(document, use));
            EXPECT_EQ(xml.Top().Child("list").Child("one").Text(), text);
            if (use == XmlDocument::Use::Rewrite) {
                // Changes the neighbour alone, so that "one" is printed from what was parsed.
                xml.SetText(xml.Top().Child("list").Child("two"), "3");
                document = xml.Print();
            }
        }
    }
}

TEST(XmlDocument, aBadTextIsTracedAndLeavesNothing) {
    // A tag cut off after a complete element, a character reference beyond the Unicode range, and
    // nesting too deep to accept.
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
