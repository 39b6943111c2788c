/*
 * Checks how a view turns touches and sensor values into calls on its controls: hit testing, depth
 * order, capture, filters, timers, and removal in the middle of a stroke. Tests put sprites with
 * Button controls under root, show them as a scene, and register each control as a touch handler.
 * Send passes one touch to the view, steps the host and returns what the buttons wrote into their
 * shared diary, which it empties. Hooks on a button let a test answer an event or change the view
 * from inside the callback.
 */
#include "graphics/GraphicsDevice.h"
#include "host/FxHost.h"
#include "object/TypeRegistry.h"
#include "scene/Camera.h"
#include "scene/Null.h"
#include "testing/engine/Sprites.h"
#include "testing/fx/ControlScenes.h"
#include "view/input/Stroke.h"

#include <thread>

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using enum TouchEvent::Enum;

// Writes what it hears into a diary that all share: "A:down A:move-outside A:up".
class Button : public FxType<Button, FxNodeControl> {
public:
    static constexpr TypeIdentity kIdentity{Guid("{70C40000-0000-0000-0000-000000000001}"), u"Button"};
    // Outlives a single test, so the fixture clears it at the start.
    static inline std::string diary;

    static Ref<Button> CreateInstance(FxObject* parent) { return CreateControl<Button>(parent); }

    TouchResult::Enum OnTouch(const Ref<Stroke>& stroke, TouchEvent::Enum event, const Ref<Node>& /*node*/,
                              bool hitInside, int timerIndex) override {
        // Indexed by the event's value, so the list must keep the order of the enum. UpAll needs
        // no entry, as controls hear it as an up.
        const char* const names[] = {"", "down", "move", "up", "cancel", "timer"};
        Note(names[event] + std::string(event == Move && !hitInside ? "-outside" : "") +
             (timerIndex == Stroke::kNoTimer ? "" : std::to_string(timerIndex)));
        // Called after the note is written, since the hook may remove this very button.
        return respond ? respond(*stroke, event) : TouchResult::Handled;
    }

    void OnSensor(const SensorData& data) override {
        if (onSensor) {
            onSensor();
        }
        // Only y is written, cut to a whole number: {1, 2, 3} of type 5 gives "5=2".
        Note(std::to_string(data.GetType()) + "=" + std::to_string(static_cast<int>(data.GetValue().y)));
    }

    TouchHandler Handler() { return {this, GetNode()}; }

    std::function<TouchResult::Enum(Stroke&, TouchEvent::Enum)> respond;
    std::function<void()> onSensor;

protected:
    explicit Button(FxObject* parent) : FxType(parent) {}

private:
    void Note(const std::string& what) const {
        diary += (diary.empty() ? "" : " ") + GetName().ToStdString() + ":" + what;
    }
};

// ControlInformation names the control by its type id alone, so the type has to be registered
// before a scene is shown.
const TypeRegistration<Button> registration;

// Left, top, right, bottom: the two areas meet at x = 30, and each test point lies 15 to one side
// of that edge.
constexpr RectangleI kLeft{0, 0, 30, 40};
constexpr RectangleI kRight{30, 0, 60, 40};
constexpr Vector2 kInLeft{15, 10};
constexpr Vector2 kInRight{45, 10};

class Touch : public SceneTest {
protected:
    Touch() : SceneTest(RunningHost::Graphics::Real) { Button::diary.clear(); }

    // A larger z is nearer.
    void AddButton(const String& name, const RectangleI& area, RealFloat z = 0, Node* parent = nullptr) {
        const Ref<Sprite> sprite = AddSprite(parent ? *parent : *root, area, colors::kWhite);
        // Added to the position that AddSprite has set, so x and y keep the area's place.
        sprite->Position = sprite->Position.Value() + Vector3{0, 0, z};
        ControlInformation::AddTo(*sprite, Button::GetTypeIdStatic(), name);
    }

    // Their handlers are added in the order of the buttons.
    void ShowButtons() {
        // Replaces the scene that operator[] searches, so buttons of an earlier scene can no
        // longer be reached by name.
        scene = Show(*root);
        for (const auto& button : scene->GetChildrenByType(Button::GetTypeIdStatic(), FxObject::kWholeSubtree)) {
            view->AddTouchHandler(fx_cast<Button>(button));
        }
    }

    Ref<Button> operator[](const String& name) const { return scene->GetDescendant<Button>(name); }

    // What the buttons hear of it.
    std::string Send(TouchEvent::Enum event, const Vector2& location = kInLeft, int pointerId = 0) {
        // Settles first, so that the touch meets a finished scene; the step afterwards lets the
        // view deliver it.
        host.Settle();
        view->OnTouch(pointerId, event, location);
        host.Step(0);
        return Heard();
    }

