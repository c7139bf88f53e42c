#include "game/lobby/screens/EntrySteps.h"

#include "framework/core/signals/GameServices.h"
#include "game/gacha/GachaController.h"
#include "game/gacha/screens/GachaHolderUI.h"
#include "game/gacha/screens/GachaPendingView.h"
#include "game/gacha/screens/GachaReveal.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/MilestoneAnimationTriggerUI.h"

namespace Gavelon {

static GachaController& Chests() { return GameServices::GetService<GachaController>(); }

static Task<> ShowFirstGachaAnimation(Ref<LobbyController> lobby) {
  const auto& tutorial = GameServices::GetService<OnboardingDAO>();
  const bool isDue =
      tutorial.HasFinishedOnboarding() || tutorial.GetCurrentStep() == OnboardingSteps::LobbyIntroduction;
  if (!isDue || Chests().HasSeenGachaIntro()) co_return;
  lobby->DisableLobbyLoading();
  Chests().MarkGachaIntroSeen();
  co_await lobby->GetObject().GetInChildren<GachaHolderUI>()->ShowFirstChest();
}

static Task<> TriggerTrophiesToHud(Ref<LobbyController> lobby) {
  if (!GameServices::GetService<MilestoneProgressionModel>().HasNewTrophies()) co_return;
  lobby->DisableLobbyLoading();
  co_await lobby->GetObject().GetInChildren<MilestoneAnimationTriggerUI>()->TriggerTrophiesToHud();
}

// Chests that aren't opened where they are earned, such as those of a purchase that was delivered later.
static Task<> OpenStoreGachas(Ref<LobbyController> lobby) {
  for (const char* type : {"store", "instant"})
    while (co_await Chests().GetGachaTypeAmount(type) > 0) {
      const auto opened = co_await Chests().OpenGachaChest(type);
      if (!opened) co_return;
      lobby->DisableLobbyLoading();
      co_await RevealChest(*opened);
    }
}

static Task<> EvaluatePendingBox(Ref<LobbyController> lobby) {
  if (!co_await Chests().GetPendingChest()) co_return;
  lobby->DisableLobbyLoading();
  co_await OfferPendingChest();
}

std::vector<EntryStep> LobbyEntrySteps() {
  return {
      {"first chest", ShowFirstGachaAnimation},
      {"trophies", TriggerTrophiesToHud},
      {"store chests", OpenStoreGachas},
      {"pending chest", EvaluatePendingBox},
  };
}

}  // namespace Gavelon
