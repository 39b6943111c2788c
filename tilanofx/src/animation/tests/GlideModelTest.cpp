/*
 * Makes random requests of real photo and row animations, records in parallel where everything
 * should end up, and compares the two once all has come to rest. A story starts from a seed, and
 * its requests go to the engine as well as to the model, which keeps a list of glides for each
 * photo. Watch steps the host between requests and looks for jumps; at the end LetAllArrive runs
 * the remaining glides out and ExpectAllInPlace checks frames, parents and positions. The random
 * generator, the places and the row's time are shared by the helpers, so the order of draws and
 * notes is part of the result.
 */
#include "animation/FxAnimationBundle.h"
#include "animation/FxControlsAnimation.h"

#include "controls/FxSceneContainer.h"
#include "scene/properties/Keyframes.h"
#include "testing/fx/ControlScenes.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <random>
#include <ranges>
#include <sstream>

namespace morvik::fx {
namespace {

using namespace test;
using namespace tilano;
using controls::FxSceneContainer;

// Four frames stand side by side and two below them. With four photos at least two frames are
// empty, so there is room to glide to.
constexpr Vector3 kPlaces[] = {{0, 0, 0}, {300, 0, 0}, {600, 0, 0}, {900, 0, 0}, {0, 300, 0}, {300, 300, 0}};
constexpr Vector3 kWall{900, 300, 0};  // its far corner
constexpr int kFrames = std::size(kPlaces);
constexpr int kFirstInRow = 4;
constexpr int kPhotos = 4;
constexpr int kNowhere = -1;

constexpr int kUnfolded = 20;  // the row's time at its marker "End". Its last frame has then moved by so much:
// The last frame moves from x 300 to 780, which is still within the wall's width of 900.
constexpr Vector3 kUnfoldedBy{480, 0, 0};

// Photos glide about between the frames on a wall, and a row of these folds and unfolds. Whatever is asked of them is
// also noted in a model, which knows nothing of time: where each photo belongs, and which time the row has.
class GlideModel : public SceneTest {
protected:
    struct Photo;

    struct Glide {
        // The listener captures this, so a Glide must stay at its address. That is why glides are
        // held by shared pointers and not by value.
        Glide(const Ref<FxControlsAnimation>& begun, Photo* ofPhoto, int from, int to)
            : animation(begun), photo(ofPhoto), home(from), target(to) {
            animation->GetStopPlayEventSource().Bind(&listener);
        }

        int GetPlace() const { return end == 0 ? home : target; }

        Ref<FxControlsAnimation> animation;
        Photo* const photo;      // null for a glide of the row
        const int home, target;  // frames for a photo, times for the row
        int askedEnd = 1;        // the one that it heads for
        int end = 1;             // the same, unless a newer one decides
        bool isThere = false;
        // A pause leaves the glide under way. Any other stop counts as arrival at the end last
        // asked for, so askedEnd has to be up to date before the animation can stop.
        MessageCallbackListener<FxAnimationPlaybackInfo> listener{[this](const auto& message) {
            if (message.payload.m_action != FxAnimationAction::Pause) {
                isThere = true;
                end = askedEnd;
            }
        }};
    };
    using GlidePtr = std::shared_ptr<Glide>;
    using Glides = std::vector<GlidePtr>;  // oldest first

    struct Photo {
        Ref<FxScene> scene;
        int place = kNowhere;
        Glides glides;
        bool isLeaving = false;       // it has lost its place to another one, and is seen while it glides
        std::optional<Vector3> seen;  // null when it may jump
    };

    GlideModel() {
        const Ref<Timeline> rowRoot = AddControl<FxTimelineControl>(root, u"Row");
        for (int index = 0; index < kFrames; ++index) {
            // Frames 4 and 5 are children of the row and get their movement from its timeline; the
            // others stay where they are.
            const Ref<Timeline> frame =
                AddControl<FxSceneContainer>(index < kFirstInRow ? root : rowRoot, Format(u"Frame%d", index));
            frame->InFrame = 0;
            frame->Position = kPlaces[index];
            if (index == kFrames - 1) {
                Animate(frame->Position, {{0, kPlaces[index]}, {kUnfolded, kPlaces[index] + kUnfoldedBy}});
            }
        }
        const Ref<FxScene> wall = Show(*root);
        row = wall->GetDescendant<FxTimelineControl>(u"Row");
        for (int index = 0; index < kFrames; ++index) {
            frames.push_back(wall->GetDescendant<FxSceneContainer>(Format(u"Frame%d", index)));
            frames.back()->SetAsync(false);
        }
        // Each photo is a scene of its own, and its Dot is what Look measures.
        for (Photo& photo : photos) {
            const Ref<Timeline> photoRoot = AddTimeline(nullptr, u"Photo");
            AddControl<FxNodeControl>(photoRoot, u"Dot");
            photo.scene = files.Load(*photoRoot);
        }
    }

