// Any bytes as a small scene of flat sprites. It is touched where its pixels are, and looks the same live, sorted in
// its one plane, copied, reloaded, photographed and frozen.
//
// Each line is a step in the making of the scene: a letter and up to six digits. Other bytes count as one of these.

#include "content/LibraryManager.h"
#include "drawables/effects/ColorAdjustEffect.h"
#include "drawables/effects/ColorBlendEffect.h"
#include "gl2/scene/CameraGL2.h"
#include "scene/lights/AmbientLight.h"
#include "scene/lights/ParallelLight.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/GraphicsEngine.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Sprites.h"
#include "testing/engine/Stage.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <utility>
#include <vector>

namespace morvik::tilano {
namespace {

using test::Picture;

constexpr SizeI kScreen{64, 48};
// Large enough for all that a nested timeline can hold, since a picture of it ends there.
constexpr SizeI kNested{192, 144};

class Step {
public:
    // The text is cut after every eight bytes, not at the line ends. A line with fewer than six
    // digits therefore shifts all steps after it, and they begin in the middle of a line.
    static constexpr size_t kLength = 8;  // with the line's end

    explicit Step(std::string_view line) : m_line(line) {}

    uint8_t Letter() const { return m_line[0]; }

    // Each call goes by the next digit.
    size_t Choose(size_t count) {
        // A missing digit counts as 0. The cast to an unsigned byte keeps other characters from
        // giving a negative index: a line end is 10 - 48 = -38, which becomes 218, and of four
        // choices that is number 2. The count must not be 0.
        const auto digit = static_cast<uint8_t>(m_next < m_line.size() ? m_line[m_next] - '0' : 0);
        ++m_next;
        return digit % count;
    }
    template <class T>
    T Choose(std::initializer_list<T> choices) {
        return choices.begin()[Choose(choices.size())];
    }
    template <class T>
    T& Choose(std::vector<T>& choices) {
        return choices[Choose(choices.size())];
    }
    // Uses up two digits, that of x first.
    Vector3 ChoosePlace() {
        const auto x = Choose<RealFloat>({0, -16, -8, 8, 16});
        const auto y = Choose<RealFloat>({0, -12, -6, 6, 12});
        return {x, y, 0};
    }

private:
    std::string_view m_line;
    size_t m_next = 1;
};

// Every node lies around the middle of its parent, and turns about its own.
class Scene {
public:
    Scene(test::GraphicsEngine& engine, std::string_view steps) : m_engine(engine) {
        // Only the first 24 * 8 = 192 bytes have a say; the rest of a longer input is ignored.
        constexpr size_t kMostSteps = 24;
        for (size_t taken = 0; taken < kMostSteps && !steps.empty(); ++taken) {
            Take(Step(steps.substr(0, Step::kLength)));
            // The last step may be shorter than the others, and remove_prefix must not go past the
            // end.
            steps.remove_prefix(std::min(steps.size(), Step::kLength));
        }
    }

    Ref<Timeline> root = test::MakeScene(kScreen.width, kScreen.height);
    // Holds the root from the start, so a choice among the timelines never has an empty list. It
    // must stay below the root, from which it is initialized.
    std::vector<Ref<Timeline>> timelines{root};
    std::vector<Ref<Sprite>> sprites;

private:
    void Take(Step step) {
        struct Maker {
            char letter;
            void (Scene::*make)(Step&);
        };
        static constexpr Maker kMakers[] = {
            {'s', &Scene::AddSprite},   {'t', &Scene::AddTimeline},     {'m', &Scene::AddMask},
            {'c', &Scene::AddCamera},   {'l', &Scene::AddLight},        {'e', &Scene::AddEffect},
            {'p', &Scene::SetProperty}, {'y', &Scene::NameLayerParent}, {'d', &Scene::DetachOrAttach},
            {'f', &Scene::SendToFront}, {'n', &Scene::ShowNextFrame},
        };
        const auto* maker = std::ranges::find(kMakers, step.Letter(), &Maker::letter);
        if (maker == std::end(kMakers)) {
            // A byte that is no known letter is taken by its remainder, so every step does
            // something: 'a' is 97, and 97 % 11 = 9 is the maker of 'f'.
            maker = &kMakers[step.Letter() % std::size(kMakers)];
        }
        (this->*maker->make)(step);
    }

