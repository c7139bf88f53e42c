/*
 * Checks the audio module on a test stage whose time the tests move on themselves. The fixture
 * provides and initializes the module, then adds four entries: a short effect, one with a
 * cooldown, one without clips and a loop. A test starts sounds by name, lets time pass and reads
 * the outcome from the handle. A refused start shows as a stopped handle, not as an exception.
 */
#include "framework/core/audio/KvAudio.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "framework/core/app/KvApp.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

class KvAudioTest : public testing::Test {
 protected:
  KvAudioTest() {
    module.Initialize();
    audio.AddCustomConfig({{
        {.soundName = "click", .audioClips = {"sfx_padlock"}, .audioGroup = "Effects", .isLoop = false},
        {.soundName = "slow",
         .audioClips = {"sfx_padlock"},
         .audioGroup = "Effects",
         .isLoop = false,
         .simultaneous = 9,
         .cooldown = 250},
        {.soundName = "silent", .audioGroup = "Effects"},
        {.soundName = "loop", .audioClips = {"sfx_haul_truck_loop"}, .audioGroup = "Effects"},
    }});
  }

  Testing::Stage stage;
  // Declared after the stage, which its initializer uses. The tests start sounds through the
  // interface below, because the overrides in KvAudio declare no default arguments.
  KvAudio& module = stage.Runtime().Provide<IAudioManager, KvAudio>();
  IAudioManager& audio = module;
};

TEST_F(KvAudioTest, ASoundPlaysToItsEndAndItsPlayerIsUsedAgain) {
  const auto players = [] { return System<Scenes>().FindAll<AudioSource>().size(); };
  const size_t before = players();
  for (int i = 0; i < 5; ++i) {
    const KvAudioHandle click = audio.PlaySound("click");
    int stops = 0;
    const Subscription subscription = click.OnStop().Listen([&] { ++stops; });
    EXPECT_TRUE(click.IsPlaying());
    stage.Pass(0.5);  // it lasts 0.3 seconds
    EXPECT_TRUE(click.IsStopped());
    EXPECT_FALSE(audio.IsSoundPlaying("click"));
    EXPECT_EQ(stops, 1);
  }
  EXPECT_EQ(players(), before);
}

// click keeps the default simultaneous of 1, so two copies play and the third is refused. Stopping
// the first leaves one, which admits an additive start; the last start isn't additive and fails
// while a copy plays.
TEST_F(KvAudioTest, OneMoreCopyThanAllowedPlaysAtOnce) {
  const KvAudioHandle first = audio.PlaySound("click");
  EXPECT_TRUE(audio.PlaySound("click").IsPlaying());
  EXPECT_EQ(audio.PlaySound("click").Name(), "Invalid handle");
  first.Stop();
  EXPECT_TRUE(audio.PlaySound(first).IsPlaying()) << "a place is free";
  EXPECT_TRUE(audio.PlaySound("click", false).IsStopped()) << "others play";
}

// After 100 ms the cooldown of 250 still refuses a start; after 300 ms it has run out. The last
// start follows at once and plays, since it isn't additive.
TEST_F(KvAudioTest, ACooldownHoldsBackAdditiveStarts) {
  EXPECT_TRUE(audio.PlaySound("slow").IsPlaying());
  stage.Pass(0.1);
  EXPECT_TRUE(audio.PlaySound("slow").IsStopped());
  stage.Pass(0.2);
  EXPECT_TRUE(audio.PlaySound("slow").IsPlaying());
  audio.StopAllSounds("slow");
  EXPECT_TRUE(audio.PlaySound("slow", false).IsPlaying());
}

TEST_F(KvAudioTest, ALoopPlaysThroughSceneChangesUntilItsHandleStopsIt) {
  System<Scenes>().Register("Next", [](Object&) {});
  const KvAudioHandle loop = audio.PlaySound("loop");
  stage.Open("Next");
  stage.Pass(60, 0.5);
  EXPECT_TRUE(loop.IsPlaying());
  loop.Pause();
  EXPECT_TRUE(loop.IsPaused());
  EXPECT_TRUE(audio.IsSoundPlaying("loop"));
  loop.Resume();
  EXPECT_TRUE(loop.IsPlaying());
  loop.Stop();
  EXPECT_TRUE(loop.IsStopped());
  EXPECT_FALSE(audio.IsSoundPlaying("loop"));

  loop.Stop();
  EXPECT_TRUE(stage.Log().back().contains("[KvAudio]: Invalid handle!"));
}

TEST_F(KvAudioTest, WhatCantBePlayedIsLoggedAndThrowsNothing) {
  stage.ExpectLog("KvAudio: invalid sound id nothing");
  EXPECT_TRUE(audio.PlaySound("nothing").IsStopped());
  for (const int variation : {-1, 0}) {
    stage.ExpectLog("silent has no");
    EXPECT_TRUE(audio.PlaySound("silent", true, variation).IsStopped());
  }
  // Variations count from 0, so click, with its single clip, has only number 0.
  stage.ExpectLog("click has no 1");
  EXPECT_TRUE(audio.PlaySound("click", true, 1).IsStopped());
}

TEST_F(KvAudioTest, AListenerMayStartTheSoundAgain) {
  const KvAudioHandle first = audio.PlaySound("click", false);
  KvAudioHandle second;
  // This works only if the first click has left the active sounds before OnStop fires, because a
  // start that isn't additive is refused while a copy plays.
  const Subscription subscription = first.OnStop().Listen([&] { second = audio.PlaySound("click", false); });
  stage.Pass(0.32);
  EXPECT_TRUE(first.IsStopped());
  EXPECT_TRUE(second.IsPlaying());
  module.Shutdown();
  EXPECT_TRUE(second.IsStopped());
}

TEST_F(KvAudioTest, RemovedSoundsStopAndAreUnknown) {
  const KvAudioHandle loop = audio.PlaySound("loop");
  audio.RemoveAudioConfigEntry("loop");
  EXPECT_TRUE(loop.IsStopped());
  stage.ExpectLog("invalid sound id loop");
  audio.PlaySound("loop");
}

TEST_F(KvAudioTest, TheGamesOwnSoundsAreThere) {
  const auto* group = System<AudioMixer>().FindGroup("Music");
  EXPECT_TRUE(audio.PlaySound("mus_gavelon_menu_loop").IsLoop());
  const auto sources = System<Scenes>().FindAll<AudioSource>();
  EXPECT_TRUE(
      std::ranges::any_of(sources, [&](auto* source) { return source->IsPlaying() && source->Group == group; }));
  for (const auto& [name, clip] : System<AudioClips>().All()) {
    const KvAudioHandle sound = audio.PlaySound(name, false);
    // The menu music still plays from above, so its second start is refused, and the invalid
    // handle reports no loop.
    EXPECT_EQ(sound.IsLoop(), name != "mus_gavelon_menu_loop" && clip->Loops()) << name;
    if (sound.IsPlaying()) sound.Stop();
  }
}

}  // namespace
}  // namespace KvKit
