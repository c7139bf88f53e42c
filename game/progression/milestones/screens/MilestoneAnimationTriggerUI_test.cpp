#include "game/progression/milestones/screens/MilestoneAnimationTriggerUI.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "game/progression/milestones/screens/ObjectToHudAnimationUI.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// A screen with a trophy bar, and levels at 0, 100, 250 and 500 trophies.
class TrophySequenceTest : public testing::Test {
 protected:
  void Open() {
    int rank = 0;
    for (int trophies : {0, 100, 250, 500})
      stage.GetService<MilestoneRepository>().AddConfig({.rank = rank++, .trophies = trophies});
    System<Scenes>().Register(
        "Trophies", [this](Object& root) { sequence = AddTrophySequence(root, AddTrophyBar(root).At(Anchor::Top)); });
    stage.Open("Trophies");
    stage.Pass(0.2);
  }
  void Open(int rank, int trophies, std::optional<int> pending = {}) {
    SetBalances(rank, trophies);
    if (pending) Model().SetTrophiesEarned(*pending);
    Open();
  }
  void SetBalances(int rank, int trophies) {
    stage.ChangePlayer([&](auto& player) {
      player.currencies.rank = rank;
      player.currencies.trophies = trophies;
    });
    stage.GetService<CurrencyModel>().InvalidateCache();
  }
  void Sell(int earned, int rank, int trophies) {
    SetBalances(rank, trophies);
    Model().AddTrophiesEarned(earned);
    stage.GetService<SignalDispatcher>().Dispatch(ProgressionTrophiesRankEarnedSignal{earned, 0, trophies, rank});
  }

  MilestoneProgressionModel& Model() { return stage.GetService<MilestoneProgressionModel>(); }

  // "level | text | fill"
  static std::string Describe(const MilestonesTrophiesBarUI& bar) {
    return fmt::format("{} | {} | {:.3f}", bar.star->number->Text(), bar.sliderTxt->Text(),
                       bar.trophiesSlider->Value());
  }
  std::string Bar() const { return Describe(*sequence->milestonesHudBarUI); }
  static bool IsPopupOpen() { return System<Scenes>().IsLoaded(SceneNameConstants::MilestoneAchievedPopUp); }
  static auto Icons() { return System<Scenes>().FindAll<ObjectToHudAnimationUI>(); }

  std::string WaitForPopup() {
    stage.PassUntil(IsPopupOpen);
    stage.Pass(0.4);
    return stage.TextOf("Popup/Level");
  }
  // Collects every popup until no sequence plays, and returns their levels.
  std::string PlayToEnd() {
    std::string levels;
    const auto needsPlayer = [&] { return IsPopupOpen() || !sequence->IsPlaying(); };
    for (stage.PassUntil(needsPlayer, 20); IsPopupOpen(); stage.PassUntil(needsPlayer, 20)) {
      levels += WaitForPopup() + " ";
      stage.Tap("Collect");
      stage.PassUntil([] { return !IsPopupOpen(); });
    }
    stage.Pass(0.2);
    return levels;
  }

  Testing::GameStage stage;
  Ref<MilestoneAnimationTriggerUI> sequence;
};

TEST_F(TrophySequenceTest, TheBarShowsTheStateBeforeThePendingTrophies) {
  Open();
  const struct {
    int rank, trophies, pending;
    std::string bar;
  } cases[] = {
      {1, 180, 0, "2 | 180 / 250 | 0.533"},   {3, 510, 0, "MAX |  | 1.000"},
      {2, 280, 100, "2 | 180 / 250 | 0.533"}, {3, 600, 50, "MAX |  | 1.000"},
      {3, 510, 60, "3 | 450 / 500 | 0.800"},  {0, 0, 0, "1 | 0 / 100 | 0.000"},
  };
  for (const auto& [rank, trophies, pending, bar] : cases) {
    SetBalances(rank, trophies);
    Model().SetTrophiesEarned(pending);
    stage.GetService<SignalDispatcher>().Dispatch<OnUpdateProgression>();
    stage.Pass(0.2);
    EXPECT_EQ(Bar(), bar);
  }
}