    static Vector3 MiddleOf(const SizeI& size) {
        return {static_cast<RealFloat>(size.width) / 2, static_cast<RealFloat>(size.height) / 2, 0};
    }

    // Uses up three digits: x, y and the turn. For the step "s012340" in a parent of 64 by 48, the
    // size is 12 by 12, the position (32 - 8, 24 + 6) = (24, 30), the pivot (-6, -6), and the turn
    // 0, as 4 % 4 = 0.
    void Place(TransformNode& node, const Timeline& parent, const SizeI& size, Step& step) {
        node.Position = MiddleOf(parent.Dimensions.Value()) + step.ChoosePlace();
        node.PivotPosition = -MiddleOf(size);
        node.Rotation = test::Turn(step.Choose<RealFloat>({0, 90, 30, 180}));
        m_nodes.push_back(&node);
    }

    void AddSprite(Step& step) {
        constexpr uint32_t kColors[] = {0xff4040ff, 0x40ff40ff, 0x4060ffff, 0xffff40ff, 0xff40ffff, 0x40ffffff};
        Timeline& parent = *step.Choose(timelines);
        // Neighbours in the order of making differ in colour; the seventh sprite has the colour of
        // the first again.
        const uint32_t color = kColors[sprites.size() % std::size(kColors)];
        const SizeI size = step.Choose<SizeI>({{24, 16}, {12, 12}, {32, 8}, {40, 32}});
        const Ref<Sprite> sprite = test::AddSprite(parent, {0, 0, size.width, size.height}, color);
        Place(*sprite, parent, size, step);
        sprite->AcceptsLights = true;
        sprite->SendToFront();
        sprites.push_back(sprite);
    }

    void AddTimeline(Step& step) {
        Timeline& parent = *step.Choose(timelines);
        const Ref<Timeline> timeline = test::MakeScene(kNested.width, kNested.height, &parent);
        timeline->Scale = step.Choose<Vector3>({{1, 1, 1}, {-1, 1, 1}, {0.75f, 0.75f, 1}, {1, -1.25f, 1}});
        Place(*timeline, parent, kNested, step);
        timeline->SendToFront();
        // Listed only now, after its parent has been chosen, so that it cannot be made its own
        // parent.
        timelines.push_back(timeline);
    }

    // While there are no other nodes the root is the answer, so callers that must spare it have to
    // check.
    TransformNode& ChooseNode(Step& step) { return m_nodes.empty() ? *root : *step.Choose(m_nodes); }

    void AddMask(Step& step) {
        TransformNode& node = ChooseNode(step);
        const auto mode = step.Choose({MaskMode::Add, MaskMode::Subtract, MaskMode::Intersect, MaskMode::Difference});
        const auto half = step.Choose<Vector3>({{8, 6, 0}, {16, 4, 0}, {6, 12, 0}});
        // In the node's own coordinates, where the negated pivot is its middle. A sprite of 24 by
        // 16 has its middle at (12, 8); with no offset and a half size of (8, 6), the mask reaches
        // from (4, 2) to (20, 14).
        const Vector3 middle = step.ChoosePlace() / 2 - node.PivotPosition.Value();
        const Vector3 first = middle - half;
        const Vector3 last = middle + half;
        const Ref<Mask> mask = test::MakeMask({first.x, first.y, last.x, last.y});
        mask->Mode = mode;
        node.AddMask(mask);
    }

