#include "game/lobby/screens/EntrySteps.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/results/ResultsRules.h"
#include "game/characters/powers/screens/PowerIntroduction.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/onboarding/OnboardingAnalytics.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/pawnshop/haul/HaulSignals.h"
#include "game/progression/cities/screens/InitNewLevelAnimationController.h"
#include "game/progression/events/EventModel.h"
#include "game/progression/events/screens/EventPopups.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gacha/screens/GachaHolderUI.h"
#include "game/progression/gacha/screens/GachaPendingView.h"
#include "game/progression/gacha/screens/GachaReveal.h"
#include "game/progression/gifts/GiftsModel.h"
#include "game/progression/gifts/screens/GiveGiftsPopup.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/league/LeagueSignals.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/MilestoneAnimationTriggerUI.h"
#include "game/settings/RatingController.h"
#include "game/store/StoreController.h"
#include "game/store/screens/StoreBasicPopupUI.h"

namespace Gavelon {

static GachaController& Chests() { return GameServices::GetService<GachaController>(); }

// Requests the counts early, so that they are there when a later step needs them.
static Task<> CountChestsAhead(Ref<LobbyController>) {
  Chests().GetGachaTypeAmount("store");
  co_return;
}

static Task<> ShowFirstGachaAnimation(Ref<LobbyController> lobby) {
  const auto& tutorial = GameServices::GetService<OnboardingDAO>();
  const bool isDue =
      tutorial.HasFinishedOnboarding() || tutorial.GetCurrentStep() == OnboardingSteps::LobbyIntroduction;
  if (!isDue || Chests().HasSeenGachaIntro()) co_return;
  lobby->DisableLobbyLoading();
  Chests().MarkGachaIntroSeen();
  co_await lobby->GetObject().GetInChildren<GachaHolderUI>()->ShowFirstChest();
}

// Only the first two places of an event have a prize.
static Task<> TriggerEventReward(Ref<LobbyController> lobby) {
  const auto published = GameServices::GetService<SignalBoard>().Consume<EventAuctionResults>();
  // The game may have been killed since the match.
  const auto result = published ? std::optional(*published) : GetStoredEventResult();
  const RewardConfig* prize =
      result ? GameServices::GetService<EventModel>().GetPrize(result->EventId, result->PlayerPosition) : nullptr;
  if (prize) {
    lobby->DisableLobbyLoading();
    co_await ShowPopup(SceneNameConstants::EventsReward, EventPrizeSignal{result->PlayerPosition, *prize});
  }
  ForgetEventResult();
}

// The truck of the last haul delivers what the player has kept.
static Task<> TriggerLobbyTruckAnimation(Ref<LobbyController> lobby) {
  const auto haul = GameServices::GetService<SignalBoard>().Consume<OnHaulClosedSignal>();
  if (!haul || !haul->hasMovedItems) co_return;
  lobby->DisableLobbyLoading();
  System<Scenes>().LoadAdditive(SceneNameConstants::HaulTruckDelivery);
}

// Winnings are still on the truck, because the player has left the game before the haul was over.
static Task<> OpenHaul(Ref<LobbyController> lobby) {
  if (!co_await lobby->patience.Await(GameServices::GetService<HaulController>().ShouldOpenHaul())) co_return;
  lobby->DisableLobbyLoading();
  const Ref<Object> haul = co_await System<Scenes>().LoadAdditive(SceneNameConstants::Haul);
  co_await Until([=] { return !haul; });
  co_await TriggerLobbyTruckAnimation(lobby);
}

static Task<> TriggerTrophiesToHud(Ref<LobbyController> lobby) {
  if (!GameServices::GetService<MilestoneProgressionModel>().HasNewTrophies()) co_return;
  lobby->DisableLobbyLoading();
  co_await lobby->GetObject().GetInChildren<MilestoneAnimationTriggerUI>()->TriggerTrophiesToHud();
}

// The introduction for the current level may have been missed, because the player has left the game before it.
static Task<> TriggerPowersOnboarding(Ref<LobbyController> lobby) {
  const auto milestone = co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentMilestone();
  if (!milestone || !HasPowerIntroduction(milestone->Config->unlocks)) co_return;
  lobby->DisableLobbyLoading();
  co_await ShowPowerIntroductions(milestone->Config->unlocks);
}

static Task<> TriggerLevelUnlockedDialog(Ref<LobbyController> lobby) {
  const UnlockLevelDialog* dialog = co_await InitNewLevelAnimationController::CheckConfigs();
  if (!dialog) co_return;
  lobby->DisableLobbyLoading();
  OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEGoals_Narrative);
  co_await ShowPopup(InitNewLevelAnimationController::SceneName, TriggerNewLevelUnlockDialogSignal{dialog->Rank});
}

// Purchases that no screen has waited for: payments that came late, or goods that arrived while the game was loading.
static Task<> ShowLatePurchases(Ref<LobbyController> lobby) {
  while (const auto purchase = GameServices::GetService<StoreController>().TakeLateResult()) {
    lobby->DisableLobbyLoading();
    co_await ShowPurchaseResult(*purchase);
  }
}

