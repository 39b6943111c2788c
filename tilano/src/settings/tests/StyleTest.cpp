/*
 * Parses style sheets from strings, inserts them into a StyleSelector and reads single rules back
 * as typed values. A rule is sought in the style, then in what it inherited, then in the default
 * style. Value turns a failed read into nullopt, which lets the tests tell a malformed or unknown
 * rule from one answered by the default.
 */
#include "settings/StyleSelector.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

class StyleTest : public testing::Test {
protected:
    void Insert(std::string_view document) {
        const auto sheet = MakeRef<StyleSheet>();
        ASSERT_TRUE(sheet->ParseContent(document));
        selector.InsertStyleSheet(sheet);
    }

    template <typename T>
    std::optional<T> Value(std::string_view style, uint32_t rule) {
        T value{};
        return selector.Select(NameHash(style))->GetValue(rule, value) ? std::optional(value) : std::nullopt;
    }

    StyleSelector selector;
};

TEST_F(StyleTest, aRuleComesFromTheStyleItsAncestorsOrTheDefault) {
    // The first of two equal keys wins, and 0x20 is read as hexadecimal, so the size is 32. Orphan
    // names a parent that is defined only after it and therefore inherits nothing.
    Insert(R"(<resources version="0x1" project="Demo">
                <text name="Body"><textSize>0x20</textSize><textSize>9</textSize><bold>true</bold></text>
                <coloroverlay name="Title" parent="Body"><textColor>#00FF80</textColor></coloroverlay>
                <text name="Orphan" parent="Later"/><text/><text name="Later"><bold>true</bold></text>
              </resources>)");
    // Channels are divided by 256: 0xFF gives 255 / 256 and 0x80 gives 128 / 256 = 0.5. Alpha is 1
    // when the text has none.
    EXPECT_EQ(Value<Color>("Title", StyleHashValue::TextColor), (Color{0, 255.0f / 256, 0.5f, 1}));
    EXPECT_EQ(Value<int>("Title", StyleHashValue::TextSize), 32);
    EXPECT_EQ(Value<float>("Title", StyleHashValue::ShadowDx), -1);
    EXPECT_EQ(Value<bool>("Orphan", StyleHashValue::Bold), false);
    // An unknown style still yields the default's 64, while an unknown rule, as in the next check,
    // has no value even there.
    EXPECT_EQ(Value<int>("Unknown", StyleHashValue::TextSize), 64);
    EXPECT_EQ(Value<int>("Title", NameHash("unknown")), std::nullopt);

    List<Ref<Style>> overlays;
    ASSERT_TRUE(selector.GetStyles(overlays, Style::Type::ColorOverlay));
    EXPECT_EQ(overlays, List<Ref<Style>>{selector.Select(NameHash("Title"))});
    EXPECT_EQ(selector.GetInfo().project, u"Demo");
}

TEST_F(StyleTest, withoutAVersionKeysAreAttributes) {
    // Without a version only the item element with its name attribute is read. The bold element is
    // skipped, which leaves the default false.
    Insert(R"(<resources><style name="Body"><item name="textSize">12.5</item><bold>true</bold></style></resources>)");
    EXPECT_EQ(Value<float>("Body", StyleHashValue::TextSize), 12.5f);
    EXPECT_EQ(Value<bool>("Body", StyleHashValue::Bold), false);
    EXPECT_EQ(selector.Select(NameHash("Body"))->GetType(), Style::Type::Text);
}

TEST_F(StyleTest, aTextOfTheWrongFormIsNoValue) {
    // Both keys are present but malformed: "True" has a capital and the colour only three digits.
    // Such a rule gives no value and does not fall back to the default as a missing one would.
    Insert(R"(<resources version="1"><text name="Bad"><bold>True</bold><color>#FFF</color></text></resources>)");
    EXPECT_EQ(Value<bool>("Bad", StyleHashValue::Bold), std::nullopt);
    EXPECT_EQ(Value<Color>("Bad", StyleHashValue::Color), std::nullopt);
}

TEST_F(StyleTest, aLaterSheetReplacesAStyleButNotWhatItsHeirsInherited) {
    Insert(R"(<resources version="1"><text name="A"><textSize>1</textSize></text><text name="B" parent="A"/>
              </resources>)");
    Insert(R"(<resources version="1"><text name="A"><textSize>2</textSize></text></resources>)");
    EXPECT_EQ(Value<int>("A", StyleHashValue::TextSize), 2);
    // B took over A's size when the first sheet was parsed, so replacing A later does not reach
    // it.
    EXPECT_EQ(Value<int>("B", StyleHashValue::TextSize), 1);
}

TEST(StyleSheet, refusesWhatIsNoSheet) {
    EXPECT_FALSE(MakeRef<StyleSheet>()->ParseContent("<layout/>"));
    // Refused because the resources element is never closed.
    EXPECT_FALSE(MakeRef<StyleSheet>()->ParseContent("<resources><text name='A'/>"));
    EXPECT_FALSE(MakeRef<StyleSheet>()->ParseDocument(u"/no/such/sheet.xml"));
}

}
}