    // As far away as the device's own, so that all stays in one plane. Not for the root, which is photographed from the
    // front.
    void AddCamera(Step& step) {
        Timeline& timeline = *step.Choose(timelines);
        if (&timeline == root) {
            return;
        }
        const auto zoom = step.Choose<RealFloat>({0.5f, 1, 1.25f});
        const auto camera = test::AddNode<Camera>(&timeline, u"Camera");
        const RealFloat distance = m_engine.Device().Get2DCamera()->Position.GetZ();
        // The zoom divides the extent that is passed: 0.5 gives 128 by 96, and 1.25 gives 51.2 by
        // 38.4.
        camera->SetupDistance(distance, kScreen.width / zoom, kScreen.height / zoom);
        camera->NearClip = distance / 2;
        timeline.TwoDimension = false;
    }

    void AddLight(Step& step) {
        Timeline& timeline = *step.Choose(timelines);
        const auto intensity = step.Choose<RealFloat>({0.5f, 0.75f});
        if (step.Choose(2) == 0) {
            test::AddNode<AmbientLight>(&timeline, u"Light")->Intensity = intensity;
        } else {
            const auto light = test::AddNode<ParallelLight>(&timeline, u"Light");
            light->Rotation = Quaternion{1, 0.25f, 0, 0};  // at the side that is seen
            light->Intensity = intensity;
        }
    }

    void AddEffect(Step& step) {
        TransformNode& node = ChooseNode(step);
        if (step.Choose(2) == 0) {
            test::AddEffect<ColorAdjustEffect>(node, [](auto& adjust) { adjust.Hue = 1.0f / 3; });
        } else {
            test::AddEffect<ColorBlendEffect>(node, [](auto& blend) { blend.OverlayColor = Color{1, 0.5f, 0.5f, 1}; });
        }
    }

    void SetProperty(Step& step) {
        TransformNode& node = ChooseNode(step);
        if (&node == root) {
            return;  // its photo would show it nevertheless
        }
        // The first two cases toggle, so the same step taken twice cancels itself, while the
        // opacity is set outright. Moves add up.
        switch (step.Choose(6)) {
            case 0:
                node.Visible = !node.Visible.Value();
                break;
            case 1:
                node.Enabled = !node.Enabled.Value();
                break;
            case 2:  // its life has not begun
                node.InFrame = 5;
                node.Duration = 5;
                break;
            case 3:
                node.Opacity = 0;
                break;
            case 4:
                node.Opacity = 1;
                break;
            default:
                node.Position = node.Position.Value() + step.ChoosePlace() / 2;
        }
    }

    void NameLayerParent(Step& step) {
        TransformNode& child = ChooseNode(step);
        TransformNode& parent = ChooseNode(step);
        // The child refers to the number of a layer, not to a node, so the parent's layer has to
        // be set first. With three numbers for all nodes, several may share one, and both choices
        // may fall on the same node.
        parent.Layer = static_cast<int>(step.Choose(3));
        child.LayerParent = parent.Layer.Value();
        // The two nodes may be in different timelines, so the update tree of each is built again.
        for (const Ref<Timeline>& timeline : timelines) {
            timeline->BuildUpdateTree();
        }
    }

    void DetachOrAttach(Step& step) {
        TransformNode& node = ChooseNode(step);
        if (Node* parent = node.GetParent()) {
            parent->Detach(&node);
        } else {
            // Goes below the root, whatever parent it had before, and keeps the position that was
            // chosen for that parent.
            root->Attach(&node);
        }
    }

    void SendToFront(Step& step) { ChooseNode(step).SendToFront(); }
    // The picture is dropped. What matters is that the later steps then change a scene that has
    // been drawn already.
    void ShowNextFrame(Step& /*step*/) { m_engine.DrawFrame(*root); }