static Task<> OpenChests(Ref<LobbyController> lobby, std::string type) {
  const std::vector<std::string> ids = co_await lobby->patience.Await(Chests().GetGachaIds(type));
  for (const std::string& id : ids) {
    lobby->DisableLobbyLoading();
    co_await OpenAndRevealChests(lobby->patience, "LobbyController", id);
  }
}

static Task<> RevealUnseenChests(Ref<LobbyController> lobby) {
  for (const EarnedClaim& claim : EarnedClaims::OfSignedInPlayer())
    if (!claim.Chest.empty() && co_await RevealChestSoon(lobby->patience, Chests().OpenAgain(claim)))
      lobby->DisableLobbyLoading();
}

// Chests that aren't opened where they are earned, such as those of a purchase that was delivered later.
static Task<> OpenStoreGachas(Ref<LobbyController> lobby) {
  co_await OpenChests(lobby, "store");
  co_await OpenChests(lobby, "instant");
}

// Leaves out the instant chests: a late sale may have brought a level, whose celebration opens them.
static Task<> OpenBoughtChests(Ref<LobbyController> lobby) { co_await OpenChests(lobby, "store"); }

// The player's season has ended, and they have yet to claim its prize.
static Task<> TriggerLeagueFinish(Ref<LobbyController> lobby) {
  auto& leagues = GameServices::GetService<LeagueController>();
  if (leagues.IsClaiming()) co_return;
  const auto league = co_await lobby->patience.Await(leagues.GetPlayerLeague());
  if (!league || !league->playerLeague.ended || league->playerLeague.rewarded) co_return;
  lobby->DisableLobbyLoading();
  co_await ShowPopup(SceneNameConstants::LeagueFinishedPopup, LeagueInfoSignal{*league});
}

static Task<> TriggerLeagueOnboarding(Ref<LobbyController> lobby) {
  auto& leagues = GameServices::GetService<LeagueController>();
  if (!co_await lobby->patience.Await(leagues.ShouldShowLeagueOnboarding())) co_return;
  lobby->DisableLobbyLoading();
  co_await ShowPopup(SceneNameConstants::LeagueOnboardingPopup);
  leagues.MarkLeagueOnboardingSeen();
}

static Task<> EvaluatePendingBox(Ref<LobbyController> lobby) {
  if (!co_await lobby->patience.Await(Chests().GetPendingChest())) co_return;
  lobby->DisableLobbyLoading();
  co_await OfferPendingChest();
}

static Task<> TriggerRatingPopup(Ref<LobbyController> lobby) {
  auto& rating = GameServices::GetService<RatingController>();
  const int rank = co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentRank();
  if (rank < rating.TriggerRankUp || !rating.ShowRatingPopup(false)) co_return;
  lobby->DisableLobbyLoading();
  co_await rating.Prompt();
}

static Task<> ReopenPawnShop(Ref<LobbyController> lobby) {
  if (!GameServices::GetService<SignalBoard>().Consume<ReopenPawnShopSignal>()) co_return;
  co_await lobby->OpenSubScreen(SceneNameConstants::PawnShopLobby);
}

Task<> TriggerGiveGifts(Ref<LobbyController> lobby) {
  auto& model = GameServices::GetService<GiftsModel>();
  for (const GiftsResponse& gift : co_await model.GetGifts()) {
    if (gift.notified) continue;
    model.MarkGiftAsNotified(gift.id);
    const GiftConfig* config = GameServices::GetService<GiftRepository>().GetConfig(gift.id);
    if (!config || gift.id != "firstPower") continue;
    lobby->DisableLobbyLoading();
    co_await ShowPopup(SceneNameConstants::PopupGiveGifts, OnGiveGiftsOpenedSignal{*config});
  }
}

std::vector<EntryStep> LobbyEntrySteps() {
  return {
      {"chests", CountChestsAhead},
      {"first chest", ShowFirstGachaAnimation},
      {"haul", OpenHaul},
      {"trophies", TriggerTrophiesToHud},
      {"powers", TriggerPowersOnboarding},
      {"event prize", TriggerEventReward},
      {"new level", TriggerLevelUnlockedDialog},
      {"delivery", TriggerLobbyTruckAnimation},
      {"league end", TriggerLeagueFinish},
      {"late purchases", ShowLatePurchases},
      {"unseen chests", RevealUnseenChests},
      {"store chests", OpenStoreGachas},
      {"league introduction", TriggerLeagueOnboarding},
      {"pending chest", EvaluatePendingBox},
      {"rating", TriggerRatingPopup},
      {"pawn shop", ReopenPawnShop},  // last, because the others belong to the main view
  };
}

std::vector<EntryStep> SeasonEndSteps() {
  return {{"league end", TriggerLeagueFinish}, {"store chests", OpenStoreGachas}};
}

std::vector<EntryStep> LatePurchaseSteps() {
  return {{"late purchases", ShowLatePurchases},
          {"trophies", TriggerTrophiesToHud},  // earned by a direct sale
          {"store chests", OpenBoughtChests}};
}

}  // namespace Gavelon