TEST_F(TrophySequenceTest, TheBarReadsTheBalancesOnlyWhenItIsTold) {
  Open(1, 180);
  SetBalances(1, 220);
  stage.Await(stage.GetService<CurrencyModel>().Get());
  Object& bar = sequence->milestonesHudBarUI->GetObject();
  bar.SetActive(false);
  sequence->Refresh();
  EXPECT_EQ(Bar(), "2 | 180 / 250 | 0.533");

  bar.SetActive(true);
  sequence->Refresh();
  EXPECT_EQ(Bar(), "2 | 220 / 250 | 0.800");

  stage.GetService<CurrencyModel>().SwitchToOfflineDao();
  stage.Pass(0.1);
  EXPECT_EQ(Bar(), "1 | 0 / 100 | 0.000");
}

TEST_F(TrophySequenceTest, TwoLevelsOpenTwoPopupsOnBothBars) {
  Open(2, 300, 220);
  sequence->milestonesTrophiesBarUi = AddTrophyBar(sequence->GetObject(), "SecondBar");
  EXPECT_EQ(Bar(), "1 | 80 / 100 | 0.800");
  const Task<> playing = sequence->TriggerTrophiesToHud();
  stage.PassUntilShown("+220");
  stage.PassUntil([] { return KvApp::Audio().IsSoundPlaying("sfx_xp_earned"); });
  stage.PassUntil([] { return !Icons().empty(); });
  EXPECT_EQ(Icons().size(), 10);
  stage.PassUntil([] { return KvApp::Audio().IsSoundPlaying("sfx_xp_collect"); });
  EXPECT_TRUE(Icons().empty());

  EXPECT_EQ(WaitForPopup(), "2");
  EXPECT_TRUE(KvApp::Audio().IsSoundPlaying("sfx_level_up"));
  EXPECT_EQ(Bar(), "2 | 100 / 250 | 0.000");
  EXPECT_EQ(Describe(*sequence->milestonesTrophiesBarUi), Bar());
  EXPECT_EQ(Model().GetNewTrophies(), 220) << "until the player has collected the level";
  EXPECT_FALSE(KvPlayerPrefs::GetOrDefault("UnlockLevelDialog", true));
  EXPECT_TRUE(playing.IsRunning());

  EXPECT_EQ(PlayToEnd(), "2 3 ");
  EXPECT_TRUE(playing.HasSucceeded());
  EXPECT_EQ(Bar(), "3 | 300 / 500 | 0.200");
  EXPECT_FALSE(Model().HasNewTrophies());
  EXPECT_EQ(std::ranges::count_if(stage.Events, [](auto& event) { return event.starts_with("milestone_unlocked"); }),
            2);
}

TEST_F(TrophySequenceTest, OneTrophyFliesAsOneIconToTheBar) {
  Open(1, 180, 1);
  sequence->TriggerTrophiesToHud();
  stage.PassUntil([] { return !Icons().empty(); });
  ASSERT_EQ(Icons().size(), 1);
  const Ref<Widget> icon = Icons().front()->GetObject().GetWidget();
  Vector2 last;
  stage.PassUntil([&] { return icon ? (last = icon->ScreenPosition(), false) : true; });
  const Vector2 target = stage.Find("TrophyBar/Trophy")->ScreenBounds().Center();
  EXPECT_NEAR(last.x, target.x, 1);
  EXPECT_NEAR(last.y, target.y, 1);
}

TEST_F(TrophySequenceTest, KilledInAPopupTheNextStartPlaysItAgain) {
  Open(2, 300, 220);
  sequence->TriggerTrophiesToHud();
  EXPECT_EQ(WaitForPopup(), "2");
  stage.Tap("Collect");
  stage.PassUntil([] { return !IsPopupOpen(); });
  EXPECT_EQ(WaitForPopup(), "3");
  stage.Kill();
  Open();
  sequence->TriggerTrophiesToHud();
  EXPECT_EQ(PlayToEnd(), "3 ");
  EXPECT_EQ(Bar(), "3 | 300 / 500 | 0.200");
}

