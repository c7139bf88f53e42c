#pragma once

#include "game/onboarding/screens/TutorialClips.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/screens/PawnShopUI.h"
#include "game/pawnshop/stock/screens/InventoryGrid.h"
#include "game/pawnshop/tutorial/PawnShopTutorialSignals.h"

// The steps of a visit to the pawn shop.
namespace Gavelon {

// ---- The counter ----

using SeeItemsPlayableBehaviour = SignalStep<PawnShopSeeAllItemsSignal>;
using PlayerHurryBehaviour = SignalStep<OnPawnShopHurrySignal>;
using PlayerHurryPopupBehaviour = SignalStep<OnPawnShopHurryPopupDemissSignal>;

// Any tap opens the first customer's offer.
class CustomerSelectBehaviour final : public OnboardingPlayableBehaviour {
 public:
  using OnboardingPlayableBehaviour::OnboardingPlayableBehaviour;

  void Entered() override;

 private:
  Task<> Wait();
};

// ---- The shelves ----

using InventoryOpenBehaviour = BoardStep<OnInventoryOpenedSignal>;
using PlayerBackToPawnShopBehaviour = SignalStep<PawnShopBackSignal>;

class InventorySelectItemBehaviour final : public BoardStep<OnInventoryItemSelectedSignal> {
 public:
  explicit InventorySelectItemBehaviour(OnboardingPlayableAsset asset, bool allItems = false, bool maxItems = false)
      : BoardStep(std::move(asset)), AllItems(allItems), MaxItems(maxItems) {}

 protected:
  bool IsMetBefore(const OnInventoryItemSelectedSignal& selection) const override {
    return (AllItems && selection.AllItemsSelected) || (MaxItems && selection.MaxAvailableSelected);
  }
  bool IsMet(const OnInventoryItemSelectedSignal& selection) const override {
    return (!AllItems || selection.AllItemsSelected) && (!MaxItems || selection.MaxAvailableSelected);
  }

 private:
  bool AllItems;  // must be selected
  bool MaxItems;  // as many as there are free places must be selected
};

// Takes the record that completes it off the board, so that the next step of its kind waits for a new one.
template <class Record, class Family>
class Taking : public Family {
 public:
  using Family::Family;

 protected:
  void Complete() {
    GameServices::GetService<SignalBoard>().Unpublish<Record>();
    Family::Complete();
  }
};
template <class Record, class Family = OnboardingPlayableBehaviour>
using TakingStep = BoardStep<Record, Taking<Record, Family>>;

class PlayerSellBehaviour final : public TakingStep<OnPawnShopSellItemSignal> {
 public:
  explicit PlayerSellBehaviour(OnboardingPlayableAsset asset, bool allItems = false)
      : BoardStep(std::move(asset)), AllItems(allItems) {}

 protected:
  bool IsMet(const OnPawnShopSellItemSignal& sale) const override { return !AllItems || sale.AllRepositoryItems; }

 private:
  bool AllItems;  // the sale must have emptied the stock
};

// ---- The wheel ----

using OpenRouletteBehaviour = SignalStep<RouletteOpenRequestSignal>;
using WaitForOpenRouletteBehavior = BoardStep<RouletteOpenSignal>;
using SpinRouletteBehaviour = SignalStep<RouletteStartSpinSignal>;
using WaitForRouletteBehavior = SignalStep<RouletteFinishSpinSignal>;
using PlayerAcceptOfferBehavior = SignalStep<RouletteAcceptOfferSignal>;

// ---- The way back to the lobby ----

// The last step: from here on, the shop counts as explained. It ends when the player is back in the lobby.
class PawnShopOnboardingFinishedBehaviour final : public OnboardingPlayableBehaviour {
 public:
  using OnboardingPlayableBehaviour::OnboardingPlayableBehaviour;

  void Entered() override;
  void Destroyed() override;

 private:
  bool hasBegun = false;
  Subscription returning;
};

// ---- Steps of older sales. Nothing sends their signals, so no script may hold one ----

class PlayerClaimBehaviour final : public TakingStep<OnPawnShopClaimItemSignal, PlainClip> {
 public:
  explicit PlayerClaimBehaviour(bool claimAll = false) : ClaimAll(claimAll) {}

 protected:
  bool IsMet(const OnPawnShopClaimItemSignal& claim) const override { return !ClaimAll || claim.ClaimAll; }

 private:
  bool ClaimAll;
};

using PlayerVipOfferBehaviour = SignalStep<OnPawnShopBestOfferSignal, PlainClip>;
using PlayerNextOfferBehaviour = SignalStep<OnPawnShopNextOfferSignal, PlainClip>;

// Reports that it is over.
class ReportingClip : public PlainClip {
 public:
  explicit ReportingClip(OnboardingActions action) : analyticsAction(action) {}

 protected:
  void Complete() {
    Resume();
    OnboardingAnalytics::TriggerAction(analyticsAction);
  }

 private:
  OnboardingActions analyticsAction;
};
using PlayerWaitForOfferBehaviour = SignalStep<OnPawnShopTimerFinishSignal, ReportingClip>;

}  // namespace Gavelon
