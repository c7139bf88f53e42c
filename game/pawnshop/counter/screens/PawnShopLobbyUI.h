#pragma once

#include <optional>

#include "game/core/screens/BusyFlag.h"
#include "game/pawnshop/counter/screens/PawnShopCustomersQueueUI.h"
#include "game/pawnshop/counter/screens/PawnShopQueueTimer.h"
#include "game/pawnshop/counter/screens/PawnShopTabletUI.h"
#include "game/pawnshop/counter/screens/ShopAssistant.h"
#include "game/pawnshop/directsale/screens/PawnDirectSaleButtonUI.h"
#include "game/pawnshop/shop/IPawnShopController.h"

namespace Gavelon {

// The pawn shop's counter, its first screen: the customers in their queue, the clock that says when the next one comes,
// and the tablet on which the player decides. It leaves the lobby's balances and tabs in sight.
//
// Customers, timers and ads come from the IPawnShopController. The state of the shop is reloaded from the registered
// IPawnShopModel, also while the tutorial's controller is open.
class PawnShopLobbyUI final : public Component {
 public:
  Ref<Button> hurryAdButton;
  Ref<Widget> freeBadgeAdButton;
  Ref<Button> openPawnShopUIButton;
  Ref<Widget> openPawnShopUIButtonWarning;
  Ref<PawnDirectSaleButtonUI> directSaleButton;
  Ref<PawnShopTabletUI> tablet;
  Ref<PawnShopQueueTimer> queueTimer;
  Ref<PawnShopCustomersQueueUI> customerQueue;
  Ref<ShopAssistant> vesk;
  Ref<BusyFlag> busy;

  void Started() override;
  void Destroyed() override;

 private:
  void ListenToTablet();
  void Reload(double delay = 0);
  Task<> FullUpdateQueue(double delay);
  void UpdateQueue(const PawnShopResponse& response);
  void UpdateTimer(const std::optional<DateTime>& queueExpiration);
  void ReloadAfterCountdown();

  void UpdateHurryAdButton();
  Task<> HurryQueue();

  void CheckIfPlayerNeedHelp(const PawnShopResponse& response);
  void AnimatePawnShopWarning(bool isNeeded);
  void OpenShelves();

  void OpenDirectSale();
  void ShowDirectSale(const SellItemsIapFinishedSignal& sale);

  Task<> reloading;
  double nextReloadDelay = 0;  // grows while the server names a time that has passed
  bool hasShownHurryOffer = false;
  Tween warningTween;
};

void BuildPawnShopLobby(Object& root);

}  // namespace Gavelon