    static std::string Heard() {
        RunningHost::Settle();
        return std::exchange(Button::diary, {});
    }

    Ref<FxScene> scene;
};

TEST_F(Touch, eachFingerStaysWithTheControlItCameDownOn) {
    AddButton(u"L", kLeft);
    AddButton(u"R", kRight);
    ShowButtons();
    // Registering a control twice must not make it hear an event twice.
    view->AddTouchHandler((*this)[u"L"]);

    EXPECT_EQ(Send(Move, kInLeft, 7), "") << "a finger that never came down";
    EXPECT_EQ(Send(Down, kInLeft, 1), "L:down");
    EXPECT_EQ(Send(Down, kInRight, 2), "R:down");
    EXPECT_EQ(Send(Move, kInRight, 1), "L:move-outside");
    EXPECT_EQ(Send(Move, kInRight, 2), "R:move");
    EXPECT_EQ(Send(Down, kInRight, 1), "L:cancel R:down") << "the same finger once more";
    EXPECT_EQ(Send(Up, kInRight, 1), "R:up");
    EXPECT_EQ(Send(Down, kInLeft, 1), "L:down");
    // Ends the strokes of all fingers, whatever the pointer id: finger 2 is still on R and finger
    // 1 on L.
    EXPECT_EQ(Send(UpAll), "R:up L:up");
    EXPECT_EQ(Send(Down, {62, 45}), "");
}

TEST_F(Touch, isScaledToTheViewportOfItsOwnView) {
    AddButton(u"R", kRight);
    ShowButtons();
    ViewSurface surface = view->GetSurface();
    surface.viewSize = {128, 192};
    view->SetSurface(surface);
    // Leaves the graphics device at another size than the touched view, so scaling by the device's
    // size would give a wrong place.
    const Ref<FxView> drawnLast = host.AddView(20, 300);
    const Ref<Button> button = (*this)[u"R"];
    Vector2 location;
    Vector2 hitPoint;
    button->respond = [&](Stroke& stroke, auto) {
        location = stroke.GetLocation();
        hitPoint = stroke.GetHitpoint(button->Handler());
        EXPECT_EQ(stroke.GetHitpoint({}), (Vector2{-1, -1}));
        return TouchResult::Handled;
    };

    // The scene is laid out in the view's pixels, so the button's middle is at (45, 20).
    EXPECT_EQ(Send(Down, {45, 20}), "R:down");
    EXPECT_EQ(button->GetWorldPosition(), (Vector3{30, 0, 0}));
    EXPECT_EQ(host->GetGraphicsDevice()->GetSize(), (SizeI{20, 300})) << "the other view may be in mid-frame";

    // The surface halves x and quarters y: 45 becomes 22.5 and 20 becomes 5. The hit point is a
    // fraction of the button instead: (45 - 30) / 30 and 20 / 40 are both 0.5.
    EXPECT_EQ(location, (Vector2{22.5f, 5}));
    EXPECT_NEAR(hitPoint.x, 0.5f, 0.02f);
    EXPECT_NEAR(hitPoint.y, 0.5f, 0.02f);
}

