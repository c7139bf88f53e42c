#pragma once

#include <optional>
#include <string>

#include "engine/motion/Tween.h"
#include "game/core/screens/BusyFlag.h"
#include "game/pawnshop/counter/screens/TabletItem.h"
#include "game/pawnshop/shop/IPawnShopController.h"
#include "game/pawnshop/stock/screens/ClaimAnimView.h"

namespace Gavelon {

// The tablet on which the player accepts, refuses or haggles over the offer of the first customer. It slides up from
// the counter's lower edge, and reports the decision to the counter.
//
//   tablet.Show(timerId);
//   tablet.OnItemClaimed.Listen(*this, [this](bool isOvertax) { tablet->Close(); ... });
class PawnShopTabletUI final : public Component {
 public:
  Ref<Button> closeButton;
  Ref<Button> backgroundCloseButton;  // fills the screen behind the tablet
  Ref<Button> helpButton;
  Ref<Button> overchargeOfferButton;
  Ref<Button> acceptOfferButton;
  Ref<Button> refuseOfferButton;
  Ref<Widget> energyLine;  // on the accept button
  Ref<Widget> spinner;     // in its place while the server hasn't answered
  Ref<Widget> tabletTransform;
  Ref<TabletItem> tabletItem;
  Ref<Animator> energyAnimator;
  Ref<ClaimAnimView> claimAnimView;
  Ref<BusyFlag> busy;  // set from a sale to the end of its animation

  Event<bool> OnStartedClaimOrRefuse;  // whether it is a refusal
  Event<bool> OnItemClaimed;           // whether the player has haggled. Also raised when the request has failed
  Event<const std::optional<PawnShopStatus>&> OnItemRefused;

  void Started() override;

  void Show(std::string timerId);
  void Close();
  void SetShown(bool isShown);

 private:
  void SetEnabledButtons(bool enabled);
  void SetWaiting(bool isWaiting);
  void Slide(float height);
  void ShowOffer();
  Task<> AwaitOffer(Task<std::optional<SellTimerStatus>> spin);
  void OpenRoulette();
  Task<> Sell(std::string timerId, bool isOvertax);
  Task<> Celebrate(int amount, double secondsForEnergy);
  Task<> Refuse();

  std::string currentTimerId;
  Task<std::optional<SellTimerStatus>> renewal;  // of a spin that the player has left
  Tween openCloseTween;
  Subscription closingByBackKey;
};

// Announces the trophies of a sale when its money has been shown. The player may leave the shop before that, so this
// task belongs to no screen.
Task<> AnnounceTrophies(RankProgression earned, double moneyStartsAt);

// Fills the parent, which must clip its children.
PawnShopTabletUI& AddTablet(WidgetParent counter);

void BuildOverchargeInfoPopup(Object& root);

}  // namespace Gavelon