    void StartAnew(int seed) {
        random.seed(seed);
        story.str({});
        // The fixture serves many seeds, so the bundle and the old glides are dropped before the
        // photos are put back. Otherwise an earlier story could still move them.
        bundle = nullptr;
        together.clear();
        rowGlides.clear();
        rowTime = 0;
        row->SetFrame(0);
        for (int index = 0; index < kPhotos; ++index) {
            photos[index].glides.clear();
            PutInto(photos[index], index);
        }
    }

    // Gives 0 to count - 1, so count must be positive. The generator's sequence is fixed by its
    // seed, and one added or removed draw changes the rest of that seed's story.
    int Pick(int count) { return static_cast<int>(random() % count); }
    Photo& PickPhoto() { return photos[Pick(kPhotos)]; }
    // The index comes from pointer subtraction, so the photo must be an element of photos and not
    // a copy.
    std::ostream& Tell(const Photo& photo) { return story << "\nphoto " << &photo - photos; }

    // ---- The model

    // The newest decides where a control belongs. When it is home again, the one before does, and it may be sent anew.
    static GlidePtr FindDecisive(const Glides& glides) {
        // Goes from the newest to the oldest and passes over those that are home. For an older
        // glide under way and a newer one at home it gives the older; if all are home, the newest.
        // Null means that nothing is left to turn, because there are no glides or the one found
        // has finished at its target.
        const auto isHome = [](const GlidePtr& glide) { return glide->isThere && glide->end == 0; };
        const auto found = std::find_if_not(glides.rbegin(), glides.rend(), isHome);
        const GlidePtr decisive = found != glides.rend() ? *found : glides.empty() ? nullptr : glides.back();
        return decisive && decisive->isThere && decisive->end == 1 ? nullptr : decisive;
    }

    // Whether a glide can take it away from there.
    static bool IsAt(const Photo& photo, int place) {
        // A photo that is still gliding away has no place any more, so for it the answer is yes
        // whichever place is asked about.
        const GlidePtr glide = FindDecisive(photo.glides);
        return photo.place == place || (photo.isLeaving && glide && !glide->isThere);
    }

    void NotePlace(Photo& photo, int place, bool glides = true) {
        // A frame holds one photo, so whoever was noted there loses its place. Without this, two
        // photos would claim the same frame in ExpectAllInPlace.
        for (Photo& other : photos) {
            if (&other != &photo && other.place == place) {
                other.place = kNowhere;
                other.isLeaving = glides;
            }
        }
        photo.place = place;
        photo.isLeaving = false;
    }

    void NoteEnd(const GlidePtr& glide, int end) {
        Photo* photo = glide->photo;
        glide->askedEnd = end;
        if (!photo) {
            // Only a change of direction moves the row; asking again for the end that it already
            // has leaves the model alone.
            if (std::exchange(glide->end, end) != end) {
                rowTime = glide->GetPlace();
                glide->isThere = false;
            }
            return;
        }
        // The glide had been taken home and is now sent out again, which works only while the
        // photo can still be fetched from there.
        if (glide->isThere && end == 1) {
            if (!IsAt(*photo, glide->home)) {
                glide->askedEnd = 0;  // it is home without the photo
                return;
            }
            glide->isThere = false;  // it sets off as the newest
            // The reference must not point into photo->glides, whose elements shift here. Callers
            // pass one from a list of their own.
            std::erase(photo->glides, glide);
            photo->glides.push_back(glide);
        }
        Settle(*photo);
    }

    // While the newest heads for 0, the one before it decides.
    void Settle(Photo& photo) {
        // Suppose A leads from 0 to 1 and B from 1 to 2. If A is called back first, the loop ends
        // at B and the photo still belongs to 2. When B is called back too, B gives place 1, the
        // loop goes on to A, whose end differs from the one asked for, and the photo belongs to 0.
        for (const GlidePtr& glide : photo.glides | std::views::reverse) {
            const bool moves = glide->end != glide->askedEnd && IsAt(photo, glide->GetPlace());
            glide->end = glide->askedEnd;
            if (moves) {
                NotePlace(photo, glide->GetPlace());
            }
            if (glide->end == 1) {
                return;
            }
        }
    }