// A card lies at (20, 16) on a table.
TEST_F(Touch, hitsAControlWhereItSaysThatItIs) {
    const auto addCamera = [](Timeline& table, RealFloat zoom) {
        const auto camera = AddNode<Camera>(&table, u"Camera");
        // A zoom of 0.5 passes 128 and 96 instead of 64 and 48, so the table appears smaller and
        // the card moves on the screen.
        camera->SetupDistance(200, 64 / zoom, 48 / zoom);
        table.TwoDimension = false;
        return camera;
    };
    // A quaternion holds half the angle: sin 12.5° is 0.2164 and cos 12.5° is 0.9763, here about
    // the x axis.
    const auto tilt = [](Timeline& table) { table.Rotation = Quaternion{-0.2164f, 0, 0, 0.9763f}; };  // by 25 degrees
    struct Case {
        const char* what;
        std::function<void(Timeline&)> change;
        // Whether the card is still expected at (20, 16, 0) after the change.
        bool stays = false;
        SizeI size{64, 48};
    };
    for (const auto& [what, change, stays, size] : std::initializer_list<Case>{
             {"on a flat table", [](auto&) {}, true},
             {"in a window of an odd size", [](auto&) {}, true, {63, 47}},
             {"on a tilted table", tilt},
             {"on one that has a camera", [&](Timeline& table) { addCamera(table, 1), tilt(table); }},
             {"through a camera from twice as far", [&](Timeline& table) { addCamera(table, 0.5f); }},
             {"through one without perspective", [&](Timeline& table) { addCamera(table, 1)->Ortho = true; }, true},
             {"on a table that is moved while it is frozen", [](Timeline& table) { table.Frozen = true; }}}) {
        SCOPED_TRACE(what);
        // Each case gets a new view and root, so nothing is left over from the one before.
        view = host.AddView(size.width, size.height);
        root = AddTimeline(nullptr, u"Root");
        const Ref<Timeline> table = AddControl<FxTimelineControl>(root, u"Table");
        AddButton(u"Card", {20, 16, 50, 40}, 0, table);
        change(*table);
        ShowButtons();
        if (table->Frozen.Value()) {
            // Moved through its control after the scene is shown, so the card has to report a new
            // place although its timeline is frozen.
            scene->GetDescendant<FxNodeControl>(u"Table")->SetPosition({5, 3, 0});
            host.Step(0);
        }
        const Vector3 place = (*this)[u"Card"]->GetWorldPosition();
        EXPECT_EQ(place == (Vector3{20, 16, 0}), stays) << place.x << " " << place.y;
        const auto hears = [&](RealFloat x, RealFloat y) {
            const std::string heard = Send(Down, {place.x + x, place.y + y});
            // Ends the stroke, so that the next probe starts from nothing.
            Send(Cancel);
            return !heard.empty();
        };
        // Probes around the reported top left corner: one pixel inside hits, one pixel to the left
        // or above misses. A place that is off by more than a pixel or so would fail.
        EXPECT_TRUE(hears(1, 1));
        EXPECT_FALSE(hears(-1, 2));
        EXPECT_FALSE(hears(2, -1));
    }
}

TEST_F(Touch, reachesTheNearestFirstAndNothingBehindAnOpaqueControl) {
    using enum TouchOpacity::Enum;
    AddButton(u"Far", kLeft, -2);
    AddButton(u"Near", kLeft, 2);
    AddButton(u"Middle", kLeft);
    // A difference of 0.002 does not count as nearer. Level shares Middle's depth, where the
    // earlier child is on top, so Middle hears first.
    AddButton(u"Level", kLeft, 0.002f);
    AddButton(u"Farthest", kLeft, -4);
    ShowButtons();

    struct Case {
        const char* what;
        TouchOpacity::Enum middle, farthest;
        const char* expected;
    };
    // An opaque Middle hides Level at its own depth as well as Far and Farthest, but not Near in
    // front of it. A topmost control goes ahead of all depths and escapes the hiding.
    for (const auto& [what, middle, farthest, expected] : std::initializer_list<Case>{
             {"by depth, then on top", Normal, Normal, "Near:down Middle:down Level:down Far:down Farthest:down"},
             {"opaque hides older and newer ones", Opaque, Normal, "Near:down Middle:down"},
             {"but not the topmost", Opaque, Topmost, "Farthest:down Near:down Middle:down"}}) {
        SCOPED_TRACE(what);
        (*this)[u"Middle"]->SetTouchOpacity(middle);
        (*this)[u"Farthest"]->SetTouchOpacity(farthest);
        EXPECT_EQ(Send(Down), expected);
        Send(Cancel);
    }
}

TEST_F(Touch, reachesWhatIsDrawnOverOthersAtItsDepth) {
    AddButton(u"First", kLeft);
    AddButton(u"Last", kLeft);
    ControlInformation::AddTo(*AddNode<Null>(root, u"Box"), Button::GetTypeIdStatic(), u"Box");
    ShowButtons();
    // Kept because ShowButtons replaces the scene in a later step.
    const Ref<FxScene> page = scene;
    root = AddTimeline(nullptr, u"Dialog");
    AddButton(u"Yes", kLeft);

    struct Step {
        const char* what;
        std::function<void()> change;
        const char* expected;
    };
    // The steps build on each other, so their order matters: Box stays in front from the third on,
    // and is hit again once its page is added last.
    for (const auto& [what, change, expected] : std::initializer_list<Step>{
             {"the first child", [] {}, "First:down"},
             {"one that was sent to the front", [&] { (*this)[u"Last"]->SendToFront(); }, "Last:down"},
             {"a box that draws nothing", [&] { (*this)[u"Box"]->SendToFront(); }, "Box:down"},
             {"the same where nodes are sorted by depth",
              [&] { page->GetTimeline()->DepthSort = true, page->GetTimeline()->DepthSortLevel = 1; }, "Box:down"},
             {"a later scene", [&] { ShowButtons(); }, "Yes:down"},
             {"that scene over a frozen one", [&] { page->Freeze(1); }, "Yes:down"},
             {"the first scene, once it is the later one", [&] { page->Thaw(false), view->AddChild(page); },
              "Box:down"}}) {
        SCOPED_TRACE(what);
        change();
        // With every button opaque only the frontmost hears the touch. This is repeated in each
        // step because a later one shows new buttons.
        for (const auto& button : view->GetChildrenByType(Button::GetTypeIdStatic(), FxObject::kWholeSubtree)) {
            fx_cast<Button>(button)->SetTouchOpacity(TouchOpacity::Opaque);
        }
        host.Step(0);
        EXPECT_EQ(Send(Down), expected);
        Send(Cancel);
    }
}

