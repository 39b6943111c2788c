/*
 * Sends properties through files and animates them with controllers. Owner registers its members
 * in a PropertyList under names; the list saves and loads them by the hash of the name and updates
 * the animated ones. Of several controllers on a property, the one added last supplies the value
 * until it is complete, and then the one below shows again. Hold is such a controller with a
 * countdown, which also tells a test how often it was asked.
 */
#include "scene/properties/Keyframes.h"
#include "scene/properties/PrimitiveProperty.h"
#include "scene/properties/PropertyList.h"

#include "testing/engine/Content.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

using test::MakeContent;

// Gives one value for a number of updates.
struct Hold : Controller<RealFloat> {
    Hold(RealFloat held, int updates) : held(held), left(updates) {}

    bool GetValue(RealFloat, RealFloat, RealFloat& value) override {
        value = held;
        --left;
        return true;
    }
    bool IsComplete() const override { return left <= 0; }

    RealFloat held;
    int left;
};

struct Owner {
    Owner() {
        list.Register("First", &first);
        list.Register("Second", &second);
        list.Register("Title", &title);
        list.Register("Numbers", &numbers);
    }

    void LoadFrom(const Owner& other) {
        ASSERT_TRUE(list.Load(*MakeContent([&](Serializer& out) { other.list.Save(out); })));
    }

    RealAnimatedProperty first{1};
    RealAnimatedProperty second{2};
    StringProperty title;
    ListProperty<uint16_t> numbers;
    // Declared last, so it is destroyed before the properties whose addresses were registered with
    // it.
    PropertyList list;
};

TEST(PropertyList, carriesValuesAndAnimationsThroughAFile) {
    Owner saved;
    saved.first = 7;
    Animate(saved.second, {{0, 0}, {10, 100}});
    saved.title = u"Grüße";
    saved.numbers = {3, 4, 5};

    Owner loaded;
    loaded.LoadFrom(saved);
    loaded.list.Update(0, 2.5f);
    EXPECT_EQ(loaded.first.Value(), 7);
    EXPECT_FLOAT_EQ(loaded.second.Value(), 25);
    EXPECT_EQ(loaded.title.Value(), u"Grüße");
    EXPECT_EQ(loaded.numbers.Value(), (List<uint16_t>{3, 4, 5}));
}

TEST(PropertyList, loadsWhatItCanAndKeepsTheRest) {
    // The elements before the last are unusable in different ways: an unknown name, a value of the
    // wrong type, no name, no value, an empty controller. Second comes last to show that loading
    // goes on past them.
    const auto in = MakeContent([](Serializer& out) {
        test::WriteProperty(out, "OfANewerVersion", 5);
        test::WriteProperty(out, "First", uint8_t{5});
        out.WriteElement("Property", [&] { return out.Write("Value", 5.0f); });
        out.WriteElement("Property", [&] { return out.Write("Name", NameHash("Numbers")); });
        out.WriteElement("Property", [&] {
            return out.Write("Name", NameHash("First")) && out.WriteElement("Controller", [] { return true; });
        });
        test::WriteProperty(out, "Second", 9.0f);
    });
    Owner owner;
    owner.numbers = List<uint16_t>{8};
    EXPECT_TRUE(owner.list.Load(*in));
    EXPECT_EQ(owner.first.Value(), 1);
    EXPECT_FALSE(owner.first.IsAnimated());
    EXPECT_EQ(owner.numbers.Value().size(), 1u);
    EXPECT_EQ(owner.second.Value(), 9);

    RealProperty single;
    EXPECT_FALSE(PropertyList::LoadProperty(*in, "Third", &single));
    // Found although the reader has just been searched for Third without success, so one lookup
    // does not spoil the next.
    EXPECT_TRUE(PropertyList::LoadProperty(*in, "Second", &single));
    EXPECT_EQ(single.Value(), 9);
}

TEST(AnimatedProperty, aCompleteControllerUncoversTheOneBelow) {
    Owner owner;
    Animate(owner.first, {{0, 0}, {10, 10}});
    owner.first.AddController(MakeRef<Hold>(50, 2));
    for (const RealFloat expected : {50, 50, 3}) {
        owner.list.Update(0, 3);
        EXPECT_EQ(owner.first.Value(), expected);
    }
}