    // ---- Requests

    GlidePtr Begin(Photo& photo, int duration) {
        // Null means that nothing was sent: the photo has no place to start from, or the draw gave
        // the one where it is. Callers have to check for it, and they also start the animation.
        const int place = Pick(kFrames);
        if (photo.place == kNowhere || photo.place == place) {
            return nullptr;
        }
        Tell(photo) << " is sent from " << photo.place << " to " << place;
        const auto animation = frames[place]->CreateControlAnimation(duration / kFramesPerSecond, photo.scene);
        // The glide takes photo.place as its home, so it is recorded before NotePlace overwrites
        // that.
        photo.glides.push_back(std::make_shared<Glide>(animation, &photo, photo.place, place));
        NotePlace(photo, place);
        return photo.glides.back();
    }

    void Send(Photo& photo) {
        // Lasts 4 to 20 frames, which LetAllArrive relies on when it waits for 22.
        if (const GlidePtr glide = Begin(photo, 4 + Pick(17))) {
            glide->animation->Play();
        }
    }

    void SendTogether() {
        together.clear();
        bundle = FxAnimationBundle::CreateAnimationBundle();
        const int first = Pick(kPhotos);
        // Two neighbours, the last one paired with photo 0, glide for different times, so one
        // arrives while the bundle still plays. If Begin declines, the bundle holds fewer.
        for (const auto& [photo, duration] : {std::pair(first, 14), std::pair((first + 1) % kPhotos, 20)}) {
            if (const GlidePtr glide = Begin(photos[photo], duration)) {
                bundle->AddAnimation(glide->animation);
                together.push_back(glide);
            }
        }
        story << ", together";
        bundle->Play();
    }

    void MoveRow() {
        // The time may be the one that the row already has, which makes a glide with equal home
        // and target.
        const int time = Pick(2) * kUnfolded;
        story << "\nrow is sent from " << rowTime << " to " << time;
        const auto animation = row->CreateControlAnimation(20 / kFramesPerSecond, time == 0 ? u"Intro" : u"End");
        rowGlides.push_back(std::make_shared<Glide>(animation, nullptr, rowTime, time));
        rowTime = time;
        animation->Play();
    }

    void Turn(IFxAnimation& animation, const Glides& glides, int end) {
        for (const GlidePtr& glide : glides) {
            glide->photo ? Tell(*glide->photo) : story << "\nrow";
            story << " heads for " << glide->home << " or " << glide->target << ": " << end;
            NoteEnd(glide, end);
        }
        // Comes after the notes, because the listener reads askedEnd when the animation stops.
        // Playing from the current share lets it turn in mid-air without a jump.
        animation.Play(IFxAnimation::CURRENT_PLAYBACK_PERCENTAGE, static_cast<RealFloat>(end));
    }

    void Turn(const Glides& glides, int end) {
        if (const GlidePtr glide = FindDecisive(glides)) {
            Turn(*glide->animation, {glide}, end);
        }
    }

    void TurnTogether(int end) {
        // The bundle is turned only if each of its glides decides for its photo. The photo pointer
        // can be followed here, as the row's glides are never put into together.
        const auto decides = [](const GlidePtr& glide) { return glide == FindDecisive(glide->photo->glides); };
        if (!together.empty() && std::ranges::all_of(together, decides)) {
            Turn(*bundle, together, end);
        }
    }

    // Any that is not finished, not only the one that decides.
    GlidePtr PickGlide(const Photo& photo) {
        Glides glides = photo.glides;
        std::erase_if(glides, [](const GlidePtr& glide) { return glide->isThere && glide->end == 1; });
        return glides.empty() ? nullptr : glides[Pick(static_cast<int>(glides.size()))];
    }

    void TurnAny(Photo& photo) {
        if (const GlidePtr glide = PickGlide(photo)) {
            Turn(*glide->animation, {glide}, Pick(2));
        }
    }

    // Moves without a glide, so the photo may jump, and one that is displaced counts as gone at
    // once and not as leaving.
    void PutInto(Photo& photo, int place) {
        Tell(photo) << " is put into " << place;
        frames[place]->SetScene(photo.scene);
        NotePlace(photo, place, /*glides=*/false);
        photo.seen.reset();
    }