TEST_F(Touch, reachesOnlyWhatItsViewShows) {
    AddButton(u"L", kLeft);
    ShowButtons();
    const Ref<FxView> other = host.AddView();
    // Keeps the timeline alive, so that the silence after Unload cannot come from its destruction.
    const Ref<Timeline> heldBeyondUnload = scene->GetTimeline();

    EXPECT_EQ(Send(Down), "L:down");
    view->RemoveScene(*scene);
    // The finger has not moved, but the control is no longer hit in this view, hence "outside".
    EXPECT_EQ(Send(Move), "L:move-outside") << "a stroke keeps the controls that it began with";
    EXPECT_EQ(Send(UpAll), "L:up");
    EXPECT_EQ(Send(Down), "") << "it was removed";

    other->AddScene(*scene);
    EXPECT_EQ(Send(Down), "") << "another view shows it";
    // Takes the scene back from the other view.
    view->AddChild(scene);
    EXPECT_EQ(Send(Down), "L:down") << "it is back";
    scene->Unload();
    Send(UpAll);
    EXPECT_EQ(Send(Down), "") << "it was unloaded";
}

TEST_F(Touch, aControlMayLeaveAStrokeOrCaptureIt) {
    for (const char16_t* name : {u"Deaf", u"Loser", u"Winner", u"Late"}) {
        AddButton(name, kLeft);
    }
    ShowButtons();
    (*this)[u"Deaf"]->respond = [](auto&, auto) { return TouchResult::NotHandled; };
    (*this)[u"Winner"]->respond = [](auto&, auto event) {
        return event == Move ? TouchResult::Capture : TouchResult::Handled;
    };

    EXPECT_EQ(Send(Down), "Deaf:down Loser:down Winner:down Late:down");
    // Deaf left the stroke by not handling the down, so it hears nothing more, not even a cancel.
    // Winner captures before the move gets to Late, and the two others that are still in the
    // stroke are cancelled.
    EXPECT_EQ(Send(Move), "Loser:move Winner:move Loser:cancel Late:cancel");
    EXPECT_EQ(Send(UpAll), "Winner:up");
}

TEST_F(Touch, aFilterHoldsBackTheControlsBelowIt) {
    AddButton(u"Inner", kLeft, 0, AddControl<FxTimelineControl>(root, u"List"));
    AddButton(u"Free", kLeft);
    ShowButtons();
    const auto list = scene->GetDescendant<FxNodeControl>(u"List");

    list->SetTouchFilter(true);
    EXPECT_EQ(Send(Down), "Free:down");
    list->SetTouchFilter(false);
    // Inner enters the stroke late, so it hears a down where Free hears a move.
    EXPECT_EQ(Send(Move), "Inner:down Free:move");
    list->SetTouchFilter(true);
    // Setting the filter again must not cancel Inner a second time.
    list->SetTouchFilter(true);
    EXPECT_EQ(Send(UpAll), "Inner:cancel Free:up");

    EXPECT_EQ(Send(Down), "Free:down");
    list->SetTouchFilter(false);
    // The filter goes before the finger lifts, so Inner gets the down it missed and then the up,
    // both after Free's up.
    EXPECT_EQ(Send(UpAll), "Free:up Inner:down Inner:up") << "the tap is made up for";
}

TEST_F(Touch, aTimerFiresOnceUnlessItIsCleared) {
    AddButton(u"A", kLeft);
    ShowButtons();
    const Ref<Button> button = (*this)[u"A"];
    button->respond = [&](Stroke& stroke, auto event) {
        if (event == Down) {
            // Of the four requests only the one for 2 may fire: 0 gives no timer, 1 is cleared at
            // once, and the last is much too long for the test.
            EXPECT_EQ(stroke.SetTimer(button->Handler(), 0), Stroke::kNoTimer);
            stroke.ClearTimer(button->Handler(), stroke.SetTimer(button->Handler(), 1));
            stroke.SetTimer(button->Handler(), 2);
            stroke.SetTimer(button->Handler(), 3'600'000);
        }
        return TouchResult::Capture;
    };

    std::string heard = Send(Down);
    // Steps until the timer is heard, with a limit so that a timer that never fires fails the test
    // instead of hanging it.
    for (int frames = 0; heard == "A:down" && frames < 10'000; ++frames) {
        host.Step(0);
        heard += Button::diary.empty() ? "" : " " + Heard();
    }

    EXPECT_EQ(heard, "A:down A:timer1");
    // The up stands alone, so the timer has not fired again.
    EXPECT_EQ(Send(UpAll), "A:up");
}

