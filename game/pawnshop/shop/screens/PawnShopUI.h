#pragma once

#include <vector>

#include "engine/ui/Widgets.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/screens/BusyFlag.h"
#include "game/pawnshop/shop/screens/SlotButtonUI.h"

namespace Gavelon {

class PawnShopUI;

// The record of the picker "PawnShop_Inventory". The tutorial waits for it.
struct OnInventoryOpenedSignal {
  Ref<PawnShopUI> Shelves;
  bool isOnboarding = false;
};

// The shelves of the pawn shop: what is on sale, and the free places. The player puts stacks on sale here, and rents
// further places by watching a video.
//
// A place is known to the model by its index in the order of creation, permanent ones first: see SlotCodes.h. On the
// screen, the rented ones come first.
class PawnShopUI final : public Component {
 public:
  Ref<Stack> slotsRoot;
  Ref<ScrollView> scrollView;
  Ref<Label> shelvesAvailableText;
  Ref<Button> rentTemporarySlotsButton;
  Ref<Button> openInventoryButton;
  Ref<Button> backButton;
  Ref<Button> closeButton;
  Ref<Widget> loadingSpinner;
  Ref<BusyFlag> busy;
  Ref<Animator> animator;

  int FreeSlots() const;
  Event<> SlotsChanged;  // other ones are free now

  void Started() override;

 private:
  Task<> InitSlotButtons();
  SlotButtonUI& AddSlot(const char* slotType);
  SlotButtonUI* ShowStack(int slotCode, const std::string& itemId, int quantity);
  void OnSlotButtonClicked(SlotButtonUI& slot);

  Task<> OpenInventory(Ref<SlotButtonUI> selectedSlot);
  void PawnItems(const std::vector<ItemData>& stacks, const Ref<SlotButtonUI>& selectedSlot);
  int NextFreeSlot(int previous) const;
  void OnItemsWereSuccessfullySold(const std::vector<ItemSellingStatus>& soldItems);

  Task<> UpdateTemporarySlots();
  void UnlockTemporarySlots(int unlockedAmount);
  Task<> UpdateRentSlotsButton();
  Task<> ShowRentTemporarySlotsAd();

  void UpdateShelves();
  Task<> Leave(const char* sound);

  std::vector<Ref<SlotButtonUI>> allButtons;
  bool isLeaving = false;
  bool hasShownRentTemporarySlotOffer = false;
};

void BuildPawnShopShelves(Object& root);

}  // namespace Gavelon
