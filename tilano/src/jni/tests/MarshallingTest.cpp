/*
 * Sends values of many C++ types through JNI to a Java class and compares what comes back. One
 * helper takes a value along six paths: direct and bound calls, instance and static, then a field
 * write and read. The tests after it pin down the conversions where something could change or be
 * lost, such as null against empty, single UTF-16 units, colour components and array bounds.
 */
#include "Mirror.h"

namespace morvik::jni {
namespace {

using Marshalling = test::BridgeTest;

template <class T>
void ExpectRoundTrips(const char* field, const T& value) {
    SCOPED_TRACE(field);
    const auto mirror = mirrorClass.NewInstance();
    EXPECT_TRUE(mirror.Call<T>("echo", value) == value);
    EXPECT_TRUE(mirror.GetMethod<T(const T&)>("echo")(value) == value);
    EXPECT_TRUE(mirrorClass.CallStatic<T>("staticEcho", value) == value);
    EXPECT_TRUE(mirrorClass.GetStaticMethod<T(T)>("staticEcho")(value) == value);
    mirror.GetField<T>(field).Set(value);
    EXPECT_TRUE(mirror.GetField<T>(field).Get() == value);
}

void ExpectEveryTypeToRoundTrip() {
    ExpectRoundTrips("flag", true);
    ExpectRoundTrips("number", INT32_MIN);
    // Java has no unsigned int: this value crosses as -1 and has to come back as 4294967295.
    ExpectRoundTrips("number", UINT32_MAX);
    ExpectRoundTrips("number", tilano::PlaybackMode::PingPong);
    // Components of 0 and 1 survive packing into eight bits; 0.5 would come back as 127/255 and
    // fail the comparison.
    ExpectRoundTrips("number", Color{1, 0, 1, 0});
    ExpectRoundTrips("wide", INT64_MIN);
    ExpectRoundTrips("real", 0.1f);
    ExpectRoundTrips("precise", 0.1);
    ExpectRoundTrips("text", String(u"film"));
    ExpectRoundTrips("text", StringJava("film"));
    ExpectRoundTrips("text", std::string("film \U0001F3AC"));
    ExpectRoundTrips("point", Vector3{1, 2, 3});
    ExpectRoundTrips("point", std::optional<Vector3>());
    ExpectRoundTrips("numbers", List<int32_t>{1, -2, 3});
    ExpectRoundTrips("numbers", List<uint32_t>());
    ExpectRoundTrips("reals", List<float>{0.5f, -1});
    ExpectRoundTrips("texts", List<String>{u"a", u"", u"c"});
}

TEST_F(Marshalling, everyTypeCrossesBothWaysOnJavasThreadsAndOurs) {
    ExpectEveryTypeToRoundTrip();
    // The second run is on a thread that Java did not create, so its first call also has to attach
    // it.
    std::thread(ExpectEveryTypeToRoundTrip).join();
}

TEST_F(Marshalling, aConstructorGetsItsArgumentsInOrder) {
    // 1LL << 40 does not fit in 32 bits, and the two fractions differ, so a narrowed or swapped
    // argument shows in the text.
    const auto mirror = mirrorClass.NewInstance(true, -1, 1LL << 40, 0.5f, 0.25, u"text");
    EXPECT_EQ(GetToString(mirror.Get()), "true -1 1099511627776 0.5 0.25 text");
}

TEST_F(Marshalling, textsKeepEveryUnit) {
    struct Case {
        const char* what;
        String text;
        const char* inJava;
    };
    // A low surrogate before a high one forms no pair. Java strings may hold such units, but valid
    // UTF-8 cannot express them.
    constexpr char16_t loneSurrogates[] = {0xDC00, u'a', 0xD800};
    for (const auto& [what, text, inJava] :
         std::initializer_list<Case>{{"null", {}, "null"},
                                     {"empty", u"", ""},
                                     {"emoji", u"\U0001F3AC", "d83c dfac"},
                                     {"zero character", String(u"a\0b", 3), "61 0 62"},
                                     {"lone surrogates", String(loneSurrogates, 3), "dc00 61 d800"}}) {
        SCOPED_TRACE(what);
        EXPECT_EQ(mirrorClass.CallStatic<std::string>("units", text), inJava);
        const auto back = mirrorClass.CallStatic<String>("staticEcho", text);
        EXPECT_TRUE(back.View() == text.View());
        // The views show the units alone, so null and empty need this second check to be told
        // apart.
        EXPECT_EQ(back.IsNull(), text.IsNull());
    }
}

TEST_F(Marshalling, aStandardStringIsUtf8AndGoesAsNullWhenEmpty) {
    const auto units = mirrorClass.GetStaticMethod<std::string(std::string)>("units");
    // Unlike String, a std::string has no null state: empty goes out as null, and null comes back
    // as empty.
    EXPECT_EQ(units(""), "null");
    // The six bytes are four for the emoji, the zero and the z; without the length the text would
    // end at the zero.
    EXPECT_EQ(units(std::string("\U0001F3AC\0z", 6)), "d83c dfac 0 7a");
    EXPECT_EQ(mirrorClass.CallStatic<std::string>("staticEcho", String()), "");
}

TEST_F(Marshalling, aColourIsTruncatedAndClampedToArgb) {
    const auto pack = mirrorClass.GetStaticMethod<uint32_t(Color)>("staticEcho");
    // Alpha takes the top byte, and 0.5 * 255 = 127.5 is cut to 0x7F, not rounded to 0x80.
    EXPECT_EQ(pack({1, 0.5f, 0, 1}), 0xFFFF7F00);
    // 1.5 is clamped to 0xFF, while -0.2 and NaN both give 0.
    EXPECT_EQ(pack({1.5f, -0.2f, NAN, 0.5f}), 0x7FFF0000u);
}

TEST_F(Marshalling, aRectIsReadByItsEdges) {
    // The last two numbers are the right and bottom edges. Read as a size, the result would be 29
    // by 38.
    const auto rect = android::graphics::Rect.NewInstance(1, 2, 30, 40);
    EXPECT_EQ(FromJni<RectangleI>(rect.Get()), (RectangleI{1, 2, 30, 40}));
}

TEST_F(Marshalling, listsMayBeLongEmptyOrNull) {
    List<String> texts;
    // JNI guarantees room for just 16 local references, so a conversion that kept one per element
    // could run out here.
    for (int i = 0; i < 5000; ++i) {
        texts.push_back(Format(u"%d", i));
    }
    EXPECT_TRUE(mirrorClass.CallStatic<List<String>>("staticEcho", texts) == texts);

    const auto describe = mirrorClass.GetStaticMethod<std::string(Boxed<List<String>>)>("describe");
    EXPECT_EQ(describe(List<String>{u"a", String(), u"c"}), "[a, null, c]");
    EXPECT_EQ(describe(List<String>()), "[]");

    const auto mirror = mirrorClass.NewInstance();
    EXPECT_TRUE(mirror.GetField<List<String>>("texts").Get().empty());
    EXPECT_TRUE(mirror.GetField<List<float>>("reals").Get().empty());
    EXPECT_TRUE(FromJni<List<float>>(mirror.Get()).empty()) << "no array at all";
}

TEST_F(Marshalling, aByteArrayIsReadOnlyWithinItsLength) {
    const auto bytes = mirrorClass.NewInstance().GetField<Array<unsigned char>>("bytes").Get();
    std::array<unsigned char, 2> two{};
    EXPECT_TRUE(bytes.Read(1, two));
    EXPECT_EQ(two, (std::array<unsigned char, 2>{2, 255}));
    // The array holds three bytes, so two bytes from index 2 would pass its end.
    EXPECT_FALSE(bytes.Read(2, two));
    EXPECT_FALSE(bytes.Read(-1, two));
}

TEST_F(Marshalling, aBoxedBoolIsAJavaBoolean) {
    EXPECT_EQ(mirrorClass.CallStatic<std::string>("describe", Boxed(true)), "true");
    EXPECT_TRUE(mirrorClass.NewInstance().Call<Boxed<bool>>("echo", Boxed(true)).value);
}

}
}
