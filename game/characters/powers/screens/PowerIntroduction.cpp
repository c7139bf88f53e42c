#include "game/characters/powers/screens/PowerIntroduction.h"

#include <algorithm>
#include <ranges>
#include <span>

#include "engine/motion/Timeline.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/powers/PowerConfig.h"
#include "game/characters/powers/screens/StagedAuction.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/onboarding/screens/TutorialClips.h"

namespace Gavelon {

using enum OnboardingActions;
using enum StagedAuction::Bidder;

namespace {

constexpr double TitleSeconds = 3;

struct Introduction {
  const char* PowerId;  // also the unlock that opens it
  const char* Scene;
  const char* Preference;  // whether it has been shown
  const char* NameKey;
  const char* DescriptionKey;
  OnboardingActions Start, Replay, Stop;
};

constexpr Introduction BidBoom{StopPowerId,
                               SceneNameConstants::FTUE_PowerBidBoom,
                               PlayerPrefsConstants::HAS_SHOWN_BIDBOOM_ONBOARDING,
                               "PowerBidBoomName",
                               "PowerBidBoomDescription",
                               FTUEPower_BBoom_start,
                               FTUEPower_BBoom_replay,
                               FTUEPower_BBoom_stop};
constexpr Introduction Calculator{CalculatorPowerId,
                                  SceneNameConstants::FTUE_PowerCalculator,
                                  PlayerPrefsConstants::HAS_SHOWN_CALCULATOR_ONBOARDING,
                                  "PowerCalculatorName",
                                  "PowerCalculatorDescription",
                                  FTUEPower_Calc_start,
                                  FTUEPower_Calc_replay,
                                  FTUEPower_Calc_stop};

// Closes the introduction when its button is tapped. Nothing else closes it.
class SkipTutorialBehaviour final : public PlainClip {
 public:
  SkipTutorialBehaviour(const Introduction* introduction, Ref<BasicPopup> popup, Ref<Button> button)
      : shown(introduction), scene(std::move(popup)), skipButton(std::move(button)) {}

  void Entered() override {
    clicks = skipButton->Clicked.Listen([this] {
      Pause();
      OnboardingAnalytics::TriggerAction(shown->Stop);
      KvPlayerPrefs::Set(shown->Preference, true);
      scene->Close();
    });
  }

 private:
  const Introduction* shown;
  Ref<BasicPopup> scene;
  Ref<Button> skipButton;
  Subscription clicks;  // also after the clip, while the timeline waits at its end
};

// Waits at the end, and plays everything after the title once more.
class PlayAgainTutorialBehaviour final : public PlainClip {
 public:
  PlayAgainTutorialBehaviour(const Introduction* introduction, Ref<Button> button)
      : shown(introduction), playAgainButton(std::move(button)) {}

  void Entered() override {
    Pause();
    playAgainButton->GetObject().SetActive(true);
    clicks = playAgainButton->Clicked.Listen([this] {
      OnboardingAnalytics::TriggerAction(shown->Replay);
      GetTimeline().SetTime(TitleSeconds);
      Resume();
    });
  }
  void Left() override {
    clicks.Cancel();
    if (playAgainButton) playAgainButton->GetObject().SetActive(false);
  }

 private:
  const Introduction* shown;
  Ref<Button> playAgainButton;
  Subscription clicks;
};

struct Beat {
  double Time;             // in seconds after the title
  const char* CaptionKey;  // null keeps the last one
  void (*Act)(StagedAuction&);
};

constexpr Beat BidBoomBeats[] = {
    {0, "Tutorial_BidBoom_1", [](auto& auction) { auction.Bid(Player, 300); }},
    {1, nullptr, [](auto& auction) { auction.Bid(Morton, 350); }},
    {1.8, nullptr, [](auto& auction) { auction.Bid(Player, 400); }},
    {2.6, nullptr, [](auto& auction) { auction.Bid(Morton, 450); }},
    {3.8, "Tutorial_BidBoom_2", [](auto& auction) { auction.ThrowBomb(); }},
    {6, "Tutorial_BidBoom_3", [](auto& auction) { auction.Bid(Player, 500); }},
    {8, nullptr, [](auto& auction) { auction.Sell(); }},
};

constexpr Beat CalculatorBeats[] = {
    {0, "Tutorial_Calculator_1", [](auto& auction) { auction.Bid(Morton, 300); }},
    {2.4, "Tutorial_Calculator_2", [](auto& auction) { auction.AddUp(); }},
    {6, "Tutorial_Calculator_3", [](auto& auction) { auction.Bid(Player, 350); }},
    {8, nullptr, [](auto& auction) { auction.Sell(); }},
};
constexpr double ShowSeconds = 10;

void Build(Object& root, const Introduction& introduction, std::span<const Beat> beats) {
  auto& popup = root.Add<BasicPopup>();
  popup.ShouldHandleBackKey = false;
  Stack& panel = AddPopup(root, Localized(introduction.NameKey), 980);
  StagedAuction& auction = AddStagedAuction(panel, introduction.PowerId);
  Label& caption = AddText(panel, "Caption", Localized(introduction.DescriptionKey), Theme::Heading);
  caption.Across(Anchor::Top, 180);
  Button& skip = AddButton(panel, "Skip", Localized("ButtonSkip"));
  Button& playAgain = AddIconButton(auction, "PlayAgain", "Tutorial/play-again").At(Anchor::Bottom, {0, 50});
  playAgain.Sized(190, 190).GetObject().SetActive(false);

  constexpr double end = TitleSeconds + ShowSeconds;
  auto& timeline = root.Add<Timeline>();
  timeline.PlaysOnStart = true;
  timeline.Mark(TitleSeconds, [&auction] { auction.Begin(); });
  for (const Beat& beat : beats)
    timeline.Mark(TitleSeconds + beat.Time, [&auction, &caption, beat] {
      if (beat.CaptionKey) Localize(caption, beat.CaptionKey);
      beat.Act(auction);
    });
  timeline.Mark(TitleSeconds, [&skip] { Localize(CaptionOf(skip), "ButtonSkip"); });
  timeline.Mark(end, [&skip] { Localize(CaptionOf(skip), "ButtonContinue"); });
  timeline.Add<SkipTutorialBehaviour>(0, end, &introduction, Ref<BasicPopup>(popup), Ref<Button>(skip));
  timeline.Add<PlayAgainTutorialBehaviour>(end, 1, &introduction, Ref<Button>(playAgain));
}

}  // namespace

void BuildBidBoomIntroduction(Object& root) { Build(root, BidBoom, BidBoomBeats); }
void BuildCalculatorIntroduction(Object& root) { Build(root, Calculator, CalculatorBeats); }

static std::vector<const Introduction*> DueAmong(const std::vector<std::string>& unlocks) {
  std::vector<const Introduction*> due;
  for (const std::string& unlock : unlocks)
    for (const Introduction* introduction : {&BidBoom, &Calculator})
      if (unlock == introduction->PowerId && !KvPlayerPrefs::GetOrDefault(introduction->Preference, false))
        due.push_back(introduction);
  return due;
}

bool HasPowerIntroduction(const std::vector<std::string>& unlocks) { return !DueAmong(unlocks).empty(); }

Task<> ShowPowerIntroductions(std::vector<std::string> unlocks) {
  for (const Introduction* introduction : DueAmong(unlocks)) {
    OnboardingAnalytics::TriggerAction(introduction->Start);
    co_await ShowPopup(introduction->Scene);
  }
}

}  // namespace Gavelon
