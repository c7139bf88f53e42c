#include "game/progression/milestones/screens/MilestoneAnimationTriggerUI.h"

#include <algorithm>

#include "framework/core/async/Patience.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/characters/powers/screens/PowerIntroduction.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gacha/screens/GachaReveal.h"
#include "game/progression/milestones/MilestoneAnalytics.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "game/progression/milestones/screens/MilestoneAchievedUI.h"
#include "game/progression/milestones/screens/TrophiesAnimationUI.h"

namespace Gavelon {

// The chests that a level gives are opened on the spot. If that fails, the lobby opens them later.
static Task<> OpenChests(Ref<Owner>, const MilestoneConfig* milestone) {
  GameServices::GetService<GachaController>().InvalidateCache();  // the counts may be older than the level
  Patience patience;
  for (const RewardConfig& reward : milestone->rewards) {
    if (reward.rewardType != RewardTypes::GACHA) continue;
    const int seen =
        co_await OpenAndRevealChests(patience, "MilestoneAnimationTriggerUI", reward.rewardId, reward.amount);
    if (seen < reward.amount && !patience.IsOver())  // otherwise the reveal comes when the response does
      KvDebug::LogError("[MilestoneAnimationTriggerUI] Could not open gacha chest.");
  }
}

static MilestoneProgressionModel& Model() { return GameServices::GetService<MilestoneProgressionModel>(); }

void MilestoneAnimationTriggerUI::ForEachBar(auto action) {
  action(*milestonesHudBarUI);
  if (milestonesTrophiesBarUi) action(*milestonesTrophiesBarUi);
}

void MilestoneAnimationTriggerUI::Created() {
  GameServices::GetService<SignalDispatcher>().AddListener<ProgressionTrophiesRankEarnedSignal>(*this, [this] {
    if (Model().HasNewTrophies()) TriggerTrophiesToHud();  // the lobby's entry may have played them already
  });
}

// In the pawn shop, whose screen would cover the bars, they are lifted. Other screens may cover them.
void MilestoneAnimationTriggerUI::Update() {
  if (!IsPlaying()) return;
  const bool isInShop = System<Scenes>().IsLoaded(SceneNameConstants::PawnShopLobby);
  ForEachBar([&](auto& bar) { bar.LiftedTo = isInShop ? Layer::Panel : Layer::Screen; });
}

void MilestoneAnimationTriggerUI::Refresh() {
  if (!IsPlaying()) ForEachBar([](auto& bar) { bar.Refresh(); });
}

Task<> MilestoneAnimationTriggerUI::TriggerTrophiesToHud() {
  ++sequences;
  const Subscription playing = co_await turn;
  try {
    co_await AnimateTrophiesToHud(co_await Model().GetPendingGain());
  } catch (const std::exception& error) {
    KvDebug::LogError(std::string("[MilestoneAnimationTriggerUI] The trophy sequence failed: ") + error.what());
  }
  ForEachBar([](auto& bar) { bar.LiftedTo = Layer::Screen; });
  // While another sequence waits, the balances hold trophies that the bar must not show yet.
  if (--sequences == 0) ForEachBar([](auto& bar) { bar.Init(); });
}

Task<> MilestoneAnimationTriggerUI::AnimateTrophiesToHud(TrophyGain gain) {
  const auto& records = GameServices::GetService<MilestoneRepository>();
  ForEachBar([&](auto& bar) { bar.Show(StandingBefore(records, gain)); });
  if (gain.NewTrophies > 0) co_await trophiesAnimationUI->Play(gain.NewTrophies);
  int remaining = gain.NewTrophies;
  for (const TrophyStep& step : PlanTrophySteps(records, gain)) {
    co_await UpdateBars(step);
    if (step.Reached) co_await ShowMilestoneAchievedPopup(step.Reached);
    Model().ConsumeTrophies(step.To - step.From);  // only now: a kill in the popup must not cost the celebration
    remaining -= step.To - step.From;
    if (step.Reached) co_await PresentUnlocks(step.Reached);
  }
  // Not all that are pending: a sale may have earned some meanwhile, and they have a sequence of their own.
  Model().ConsumeTrophies(std::max(0, remaining));
}

Task<> MilestoneAnimationTriggerUI::UpdateBars(TrophyStep step) {
  if (milestonesTrophiesBarUi) milestonesTrophiesBarUi->UpdateBar(step);
  return milestonesHudBarUI->UpdateBar(step);
}

Task<> MilestoneAnimationTriggerUI::ShowMilestoneAchievedPopup(const MilestoneConfig* milestone) {
  DispatchMilestoneUnlockedEvent(*milestone);
  KvPlayerPrefs::Set(PlayerPrefsConstants::UNLOCK_LEVEL_DIALOG_ONBOARDING, false);
  co_await ShowPopup(SceneNameConstants::MilestoneAchievedPopUp,
                     MilestoneAchievedUIOpenSignal{milestone, isOnboarding});
}

Task<> MilestoneAnimationTriggerUI::PresentUnlocks(const MilestoneConfig* milestone) {
  co_await ShowPowerIntroductions(milestone->unlocks);
  co_await OpenChests(*this, milestone);
}

MilestoneAnimationTriggerUI& AddTrophySequence(Object& root, MilestonesTrophiesBarUI& bar) {
  auto& sequence = root.Add<MilestoneAnimationTriggerUI>();
  sequence.milestonesHudBarUI = bar;
  sequence.trophiesAnimationUI = AddTrophiesAnimation(root, *bar.trophyIcon);
  return sequence;
}

}  // namespace Gavelon