    test::GraphicsEngine& m_engine;
    // These references own the nodes: one that has been detached lives on, and a later step can
    // choose it and attach it again.
    std::vector<Ref<TransformNode>> m_nodes;  // without the root
};

// ---- What holds for every scene

bool AreAlike(uint32_t a, uint32_t b) {
    // Holds for each of the upper three bytes; the lowest is not compared. 0xff and 0xf9 are
    // alike, 0xff and 0xf8 are not.
    constexpr int kTolerance = 6;  // a picture is rounded once more
    for (int shift = 8; shift < 32; shift += 8) {
        if (std::abs(static_cast<int>(a >> shift & 0xff) - static_cast<int>(b >> shift & 0xff)) > kTolerance) {
            return false;
        }
    }
    return true;
}

// Not within `margin` pixels of another colour, where a picture may be smoother than what it shows.
bool IsPlain(const Picture& picture, int x, int y, int margin) {
    for (int row = y - margin; row <= y + margin; ++row) {
        for (int column = x - margin; column <= x + margin; ++column) {
            // What lies outside the picture counts as another colour, so a margin of 2 leaves out
            // the two outermost rows and columns. With a margin of 0 every pixel inside is plain.
            const bool isInside = row >= 0 && row < picture.Height() && column >= 0 && column < picture.Width();
            if (!isInside || !AreAlike(picture.At(column, row), picture.At(x, y))) {
                return false;
            }
        }
    }
    return true;
}

// Whether that holds for the node or one around it, or for one below it.
template <class Test>
bool IsOrIsIn(const Node* node, const Test& test) {
    // The climb ends at the first node for which the cast gives null, which includes the missing
    // parent at the top.
    const auto* transformed = tilano_cast<TransformNode>(node);
    return transformed && (test(*transformed) || IsOrIsIn(node->GetParent(), test));
}

template <class Test>
bool Holds(const Node& node, const Test& test) {
    // The node itself is not tested, only what is below it; a caller that means both has to ask
    // twice. A child of another type is not tested either, but its own children are.
    return std::ranges::any_of(node.GetChildren(), [&](const Node* child) {
        const auto* transformed = tilano_cast<TransformNode>(child);
        return (transformed && test(*transformed)) || Holds(*child, test);
    });
}

// Makes the scene and draws it once; that picture is the measure for the later ones. Each check
// therefore has to leave the scene looking as it found it, or the next one fails for no reason of
// its own.
class Trial {
public:
    Trial(test::GraphicsEngine& engine, std::string_view steps)
        : m_engine(engine), m_steps(steps), m_scene(engine, steps), m_live(Draw()) {}

    void Run() {
        TouchEverySprite();
        Compare("copied", m_engine.DrawFrame(*static_pointer_cast<Timeline>(m_scene.root->CloneRecursive())));
        Compare("reloaded", m_engine.DrawFrame(*test::Reloaded(*m_scene.root)));
        Photograph();
        for (const Ref<Timeline>& timeline : m_scene.timelines) {
            Sort(*timeline);
            if (CanBeFrozen(*timeline)) {
                Freeze(*timeline);
            }
        }
    }

private:
    Picture Draw() { return m_engine.DrawFrame(*m_scene.root); }

    void Check(bool holds, const char* how, int x, int y) const {
        if (!holds) {
            std::fprintf(stderr, "%s, it differs at %d, %d:\n%.*s\n", how, x, y, static_cast<int>(m_steps.size()),
                         m_steps.data());
            // libFuzzer takes the abort for a crash and keeps the input.
            std::abort();
        }
    }

    void Compare(const char* how, const Picture& picture) const { Compare(how, m_live, picture, 0); }

    void Compare(const char* how, const Picture& live, const Picture& picture, int margin) const {
        for (int y = 0; y < kScreen.height; ++y) {
            for (int x = 0; x < kScreen.width; ++x) {
                // The pixel has to be plain in both pictures, since a smoothed edge may show in
                // only one of them.
                const bool arePlain = IsPlain(live, x, y, margin) && IsPlain(picture, x, y, margin);
                Check(!arePlain || AreAlike(live.At(x, y), picture.At(x, y)), how, x, y);
            }
        }
    }