    void Swipe(Photo& photo) {
        if (const GlidePtr glide = FindDecisive(photo.glides)) {
            // Maps 0 to 0.1 and 1 to 0.9, so a swipe moves the photo without putting it at either
            // end, which would be an arrival.
            const RealFloat percentage = 0.1f + 0.8f * glide->animation->GetPlaybackPercentage();
            Tell(photo) << " is swiped to " << percentage;
            photo.seen.reset();
            glide->animation->SetPlaybackPercentage(percentage);
        }
    }

    void PauseOrProceed(Photo& photo) {
        if (const GlidePtr glide = FindDecisive(photo.glides)) {
            // Nothing is noted, because a pause does not change where the photo belongs.
            // LetAllArrive plays a paused glide again.
            const bool pauses = Pick(2) == 0;
            Tell(photo) << (pauses ? " pauses" : " proceeds");
            pauses ? glide->animation->Pause() : glide->animation->Proceed();
        }
    }

    // The newest leaves the photo where it belongs by then, and any other leaves it alone.
    void End(Photo& photo) {
        const GlidePtr glide = PickGlide(photo);
        if (!glide || glide->isThere) {
            return;
        }
        // Ending the glide that decides may take the photo straight to its place; ending any other
        // must not be seen, so there the check for jumps stays on.
        if (glide == FindDecisive(photo.glides)) {
            photo.seen.reset();
        }
        // Read before the switch, which may let go of the animation. At share 0 the glide has not
        // taken the photo away from its home, so the older ones carry on.
        bool olderGoOn = glide->animation->GetPlaybackPercentage() == 0;
        // With together empty, TurnTogether asks nothing more of a bundle that contained this
        // glide.
        together.clear();
        bundle = nullptr;
        Tell(photo) << "'s glide from " << glide->home << " to " << glide->target;
        switch (Pick(3)) {
            case 0:
                story << " is closed";
                glide->animation = nullptr;
                break;
            case 1:
                story << " stops";
                glide->animation->Stop();
                break;
            case 2:
                story << " is reset";
                glide->animation->Reset();
                // A reset takes the photo home even if a newer glide had decided, so the place is
                // noted and the jump allowed in this case too.
                NotePlace(photo, glide->home);
                photo.seen.reset();
                olderGoOn = true;
                break;
        }
        if (olderGoOn) {
            std::erase(photo.glides, glide);
            Settle(photo);
        } else {
            // Marked as finished at 1 even if it was heading for 0, since that makes FindDecisive
            // and PickGlide pass it by, and its animation may be null by now. The photo's noted
            // place stays as it is.
            glide->isThere = true;
            glide->askedEnd = glide->end = 1;
        }
    }

    void AskForAnything() {
        // The cases must cover 0 to 13. Sending and turning have three numbers each and so come up
        // three times as often as any other request.
        switch (Pick(14)) {
            case 0:
            case 1:
            case 2:
                return Send(PickPhoto());
            case 3:
            case 4:
            case 5:
                return TurnAny(PickPhoto());
            case 6:
                return SendTogether();
            case 7:
                return TurnTogether(Pick(2));
            case 8:
                return MoveRow();
            case 9:
                return Turn(rowGlides, Pick(2));
            case 10:
                return PutInto(PickPhoto(), Pick(kFrames));
            case 11:
                return Swipe(PickPhoto());
            case 12:
                return PauseOrProceed(PickPhoto());
            case 13:
                return End(PickPhoto());
        }
    }

    // ---- What is seen

    // Without time nothing moves, whatever was asked for or has ended. And no photo ever leaves the wall.
    void Look(bool timeHasPassed) {
        constexpr RealFloat kMargin = 30;  // where a swipe may pull it
        const AutoHostLock lock;
        for (Photo& photo : photos) {
            const Vector3 now = photo.scene->GetDescendant<FxNodeControl>(u"Dot")->GetWorldPosition();
            // The position is stored before photos without a place are skipped, so a later look
            // compares with where the photo last was. After a permitted jump there is none, and
            // the photo is compared with itself.
            const Vector3 before = std::exchange(photo.seen, now).value_or(now);
            if (photo.place == kNowhere) {
                continue;
            }
            // The tolerance of 0.1 absorbs rounding. Movement is a fault only when no time has
            // passed, while leaving the wall is one at any moment.
            const bool jumps = !timeHasPassed && std::hypot(now.x - before.x, now.y - before.y) > 0.1f;
            const bool isOnWall = now.x > -kMargin && now.x < kWall.x + kMargin &&  //
                                  now.y > -kMargin && now.y < kWall.y + kMargin;
            EXPECT_TRUE(isOnWall && !jumps) << "photo " << &photo - photos << " comes from " << before.x << ' '
                                            << before.y << " to " << now.x << ' ' << now.y;
        }
    }