TEST_F(TrophySequenceTest, EndsWithTheStaticDisplayAndNothingPending) {
  Open();
  const struct {
    int rank, trophies, pending;
    std::string popups, bar;
  } cases[] = {
      {2, 250, 70, "3 ", "3 | 250 / 500 | 0.000"},  // exactly on a level
      {3, 520, 40, "4 ", "MAX |  | 1.000"},
      {3, 600, 40, "", "MAX |  | 1.000"},
      {1, 180, 0, "", "2 | 180 / 250 | 0.533"},
  };
  for (const auto& [rank, trophies, pending, popups, bar] : cases) {
    SetBalances(rank, trophies);
    Model().SetTrophiesEarned(pending);
    sequence->TriggerTrophiesToHud();
    EXPECT_EQ(PlayToEnd(), popups);
    EXPECT_EQ(Bar(), bar);
    EXPECT_FALSE(Model().HasNewTrophies());
  }
}

TEST_F(TrophySequenceTest, ASaleWaitsForTheRunningSequence) {
  Open(1, 120, 40);
  sequence->TriggerTrophiesToHud();
  stage.PassUntilShown("+40");
  Sell(150, 2, 270);
  stage.Pass(1.2);
  EXPECT_FALSE(stage.Has("+150"));

  bool ranAhead = false;
  stage.PassUntil([&] { return IsPopupOpen(); });
  stage.Pass(0.4);
  stage.Tap("Collect");
  stage.PassUntil([&] { return ranAhead |= Bar().starts_with("3"), stage.Has("+150"); });
  EXPECT_FALSE(ranAhead);
  EXPECT_EQ(Bar(), "2 | 120 / 250 | 0.133");
  EXPECT_EQ(WaitForPopup(), "3");
  PlayToEnd();
  EXPECT_EQ(Bar(), "3 | 270 / 500 | 0.080");
  EXPECT_FALSE(Model().HasNewTrophies());
}

TEST_F(TrophySequenceTest, WhatASaleEarnsDuringASequenceStaysPendingUntilItsOwn) {
  Open(1, 120, 40);
  sequence->TriggerTrophiesToHud();
  EXPECT_EQ(WaitForPopup(), "2");
  SetBalances(2, 270);
  Model().AddTrophiesEarned(150);  // the shop announces the sale a little later
  EXPECT_EQ(PlayToEnd(), "2 ");
  EXPECT_EQ(Bar(), "2 | 120 / 250 | 0.133");
  stage.Kill();
  Open();
  sequence->TriggerTrophiesToHud();
  EXPECT_EQ(PlayToEnd(), "3 ");
}

TEST_F(TrophySequenceTest, ASaleLevelsUpWhileTheBarIsHidden) {
  Open(1, 240);
  sequence->milestonesHudBarUI->GetObject().SetActive(false);
  Sell(40, 2, 280);
  EXPECT_EQ(PlayToEnd(), "3 ");
}

TEST_F(TrophySequenceTest, OpensTheLevelsChestWhateverTheGameKnewBefore) {
  stage.LoadConfiguration();
  Open(1, 240);
  stage.GetService<MilestoneRepository>().AddConfig({.rank = 2, .trophies = 250, .rewards = {{"levelup", "gacha", 1}}});
  EXPECT_EQ(stage.Await(stage.GetService<GachaController>().GetGachaAmount("levelup")), 0);
  stage.ChangePlayer([](auto& player) { player.chests["levelup"] = 1; });
  Sell(40, 2, 280);
  WaitForPopup();
  stage.Tap("Collect");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::GachaOpen); });
}

TEST_F(TrophySequenceTest, WithoutFreshBalancesItEndsAndKeepsTheBarAndThePendingTrophies) {
  Open(0, 80);
  SetBalances(2, 300);
  Model().SetTrophiesEarned(220);
  stage.Services.Add({.Path = "/me", .Times = 10, .Status = 500});  // for the sequence, and then for the bar
  for (int retry = 0; retry < 8; ++retry) stage.ExpectLog("retrying");
  stage.ExpectLog("The trophy sequence failed");
  stage.Await(sequence->TriggerTrophiesToHud());
  EXPECT_FALSE(sequence->IsPlaying());
  EXPECT_EQ(Model().GetNewTrophies(), 220);
  stage.Await(sequence->milestonesHudBarUI->Init());
  EXPECT_EQ(Bar(), "1 | 80 / 100 | 0.800");

  sequence->TriggerTrophiesToHud();
  EXPECT_EQ(PlayToEnd(), "2 3 ");
}

}  // namespace
}  // namespace Gavelon