    bool IsHit(Sprite& sprite, int x, int y) {
        constexpr RealFloat kInPixel = 0.4f;  // off the middle, which edges may run through
        const Vector2 point{static_cast<RealFloat>(x) + kInPixel, static_cast<RealFloat>(y) + kInPixel};
        return !test::Pick(m_engine.Device(), sprite, point).empty();
    }

    // What is narrower than a pixel may be hit where it does not show.
    bool IsPlainlyHit(Sprite& sprite, int x, int y, bool isHit) {
        // Asks at the four diagonal neighbours.
        return IsHit(sprite, x - 1, y - 1) == isHit && IsHit(sprite, x + 1, y - 1) == isHit &&
               IsHit(sprite, x - 1, y + 1) == isHit && IsHit(sprite, x + 1, y + 1) == isHit;
    }

    template <class Visit>
    static void ForEachTouch(const Visit& visit) {
        // Touches x = 1, 4, ... 61 and y = 1, 4, ... 46, which makes 21 * 16 = 336. The neighbours
        // of each pixel touched are still on the screen, as IsPlain with a margin of 1 needs.
        constexpr int kStep = 3;
        for (int y = 1; y < kScreen.height; y += kStep) {
            for (int x = 1; x < kScreen.width; x += kStep) {
                visit(x, y);
            }
        }
    }

    // Each is drawn alone: one without a size covers nothing.
    void TouchEverySprite() {
        std::vector<SizeI> sizes;
        for (const Ref<Sprite>& sprite : m_scene.sprites) {
            sizes.push_back(std::exchange(sprite->Size.Reference(), SizeI{}));
        }
        // The scene without any sprite. Where a picture of one sprite differs from it, that sprite
        // is seen.
        const Picture nothing = Draw();
        for (size_t index = 0; index < sizes.size(); ++index) {
            Sprite& sprite = *m_scene.sprites[index];
            sprite.Size = sizes[index];
            const Picture alone = Draw();
            ForEachTouch([&](int x, int y) {
                const bool isSeen = !AreAlike(alone.At(x, y), nothing.At(x, y));
                const bool isHit = IsHit(sprite, x, y);
                // Being hit and being seen may disagree at an edge. It is a failure only if the
                // picture is plain around the pixel and the neighbours are all hit, or all missed,
                // as the pixel is. The order matters for time: the four further picks are made
                // only after a disagreement.
                Check(isHit == isSeen || !IsPlain(alone, x, y, 1) || !IsPlainlyHit(sprite, x, y, isHit), "touched", x,
                      y);
            });
            // Without a size again, or the next sprite would not be alone.
            sprite.Size = SizeI{};
        }
        // From here on the scene has to match the first picture again.
        for (size_t index = 0; index < sizes.size(); ++index) {
            m_scene.sprites[index]->Size = sizes[index];
        }
    }

    // Sprite by sprite in a fixed order, 336 hits for each, so that two results can be compared as
    // a whole. Sprites outside the timeline that is being frozen are included.
    std::vector<bool> TakeHits() {
        std::vector<bool> hits;
        for (const Ref<Sprite>& sprite : m_scene.sprites) {
            ForEachTouch([&](int x, int y) { hits.push_back(IsHit(*sprite, x, y)); });
        }
        return hits;
    }

    void Sort(Timeline& timeline) {
        timeline.DepthSort = true;
        for (const int level : {1, 3}) {
            timeline.DepthSortLevel = level;
            Compare("sorted", Draw());
        }
        timeline.DepthSort = false;
    }

    void Photograph() {
        Ref<Texture> photo;
        Timeline::AddPendingSnapshotTimeline(
            m_scene.root, [&](Ref<Texture> taken) { photo = taken; }, {}, 1, ReadPixelsMode::TopDown);
        // The photo is taken with this frame, and the callback writes to the local variable, so
        // the frame has to be drawn before the album uses it.
        Draw();
        const Ref<Timeline> album = test::MakeScene(kScreen.width, kScreen.height);
        test::AddSprite(*album, {0, 0, kScreen.width, kScreen.height}, photo);
        Compare("photographed", m_engine.DrawFrame(*album));
    }

