#pragma once

#include "engine/motion/Timeline.h"
#include "framework/core/audio/KvAudioHandle.h"
#include "game/core/screens/BusyFlag.h"
#include "game/pawnshop/haul/HaulSignals.h"
#include "game/pawnshop/haul/IHaulSource.h"
#include "game/pawnshop/haul/screens/HaulOnboardingController.h"
#include "game/pawnshop/haul/screens/HaulSlotPurchaseUI.h"
#include "game/pawnshop/haul/screens/HaulTruck.h"
#include "game/pawnshop/stock/screens/ClaimAnimView.h"
#include "game/pawnshop/stock/screens/InventoryGrid.h"

namespace Gavelon {

// What the player can do at the moment.
enum class HaulState { Collect, Sell, Transition };

// The haul. The truck arrives, the player chooses what it takes, it leaves, and the rest is sold. A player who hasn't
// seen the pawn shop yet sells everything, without a truck.
//
// The timeline moves the truck, and its marks lead from one step to the next. It stands still while the player chooses.
class HaulUI final : public Component {
 public:
  static constexpr float OffScreen = 900;  // the truck's distance when it is out of sight
  static constexpr double ExitSeconds = 0.3;
  static constexpr float YardHeight = 670;
  static constexpr float LowYardHeight = 394;  // without the truck; every phone then cuts the last row of a long list

  Ref<Widget> yard;   // with the truck, in the upper part of the screen
  Ref<Widget> panel;  // fills the rest
  Ref<Label> title;
  Ref<Label> availableTruckSlotsText;
  Ref<InventoryGrid> grid;
  Ref<Object> loading;  // until the stacks are there
  Ref<Button> collectButton;
  Ref<HaulSlotPurchaseUI> haulSlotPurchase;
  Ref<Object> slotsRow;  // the truck's free slots, and the offer of more
  Ref<Object> salePanel;
  Ref<Label> shareText;  // which part of the value a sale brings
  Ref<Button> sellButton;
  Ref<Button> adButton;
  Ref<Object> freeBadgeAdButton;
  Ref<HaulTruck> truck;
  Ref<Timeline> timeline;
  Ref<Animator> animator;
  Ref<ClaimAnimView> scToHudAnimation;
  Ref<BusyFlag> busy;  // an ad, a sale or a purchase is under way
  Ref<HaulOnboardingController> tutorial;

  void SetYardHeight(float visible);  // the rest is above the screen

  void Created() override;
  void Started() override;
  void Destroyed() override;

 private:
  // The two ways through the haul. A script of the tutorial may start at the end of either.
  Task<> InitHaulTruck();
  Task<> InitNoTransitionFastSell();

  // The marks of the timeline
  void MarkTimeline();
  void OnTruckArrive();

  void OnSelectionChanged();
  void ShowMoreSlots(bool isNeeded);
  void UpdateTruckSlotsText();
  Task<> OnCollectItemsClicked();
  void DispatchTruck();
  void CollectItems();
  Task<> FinishSelectionStage();
  void HideCollecting();

  Task<> PurchaseSlots();
  Task<> ShowBoughtSlots();
  Task<> ShowVideoAd();
  Task<> SellItems(bool isAd);
  Task<> ShowSale(HaulSale sale);
  Task<> ExitHaul();

  void SetState(HaulState state);
  void UpdateButtons();
  void HandleBackkey();

  OnHaulOpenedSignal signal;
  IHaulSource* source = nullptr;  // a service, or the tutorial
  HaulState currentState = HaulState::Transition;
  std::vector<ItemData> selectedItems;
  std::vector<ItemData> itemsToSell;
  bool hasMovedItems = false;
  KvAudioHandle truckAudioLoop;
};

void BuildHaul(Object& root);  // HaulView.cpp

}  // namespace Gavelon
