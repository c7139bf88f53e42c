#include "game/auction/results/screens/CollectSequence.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/results/CollectSignals.h"
#include "game/auction/results/screens/CollectUI.h"
#include "game/auction/results/screens/ProfitCounter.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/onboarding/OnboardingAnalytics.h"

namespace Gavelon {

static constexpr double ProfitSeconds = 5;

static Task<> CollectThings(Ref<Match> match, Ref<StorageDisplay> display, int lotIndex) {
  GameServices::GetService<SignalDispatcher>().Dispatch(OnLotCollectStart{lotIndex});
  display->animator->SetTrigger("collect");
  display->collecting = true;
  co_await Seconds(Match::LotFinishedDelay);
  co_await Until([=] { return display->IsEmpty() && match->CanGotoResult; });
  if (match->IsOnboarding()) OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEAuct1_CollectItems);
}

static Task<> CountProfit(Ref<Match> match, Ref<CollectUI> panel, int lotIndex) {
  GameServices::GetService<SignalDispatcher>().Dispatch(OnLotCollectAll{lotIndex});
  const int profit = match->Room().GetLotProfit(lotIndex);
  ProfitCounter& counter = *panel->GetObject().GetInChildren<ProfitCounter>();
  counter.SetProfit(profit);
  counter.StartCounter();
  co_await Seconds(ProfitSeconds - CollectUI::ExitSeconds);
  panel->PlayExit();
  co_await Seconds(CollectUI::ExitSeconds);
  KvApp::Audio().PlaySound(profit < 0 ? "sfx_results_loss" : "sfx_results_profit");
}

static Task<> DisplayPlayerCollect(Ref<Match> match, Ref<LotController> lots, int lotIndex) {
  const Ref<StorageDisplay> display = lots->DisplayOf(lotIndex);
  if (!display) co_return;
  display->DrawAhead();
  co_await lots->MoveCameraToLotAtIndex(lotIndex);
  const Ref<Object> root = co_await System<Scenes>().LoadAdditive(SceneNameConstants::CollectUI);
  if (!root) co_return;
  const Ref<CollectUI> panel = root->Get<CollectUI>();
  panel->InitCollectUI(lotIndex);
  co_await CollectThings(match, display, lotIndex);
  co_await CountProfit(match, panel, lotIndex);
  System<Scenes>().UnloadSceneOf(*root);
  display->collecting = false;
}

Task<> CollectAuctionReward(Ref<Match> match, std::vector<int> wonLots) {
  // A match that was rejoined at its very end gets here before its world has opened.
  const auto findLots = [] { return System<Scenes>().FindFirst<LotController>(); };
  if (!findLots()) {
    co_await Until(findLots);
    co_await NextFrame();
  }
  const Ref<LotController> lots = findLots();
  for (const int lotIndex : wonLots) {
    lots->currentCollecting = lotIndex;
    co_await DisplayPlayerCollect(match, lots, lotIndex);
  }
  lots->currentCollecting = -1;
}

}  // namespace Gavelon