TEST(AnimatedProperty, leavingTheUpdateListDoesNotCostTheNextItsTurn) {
    Owner owner;
    const auto endless = MakeRef<Hold>(5, 100);
    owner.first.AddController(endless);
    // The handler runs in the middle of the list's update and takes away the controller that is
    // being applied, so First leaves the walk while Second is still waiting. The count of 99 below
    // shows that the controller was asked just once in two updates.
    owner.first.GetOnChange().connect([&](RealFloat) { owner.first.RemoveController(endless); });
    owner.second.AddController(MakeRef<Hold>(6, 1));
    owner.list.Update(0, 0);
    owner.list.Update(0, 0);
    EXPECT_EQ(endless->left, 99);
    EXPECT_EQ(owner.second.Value(), 6);
    EXPECT_FALSE(owner.first.RemoveController(endless));
}

TEST(AnimatedProperty, announcesEverySetButOnlyRealChangesOfAnAnimation) {
    Owner owner;
    Animate(owner.first, {{0, 1}, {5, 1}, {6, 2}});
    int changes = 0;
    owner.first.GetOnChange().connect([&](RealFloat) { ++changes; });
    owner.list.Update(0, 4);
    // The keys up to frame 5 hold 1, the value the property started with, so nothing has changed
    // yet.
    EXPECT_EQ(changes, 0);
    owner.list.Update(0, 6);
    owner.first = 2;
    // One is for the animated step to 2 and one for setting 2 again, which is announced although
    // the value is the same.
    EXPECT_EQ(changes, 2);
}

TEST(AnimatedProperty, aPassingEffectIsNotSavedAndLosesNothing) {
    Owner saved;
    saved.first = 7;
    saved.first.AddController(MakeRef<Hold>(50, 9));
    Animate(saved.second, {{0, 0}, {10, 10}});
    saved.second.AddController(MakeRef<Hold>(50, 9));

    Owner loaded;
    loaded.LoadFrom(saved);
    loaded.list.Update(0, 3);
    EXPECT_EQ(loaded.first.Value(), 7);
    EXPECT_EQ(loaded.second.Value(), 3);
}

TEST(AnimatedProperty, keepsItsValueInABackingAndAnnouncesChangesMadeThere) {
    struct Backing : IPropertyBacking<RealFloat> {
        const RealFloat& Value() const override { return stored; }
        // Stores before it fires, so a listener that reads the property already sees the new
        // value.
        void Set(const RealFloat& value) override { FireChange(stored = value); }
        RealFloat& Reference() override { return stored; }
        void DoneWithReference(bool) override { FireChange(stored); }
        RealFloat stored = 0;
    };
    const auto backing = MakeRef<Backing>();
    std::vector<RealFloat> announced;
    {
        RealAnimatedProperty property(4, backing);
        EXPECT_EQ(backing->stored, 4);
        property.GetOnChange().connect([&](RealFloat value) { announced.push_back(value); });
        backing->Set(5);
        EXPECT_EQ(property.Value(), 5);
        property.AddController(MakeRef<Hold>(6, 1));
        property.Update(0, 0);
    }
    // The property is gone by now and must have let go of the backing, so 7 is not announced.
    backing->Set(7);
    EXPECT_EQ(announced, (std::vector<RealFloat>{5, 6}));
}

TEST(Keyframes, easeFromOneToTheNextAndStepWhereValuesDoNotBlend) {
    RealAnimatedProperty eased;
    Animate(eased, {{10, 0}, {14, 16, Interpolate::InQuad}, {16, 0}});
    BaseAnimatedProperty<bool> stepped;
    Animate(stepped, {{10, false}, {14, true}, {16, false}});
    // An easing belongs to the key it leads to: at 12, half way to 14, InQuad gives 16 * 0.25 = 4,
    // while 15 lies on the linear way back and gives 8. A bool keeps the value of the last key
    // passed.
    for (const auto& [frame, real, flag] : {std::tuple{0, 0, false}, {12, 4, false}, {14, 16, true}, {15, 8, true}}) {
        SCOPED_TRACE(frame);
        eased.Update(0, frame);
        stepped.Update(0, frame);
        EXPECT_EQ(eased.Value(), real);
        EXPECT_EQ(stepped.Value(), flag);
    }
}

}
}
