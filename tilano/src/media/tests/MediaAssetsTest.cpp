/*
 * Checks how image sequences, embedded files, media effects and sound nodes behave when they are
 * saved, loaded, copied and played. Clips and scenes are written to bytes and read back, so most
 * expectations are about the loaded object and not the one that was built. Textures carry their
 * place in the sequence as their ID, which lets a test name the picture that a slot or a material
 * shows. The libraries are reached through a singleton, so a clip has to be added there before a
 * scene that refers to it by ID is loaded.
 */
#include "content/LibraryManager.h"
#include "drawables/Sprite.h"
#include "media/ImageSequencePlayer.h"
#include "media/MediaEffect.h"
#include "media/Sound.h"
#include "media/tests/Fakes.h"
#include "testing/CapturedTraces.h"
#include "testing/engine/Content.h"
#include "testing/engine/SceneFiles.h"
#include "testing/engine/Stage.h"
#include "testing/engine/TestHost.h"
#include "testing/engine/ToolEngine.h"

#include <gtest/gtest.h>

namespace morvik::tilano {
namespace {

// Five textures, whose IDs are their places, at ten a second.
Ref<MediaClip> MakeSequence(int playbackMode) {
    const auto clip = MakeRef<MediaClip>();
    clip->Type = MediaClip::kImageSequence;
    clip->PlaybackMode = playbackMode;
    clip->FramesPerSecond = 10;
    List<Ref<Texture>> textures;
    for (uint32_t id = 0; id < 5; ++id) {
        // The single RGBA pixel is made of the four bytes of the ID, so the textures differ in
        // content as well as in ID.
        textures.push_back(Texture::CreateTexture(1, 1, TextureFormat::RGBA8888, &id, sizeof id));
        textures.back()->ID = id;
    }
    clip->ImageSequence.Set(textures);
    return clip;
}

Ref<MediaClip> SavedAndLoaded(MediaClip& clip) {
    const auto in = test::MakeContent([&](Serializer& out) { clip.Save(out); });
    const auto loaded = MakeRef<MediaClip>();
    // The reader has to step into the node before the clip can load from it. A failure is only
    // noted here, and the caller still gets a clip.
    EXPECT_TRUE(in->PushNode("Type") && loaded->Load(*in));
    return loaded;
}

struct MediaAssets : testing::Test {
    test::TestHost host;
    test::ToolEngine engine{&host};
    test::CapturedTraces traces;
};

TEST_F(MediaAssets, aSequenceLoopsOrStopsAtItsLastTexture) {
    // At ten a second, 0.41 s and 0.49 s both fall on texture 4. 0.74 s is place 7, which a loop
    // turns into 7 - 5 = 2, while the other mode stays at 4.
    for (const auto& [mode, expected] : {std::pair(MediaClip::kLoop, std::vector{0, 4, 4, 2}), {0, {0, 4, 4, 4}}}) {
        const auto slot = MakeRef<Slot>();
        const Ref<IMediaPlayer> player = CreateImageSequencePlayer();
        player->BindToTexture(slot);
        // The second save must first read the textures that the first load left in the file.
        ASSERT_TRUE(player->Load({.mediaClip = SavedAndLoaded(*SavedAndLoaded(*MakeSequence(mode)))}) &&
                    player->Play());

        std::vector<int> shown;
        for (const RealFloat time : {0.0f, 0.41f, 0.49f, 0.74f}) {
            player->Update(time);
            shown.push_back(slot->Shown());
        }
        EXPECT_EQ(shown, expected);
        // A texture that is already shown is not set again: the loop sets 0, 4 and 2, the other
        // mode 0 and 4.
        EXPECT_EQ(slot->changes, mode == MediaClip::kLoop ? 3 : 2);
    }
}

TEST_F(MediaAssets, aNewLocationAndANewSequenceShowTheirFirstTextureToo) {
    const Ref<IMediaPlayer> player = CreateImageSequencePlayer();
    // Gives what a fresh slot shows after one update, and then what the same slot shows after it
    // was emptied and another sequence was loaded. The second call starts with a player that has
    // already shown texture 0 elsewhere, so it fails if the player skips a texture merely because
    // it was its last one.
    const auto shownAtStart = [&] {
        const auto slot = MakeRef<Slot>();
        player->BindToTexture(slot);
        player->Update(0);
        const int first = slot->Shown();
        slot->texture.reset();
        player->Load({.mediaClip = MakeSequence(0)});
        player->Play();
        player->Update(0);
        return std::pair(first, slot->Shown());
    };
    ASSERT_TRUE(player->Load({.mediaClip = MakeSequence(0)}) && player->Play());
    EXPECT_EQ(shownAtStart(), std::pair(0, 0));
    EXPECT_EQ(shownAtStart(), std::pair(0, 0));
}

TEST_F(MediaAssets, aSequencePlayerRefusesWhatIsOutOfTurn) {
    const Ref<IMediaPlayer> player = CreateImageSequencePlayer();
    // A load without a clip is refused and leaves the player unloaded, which is why Play then
    // complains that Load has not been called.
    EXPECT_FALSE(player->Load({}));
    EXPECT_FALSE(player->Play());
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Load has not been called\n"));

    EXPECT_TRUE(player->Load({.mediaClip = MakeSequence(0)}) && player->Play() && player->Pause());
    // Only the first Pause after Play succeeds; the second is refused with a trace and does not
    // count as harmless.
    EXPECT_FALSE(player->Pause());
    EXPECT_TRUE(traces.Contains(TraceLevel::Error, "Not playing or already paused\n"));
}

TEST_F(MediaAssets, aSequenceHoldsNothingUpInItsNextRound) {
    const auto scene = test::AddNode<Timeline>(nullptr, u"Scene");
    const auto media = test::AddNode<Media>(scene, u"Clip");
    const auto slot = MakeRef<Slot>();
    media->InFrame = 0;
    media->Duration = media->MediaDuration = 5;
    media->FramesPerSecond = 10;
    media->SetMediaClip(MakeSequence(0));
    media->BindToTexture(slot);
    ASSERT_TRUE(media->LoadForLater());

    test::RecordingDevice device;
    // The node and the clip both run at ten a second, so timeline frame n shows texture n. The
    // steps from 4 back to 0 begin another round.
    for (const int frame : {0, 3, 4, 0, 4, 0}) {
        slot->texture.reset();  // as another clip may have used it
        media->Update(device, 0, static_cast<RealFloat>(frame), true);
        EXPECT_EQ(slot->Shown(), frame);
    }
    // The host counts its holds, and going back to the start must not add one.
    EXPECT_EQ(host.holds, 0);
}

TEST_F(MediaAssets, anEmbeddedFileHasAnOffsetOnlyWhileItLiesInItsContentFile) {
    const auto clip = MakeRef<MediaClip>();
    clip->Data = Binary("film", 4);
    EXPECT_FALSE(clip->Data.GetOffset());

    const auto loaded = SavedAndLoaded(*clip);
    // The offset counts from the start of the whole content file, so the four bytes found there
    // must equal the embedded data.
    const auto file = loaded->Data.GetContentFile()->GetFileBytes();
    EXPECT_EQ(Binary(&file[loaded->Data.GetOffset().value()], 4), clip->Data.Value());

    // Assigning new bytes cuts the tie to the content file, even though the bytes are the same as
    // before.
    loaded->Data = clip->Data.Value();
    EXPECT_FALSE(loaded->Data.GetOffset());
}

TEST_F(MediaAssets, aMediaEffectPlaysOnASpriteOrInAMaterialsSlotAlsoInACopyOfItsScene) {
    const auto clip = MakeSequence(0);
    clip->ID = 7;
    // The saved effect refers to its clip by the ID 7, so the library must hold the clip when the
    // scene is loaded.
    LibraryManager::Instance().GetCurrentMediaClipLibrary().Add(clip, false);
    const auto media = MakeRef<Media>();
    media->InFrame = 0;
    media->Duration = 5;
    media->MediaDuration = 5;
    media->FramesPerSecond = 10;
    const auto effect = MakeRef<MediaEffect>();
    effect->MediaClipID = 7;
    effect->MediaNode = media;

    const auto scene = test::AddNode<Timeline>(nullptr, u"Scene");
    test::AddNode<Sprite>(scene, u"Without a slot's name")->AddEffect(effect);
    ClassFactory::Instance().AddType<test::Box>(u"Box");
    const auto renderable = test::AddNode<test::Box>(scene, u"With one");
    renderable->MaterialInstance.SetMaterial(materials::kTexture);
    effect->MaterialTextureNameID = blocks::kDiffuseMap;
    renderable->AddEffect(effect);
    const auto loaded = test::LoadScene(test::SceneBytes(*scene));

    test::RecordingDevice device;
    // Updates both children of a scene and looks at the diffuse texture of each. Node and clip run
    // at ten a second, so frame 3.5 is 0.35 s and shows texture 3. A failed ASSERT leaves this
    // lambda, not the test.
    const auto expectShown = [&](const Ref<Node>& shownScene, RealFloat frame, uint32_t picture) {
        ASSERT_EQ(shownScene->GetChildren().size(), 2);
        for (const Ref<Node>& child : shownScene->GetChildren()) {
            child->Update(device, 0, frame, true);
            const auto& material = tilano_cast<RenderableNode>(child)->MaterialInstance;
            const Ref<Texture> shown = material.GetTexture(blocks::kDiffuseMap);
            ASSERT_TRUE(shown);
            EXPECT_EQ(shown->GetID(), picture);
        }
    };
    expectShown(loaded, 3.5f, 3);
    const Ref<Node> copy = loaded->CloneRecursive();
    expectShown(copy, 1.5f, 1);
    // The original is asked again after its copy has played, so a copy that shares its playing
    // state or its material with the original would show up here.
    expectShown(loaded, 4.5f, 4);
}

TEST_F(MediaAssets, aMediaEffectWithoutItsClipIsLeftOut) {
    const auto scene = test::AddNode<Timeline>(nullptr, u"Scene");
    const auto effect = MakeRef<MediaEffect>();
    // The test adds no clip under this ID. The loader then drops the effect, keeps the scene, and
    // names the ID in hexadecimal in its warning.
    effect->MediaClipID = 0xbeef;
    scene->AddEffect(effect);

    EXPECT_TRUE(test::LoadScene(test::SceneBytes(*scene))->GetEffects().empty());
    EXPECT_TRUE(traces.Contains(TraceLevel::Warning, "library lookup failed. beef\n"));
}

TEST_F(MediaAssets, aSoundNodeIsLeftOutOfItsSceneButItsClipIsLoaded) {
    const auto clip = MakeRef<SoundClip>();
    clip->ID = 7;
    clip->Waveform = Binary("wave", 4);
    SoundClipLibrary& library = LibraryManager::Instance().GetCurrentSoundClipLibrary();
    library.Add(clip, false);
    const auto scene = test::AddNode<Timeline>(nullptr, u"Scene");
    const auto sound = test::AddNode<Sound>(scene, u"Sound");
    sound->SoundClipID = 7;
    EXPECT_EQ(tilano_cast<Sound>(sound->Clone())->GetSoundClip(), clip);
    // The bytes are taken while the library still has the clip. After the Clear, a clip found
    // under ID 7 can only have come from loading them.
    const std::string bytes = test::SceneBytes(*scene);
    library.Clear();

    EXPECT_TRUE(test::LoadScene(bytes)->GetChildren().empty());
    EXPECT_EQ(library.FindRef(7)->Waveform.Value(), clip->Waveform.Value());
}

}
}