TEST_F(Touch, controlsMayGoAwayInTheMiddleOfAStroke) {
    for (const char16_t* name : {u"Killer", u"Removed", u"Destroyed", u"Last"}) {
        AddButton(name, kLeft);
    }
    ShowButtons();
    Send(Down);
    (*this)[u"Killer"]->respond = [&](auto&, auto) {
        view->RemoveTouchHandler((*this)[u"Removed"]);
        scene->RemoveChild((*this)[u"Destroyed"]);
        // The button removes itself while its own hook runs, so it has to stay alive until the
        // call returns.
        scene->RemoveChild((*this)[u"Killer"]);
        return TouchResult::Handled;
    };
    // A control whose handler is removed still hears a cancel, one that is taken out of the scene
    // hears nothing, and the move goes on to Last.
    EXPECT_EQ(Send(Move), "Killer:move Removed:cancel Last:move");
    EXPECT_EQ(Send(Down), "Last:cancel Last:down");

    (*this)[u"Last"]->respond = [&](auto&, auto) {
        view->Dispose();
        return TouchResult::Handled;
    };
    // Gives the host a view to step after the other is disposed of.
    const Ref<FxView> stepped = host.AddView();
    // Both events are handed over before the single step. The move disposes of the view, so the up
    // must not arrive.
    view->OnTouch(0, Move, kInLeft);
    view->OnTouch(0, UpAll, kInLeft);
    host.Step(0);
    EXPECT_EQ(Heard(), "Last:move");
}

TEST_F(Touch, sensorValuesReachThoseWhoAskedForTheirType) {
    AddButton(u"A", kLeft);
    AddButton(u"B", kLeft);
    ShowButtons();
    // B asks twice but hears each value once, and the order is that of the first requests.
    for (const char16_t* name : {u"B", u"A", u"B"}) {
        view->AddSensorHandler((*this)[name], SensorType::Light);
    }

    view->OnSensor(SensorType::Gyroscope, {1, 2, 3});
    view->OnSensor(SensorType::Light, {1, 2, 3});
    EXPECT_EQ(Heard(), "B:5=2 A:5=2");

    // One removal is enough although B asked twice. A is never removed as a handler: its
    // destruction has to end the reports.
    view->RemoveSensorHandler((*this)[u"B"], SensorType::Light);
    scene->RemoveChild((*this)[u"A"]);
    host.Settle();  // the render thread destroys it
    view->OnSensor(SensorType::Light, {});
    EXPECT_EQ(Heard(), "");
}

// It may wait for whoever holds the host lock, and that thread may change the handlers.
TEST_F(Touch, aControlHearsOfSensorsOutsideLocks) {
    AddButton(u"A", kLeft);
    AddButton(u"B", kLeft);
    ShowButtons();
    for (const char16_t* name : {u"A", u"B"}) {
        view->AddSensorHandler((*this)[name], SensorType::Light);
    }
    (*this)[u"A"]->onSensor = [&] {
        // The temporary thread is joined at the end of this statement, so A waits inside its
        // callback until B is removed. A lock held during the report would block both for good.
        std::jthread([&] { view->RemoveSensorHandler((*this)[u"B"], SensorType::Light); });
    };
    view->OnSensor(SensorType::Light, {});
    // B was removed while the value was being reported, and must no longer hear it.
    EXPECT_EQ(Heard(), "A:5=0");
}

TEST_F(Touch, controlsMayEndWhileAnotherThreadReportsValues) {
    // Stopped and joined when the test's scope ends, before the fixture gives up the view. Until
    // then the diary belongs to this thread and must not be read elsewhere.
    const std::jthread sensor([&](const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            view->OnSensor(SensorType::Light, {});
            std::this_thread::yield();
        }
    });
    for (int round = 0; round < 2000; ++round) {
        // The only reference here ends with the statement, so a button may be destroyed just as
        // the other thread reports to it. Many rounds make that overlap likely; the test passes if
        // nothing crashes or hangs.
        view->AddSensorHandler(Button::CreateInstance(nullptr), SensorType::Light);
    }
}

}
}
