#include "game/progression/milestones/screens/MilestoneAchievedUI.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/avatars/AvatarModel.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/screens/TurningRays.h"
#include "game/onboarding/OnboardingAnalytics.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/LevelWidgets.h"
#include "game/progression/milestones/screens/PrizeCards.h"

namespace Gavelon {
namespace {

constexpr float StarSize = 400;
constexpr double PrizeInterval = 0.22;

const AnimatorController StarMotion{
    .States = {{.Name = "Land", .Length = 0.7, .Next = "Glow", .Moves = {ScaleFrom(2.6f, 1, Ease::OutBounce)}},
               {.Name = "Glow",
                .Length = 0.9,
                .Moves = {ScaleFrom(1, 1.06f, Ease::InOutSine)},
                .Loop = MoveLoop::BackAndForth}}};

const AnimatorController PrizeMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "Drop",
                .Length = 0.45,
                .Moves = {FadeFrom(0.4f, 1, Ease::OutCubic), SlideYFrom(150, 0, Ease::OutBounce),
                          ScaleFrom(1.35f, 1, Ease::OutCubic), Flash(Theme::Cream)}}}};

bool BelongsInRewardArea(const RewardConfig& reward) {
  return reward.rewardType != RewardTypes::CITY && reward.rewardId != RewardTypes::PAWN_GACHA_LEVEL;
}

// Returns the row for the area's cards.
Stack& AddArea(Stack& area, const LabelText& title, float height) {
  AddText(area, "Heading", title, Theme::Body, Theme::Faded).Style.weight = FontWeight::Bold;
  Stack& cards = AddRow(area, "Cards", height);
  cards.Spacing = 20;
  return cards;
}

}  // namespace

Task<> MilestoneAchievedUI::Open() {
  const auto record = GameServices::GetService<SignalBoard>().Consume<MilestoneAchievedUIOpenSignal>();
  const MilestoneConfig* milestone = record ? record->Milestone : nullptr;
  isOnboarding = record && record->ShowOnboarding;
  onboardingObject->GetObject().SetActive(isOnboarding);
  if (!milestone)
    milestone = (co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentMilestone()).value().Config;
  rankText->SetText(std::to_string(milestone->rank + 1));
  InitUnlockArea(*milestone);
  InitRewardArea(*milestone);
  Celebrate();
}

Task<> MilestoneAchievedUI::DoClose() {
  if (isOnboarding) OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEAuct1_LevelUp);
  return BasicPopup::DoClose();
}

void MilestoneAchievedUI::InitUnlockArea(const MilestoneConfig& milestone) {
  std::vector<std::string> unlocks = milestone.unlocks;
  if (AvatarModel::HasUnlockedAvatarNewItem(milestone.rank)) unlocks.emplace_back(UnlockId::AvatarItem);
  for (const RewardConfig& reward : milestone.rewards)
    if (reward.rewardType == RewardTypes::CITY) unlocks.push_back(reward.rewardId);
  for (const std::string& unlock : unlocks) AddPrizeUnlocked(*unlockPrizesContainer, unlock);
  unlockArea->GetObject().SetActive(!unlocks.empty());
}

void MilestoneAchievedUI::InitRewardArea(const MilestoneConfig& milestone) {
  for (const RewardConfig& reward : milestone.rewards) AddPrizeReward(*rewardPrizesContainer, reward);
  rewardArea->GetObject().SetActive(std::ranges::any_of(milestone.rewards, BelongsInRewardArea));
}

Task<> MilestoneAchievedUI::Celebrate() {
  std::vector<Ref<Animator>> prizes;
  for (const Ref<Stack>& row : {unlockPrizesContainer, rewardPrizesContainer})
    for (const auto& card : row->GetObject().Children()) prizes.emplace_back(card->Add<Animator>(PrizeMotion));
  KvApp::Audio().PlaySound("sfx_level_up");
  co_await Seconds(Theme::Smooth);  // the star hits the panel
  PlayBurst(*confettiOrigin, "Particles/confetti", Bursts::Confetti);
  for (const Ref<Animator>& prize : prizes) {
    co_await Seconds(PrizeInterval);
    prize->SetTrigger("Drop");
    KvApp::Audio().PlaySound("sfx_prize_drop");
  }
}

void BuildMilestoneAchievedPopup(Object& root) {
  auto& popup = root.Add<MilestoneAchievedUI>();
  Stack& panel = AddPopup(root, Localized("LevelUpTitle"), 940);
  panel.Spacing = Theme::Gap;
  panel.GetObject().Position.y = -StarSize / 2;

  // The star stands on the header, and its light is behind the panel.
  Widget& crown = AddWidget<Widget>(panel, "Crown").At(Anchor::Top, {0, StarSize + 56}).Sized(StarSize, StarSize);
  crown.IgnoresLayout = true;
  crown.GetObject().SetSiblingIndex(0);
  DimOf(panel).Order = -2;
  AddTurningRays(crown, 1500).Order = -1;
  LevelStar& star = AddLevelStar(crown, StarSize);
  star.GetObject().Add<Animator>(StarMotion);
  popup.rankText = star.number;

  Stack& unlockArea = AddColumn(panel, "Unlocks", Theme::Tight);
  popup.unlockArea = unlockArea;
  popup.unlockPrizesContainer = AddArea(unlockArea, Localized("LevelUpUnlocked"), UnlockCardHeight);
  Stack& rewardArea = AddColumn(panel, "Rewards", Theme::Tight);
  popup.rewardArea = rewardArea;
  popup.rewardPrizesContainer = AddArea(rewardArea, Localized("LevelUpRewards"), RewardCardHeight);
  popup.onboardingObject = AddParagraph(panel, "Hint", Localized("LevelUpTutorialHint"));
  AddWidget<Widget>(panel, "AboveButton").Sized(0, 0);
  popup.okButton = AddButton(panel, "Collect", Localized("LevelUpCollect"));

  Widget& confetti = AddWidget<Widget>(panel, "Confetti").At(Anchor::Top, {0, -80}).Sized(600, 80);
  confetti.IgnoresLayout = true;
  popup.confettiOrigin = confetti;
}

}  // namespace Gavelon