    void Watch(int steps) {
        // A step of no time lets requests take effect without moving anything, so a jump seen here
        // comes from the request. The same is done after each frame, for whatever ended in it.
        host.Step(0);
        Look(/*timeHasPassed=*/false);
        for (int step = 0; step < steps; ++step) {
            StepFrames(1);
            story << " .";
            Look(/*timeHasPassed=*/true);
            host.Step(0);
            Look(/*timeHasPassed=*/false);
        }
    }

    // Whatever is taken back leaves its photo to the glide before.
    void LetAllArrive() {
        // The first round may call the deciding glides home, which hands their photos to older
        // ones; the second sends whatever then decides to its target. The 22 frames outlast the
        // longest glide of 20.
        for (const int end : {Pick(2), 1}) {
            Turn(rowGlides, end);
            for (Photo& photo : photos) {
                Turn(photo.glides, end);
            }
            Watch(22);
        }
    }

    void ExpectAllInPlace() {
        EXPECT_EQ(row->GetFrame(), rowTime);
        for (int index = 0; index < kFrames; ++index) {
            SCOPED_TRACE(Format(u"frame %d", index));
            // NotePlace keeps places distinct, so the first match is the only one.
            const Photo* photo = std::ranges::find(photos, index, &Photo::place);
            const bool isEmpty = photo == std::end(photos);
            EXPECT_EQ(frames[index]->GetScene(), isEmpty ? nullptr : photo->scene);
            EXPECT_EQ(frames[index]->GetNode()->GetChildren().size(), isEmpty ? 0u : 1u) << "drawn there";
            if (!isEmpty) {
                // Frame 5 is expected at x 780 when the row is unfolded and at 300 otherwise.
                const Vector3 place = kPlaces[index] + (index == kFrames - 1 && rowTime != 0 ? kUnfoldedBy : Vector3());
                EXPECT_EQ(photo->scene->GetParent(), frames[index]);
                // This is the position from the last Look, so the check has to follow a Watch.
                EXPECT_NEAR(photo->seen->x, place.x, 0.1f);
                EXPECT_NEAR(photo->seen->y, place.y, 0.1f);
            }
        }
        for (const Photo& photo : photos) {
            // Also catches a photo that lost its place but still hangs in some frame.
            EXPECT_EQ(photo.place == kNowhere, !photo.scene->GetParent());
        }
    }

    // To replay one that has failed, begin with its seed.
    template <class Requests>
    void TellStories(int count, Requests ask) {
        constexpr int kFirstSeed = 1;
        // Ends at the first seed that fails, so the story printed is the one that went wrong and
        // not a later one.
        for (int seed = kFirstSeed; seed < kFirstSeed + count && !HasFailure(); ++seed) {
            StartAnew(seed);
            ask();
            LetAllArrive();
            ExpectAllInPlace();
            EXPECT_FALSE(HasFailure()) << "seed " << seed << story.str();
        }
    }

    std::mt19937 random;
    // The requests since StartAnew, with a dot for each frame watched between them.
    std::ostringstream story;

    Ref<FxTimelineControl> row;
    std::vector<Ref<FxSceneContainer>> frames;
    Photo photos[kPhotos];
    // Where the row belongs, either 0 or kUnfolded, even while it is still moving there.
    int rowTime = 0;
    Glides rowGlides;
    Ref<FxAnimationBundle> bundle;
    Glides together;  // what is in the bundle
};

TEST_F(GlideModel, allStandsWhereItWasLastSentAndNothingJumps) {
    TellStories(200, [this] {
        for (int requests = 0; requests < 12 && !HasFailure(); ++requests) {
            AskForAnything();
            // Waits 0 to 7 frames, less than many glides last, so requests often meet photos in
            // mid-air.
            Watch(Pick(8));
        }
    });
}

TEST_F(GlideModel, aPhotoThatIsSentOnInMidAirIsCalledBackInAnyOrder) {
    TellStories(100, [this] {
        // Up to three glides pile up on one photo, as a draw of its own place sends nothing. The
        // short waits let a later one begin before an earlier one has arrived.
        for (int glides = 0; glides < 3; ++glides) {
            Send(photos[0]);
            Watch(Pick(8));
        }
        for (int turns = 0; turns < 5; ++turns) {
            // Picks any unfinished glide and either end, so older ones are often called back
            // before the newest.
            TurnAny(photos[0]);
            Watch(Pick(3));
        }
    });
}

}
}