    // Some are more than a flat picture can show: masks that add to those around it show things outside these, what has
    // a camera in it does not move with it, and effects around it would mix with those in it.
    bool CanBeFrozen(const Timeline& timeline) const {
        const auto isMasked = [](const TransformNode& node) { return node.HasMask(); };
        const auto masksAdd = [](const TransformNode& node) {
            return !std::ranges::all_of(node.GetMasks(), [](const Ref<Mask>& mask) { return mask->TakesAway(); });
        };
        const auto isCamera = [](const TransformNode& node) { return node.IsType(Camera::s_ClassNameHash); };
        const auto hasEffect = [](const TransformNode& node) { return !node.GetEffects().empty(); };
        // Masks and effects hinder only in pairs. An adding mask below counts when the timeline or
        // something around it is masked; an effect in or on the timeline counts when something
        // around it has one too. An effect of its own alone does no harm, which is why that search
        // begins at the parent.
        return &timeline != m_scene.root && !(IsOrIsIn(&timeline, isMasked) && Holds(timeline, masksAdd)) &&
               !Holds(timeline, isCamera) &&
               !(IsOrIsIn(timeline.GetParent(), hasEffect) && (hasEffect(timeline) || Holds(timeline, hasEffect)));
    }

    // Its picture moves as it would itself, and is hit where it shows the sprites.
    void Freeze(Timeline& timeline) {
        constexpr int kSmoothed = 2;
        const Vector3 place = timeline.Position.Value();
        const Vector3 elsewhere = place + Vector3{5, -4, 0};
        // How it looks and is hit elsewhere is recorded while it is live, to be held against the
        // frozen one below.
        timeline.Position = elsewhere;
        const Picture moved = Draw();
        const std::vector<bool> hits = TakeHits();
        timeline.Position = place;
        // The last frame was drawn elsewhere, so one is drawn at the old place before the freeze.
        Draw();

        timeline.Freeze(1);
        Compare("frozen", m_live, Draw(), kSmoothed);
        const auto isUnseen = [](const TransformNode& node) { return !node.RenderEnabled(); };
        // A timeline that stayed live would pass all the comparisons of pictures. So the frame
        // must really have been taken, unless the timeline or something around it is not rendered.
        Check(timeline.IsFreezeFrameTaken() || IsOrIsIn(&timeline, isUnseen), "left live", 0, 0);
        timeline.Position = elsewhere;
        Compare("frozen and moved", moved, Draw(), kSmoothed);
        // All hits are compared at once, so no one pixel can be named, and 0, 0 is only a filler.
        Check(TakeHits() == hits, "touched when frozen and moved", 0, 0);

        timeline.Position = place;
        timeline.Thaw();
        timeline.ReleaseFreezeResources();
        // Live again, so no margin is allowed here.
        Compare("thawed", Draw());
    }

    test::GraphicsEngine& m_engine;
    std::string_view m_steps;
    Scene m_scene;
    // Must stay last: members are initialized in this order, and drawing needs the engine and the
    // finished scene.
    Picture m_live;
};

}
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace morvik;
    const test::CapturedTraces quiet;
    static test::GraphicsEngine& engine = *new test::GraphicsEngine;
    // A black sprite has to stand out from the background, or it would be hit without being seen.
    // 0.1 of 255 is about 25, well above the tolerance of 6.
    engine.Device().SetClearColor({0.1f, 0.1f, 0.1f, 1});  // unlit sprites are black
    // The trial is a temporary, so its scene is gone at the end of this statement, before the
    // libraries are cleared.
    tilano::Trial(engine, {reinterpret_cast<const char*>(data), size}).Run();
    tilano::LibraryManager::Instance().ClearAllLibraries();
    return 0;
}
