#include "game/pawnshop/shop/screens/PawnShopUI.h"

#include <algorithm>
#include <utility>

#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/ads/IAdsService.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/ReconnectionNotice.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/shop/IPawnShopController.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/SlotCodes.h"
#include "game/pawnshop/shop/screens/AnimatedPawnshopAvatar.h"

namespace Gavelon {
namespace {

IPawnShopController& Controller() { return GameServices::GetService<IPawnShopController>(); }
IPawnShopModel& Model() { return Controller().Model(); }

constexpr float SignHeight = 170, FooterHeight = 380;

const AnimatorController ShelvesMotion{
    .States = {{.Name = "Default", .Length = 0.35, .Moves = {SlideYFrom(-Display::MaxHeight, 0, Ease::OutCubic)}},
               {.Name = "Exit", .Length = Theme::Smooth, .Moves = {SlideYTo(-Display::MaxHeight, Ease::InCubic)}}}};

}  // namespace

void PawnShopUI::Started() {
  openInventoryButton->Clicked.Listen(*this, [this] { OpenInventory(nullptr); });
  rentTemporarySlotsButton->Clicked.Listen(*this, [this] { ShowRentTemporarySlotsAd(); });
  backButton->Clicked.Listen(*this, [this] { Leave("sfx_button_back"); });
  closeButton->Clicked.Listen(*this, [this] { Leave("sfx_button_select"); });
  const bool isOnboarding = Controller().IsOnboarding();  // then the player leaves by the back button only
  scrollView->CanDrag = !isOnboarding;
  closeButton->GetObject().SetActive(!isOnboarding);
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this, isOnboarding] {
    if (!isOnboarding) Leave("sfx_button_back");
  });

  GameServices::GetService<SignalDispatcher>().AddListener<OnAdBecomeAvailableSignal>(
      *this, [this] { UpdateRentSlotsButton(); });
  InitSlotButtons();
}

// ---- the places ----

// The places appear when it is known which ones are taken, so that no stack is put where another one stands.
Task<> PawnShopUI::InitSlotButtons() {
  const int permanentSlots = co_await Model().GetPlayerSlotAmount();
  const int rentedSlots = co_await Model().GetUnlockedTemporarySlotsAmount();
  const std::vector<ItemSellingStatus> beingPlaced = Model().GetItemsBeingPlaced();
  const std::vector<SellTimerStatus> timers = co_await Model().GetCurrentSellTimers();

  for (int i = 0; i < permanentSlots; ++i) AddSlot(SlotTypes::Permanent);
  if (permanentSlots > 0)
    AddTutorialTarget(*allButtons.front()->addItemButton, OnboardingElementType::PAWN_SHOP_FIRST_SLOT);
  if (Model().AreTemporarySlotsActive())
    for (int i = 0; i < Model().GetMaxTemporarySlotAmount(); ++i) AddSlot(SlotTypes::Temporary).Lock();
  if (timers.size() > allButtons.size()) KvDebug::LogError("There are more active timers than slots");
  for (const SellTimerStatus& timer : timers) ShowStack(timer.SlotIndex, timer.ItemId, timer.Quantity);
  for (const ItemSellingStatus& stack : beingPlaced) ShowStack(stack.SlotIndex, stack.Id, stack.Quantity);
  UnlockTemporarySlots(rentedSlots);
  loadingSpinner->GetObject().SetActive(false);

  Model().OnItemsSuccessfullySold.Listen(*this, [this](const auto& sold) { OnItemsWereSuccessfullySold(sold); });
  auto& balances = GameServices::GetService<CurrencyModel>();
  balances.OnUpdateCache.Listen(*this, [this] { UpdateTemporarySlots(); });
  balances.OnInvalidateCache.Listen(*this, [this] { UpdateTemporarySlots(); });
  UpdateRentSlotsButton();
}

SlotButtonUI& PawnShopUI::AddSlot(const char* slotType) {
  Object& object = Instantiate(SlotButton, &slotsRoot->GetObject());
  SlotButtonUI& slot = *object.Get<SlotButtonUI>();
  object.Name = Format("Slot {0}", allButtons.size());
  slot.Init(slotType);
  if (slot.IsTemporary())
    object.SetSiblingIndex(static_cast<int>(std::ranges::count_if(allButtons, &SlotButtonUI::IsTemporary)));
  slot.addItemButton->Clicked.Listen(*this, [this, &slot] { OnSlotButtonClicked(slot); });
  allButtons.emplace_back(slot);
  return slot;
}

// Null if there is no such place.
SlotButtonUI* PawnShopUI::ShowStack(int slotCode, const std::string& itemId, int quantity) {
  const int index = NormalizeSlotIndex(slotCode);
  if (index < 0 || index >= std::ssize(allButtons)) {
    KvDebug::LogError(Format("Invalid Slot Index! {0} of {1}", slotCode, itemId));
    return nullptr;
  }
  if (!GameServices::GetService<ItemRepository>().GetConfig(itemId))
    KvDebug::LogError(Format("Invalid Item! {0}", itemId));
  SlotButtonUI& slot = *allButtons[index];
  slot.Unlock();  // a rented place stays for as long as its stack
  slot.SetItem(itemId, quantity);
  return &slot;
}

int PawnShopUI::FreeSlots() const {
  return static_cast<int>(std::ranges::count_if(allButtons, [](const auto& slot) { return slot->IsFree(); }));
}

void PawnShopUI::OnSlotButtonClicked(SlotButtonUI& slot) {
  if (slot.IsFree())
    OpenInventory(slot);
  else
    KvApp::Audio().PlaySound("sfx_generic_button");
}

void PawnShopUI::UpdateShelves() {
  const auto total = std::ranges::count_if(allButtons, [](const auto& slot) { return !slot->IsLocked(); });
  const bool hasRented =
      std::ranges::any_of(allButtons, [](const auto& slot) { return slot->IsTemporary() && !slot->IsLocked(); });
  shelvesAvailableText->SetText(
      Format(hasRented ? "{0} / <color=#00FF00>{1}</color>" : "{0} / {1}", total - FreeSlots(), total));
  openInventoryButton->Interactable = FreeSlots() > 0;
  SlotsChanged();
}

// ---- putting stacks on sale ----

Task<> PawnShopUI::OpenInventory(Ref<SlotButtonUI> selectedSlot) {
  KvApp::Audio().PlaySound("sfx_button_select");
  const auto stacks = co_await ShowPopup<std::vector<ItemData>>(
      SceneNameConstants::InventoryScene, OnInventoryOpenedSignal{*this, Controller().IsOnboarding()});
  if (stacks) PawnItems(*stacks, selectedSlot);
}

// The first stack goes to the place that the player has tapped, and the others to the free ones after it.
void PawnShopUI::PawnItems(const std::vector<ItemData>& stacks, const Ref<SlotButtonUI>& selectedSlot) {
  std::vector<ItemSellingStatus> placed;
  const auto selected = std::ranges::find(allButtons, selectedSlot.Get(), &Ref<SlotButtonUI>::Get);
  int index = static_cast<int>(selected - allButtons.begin()) - 1;
  for (const ItemData& stack : stacks) {
    index = NextFreeSlot(index);
    if (index < 0) break;
    SlotButtonUI& slot = *allButtons[index];
    slot.SetItem(stack.Id, stack.Amount);
    placed.push_back({.Id = stack.Id,
                      .Quantity = stack.Amount,
                      .SlotIndex = SlotCodeOf(index, slot.SlotType()),
                      .State = stack.State,
                      .SlotType = slot.SlotType()});
  }
  Model().PawnItems(std::move(placed));
  GameServices::GetService<SignalDispatcher>().Dispatch<OnPawnShopPawnItemsSignal>();
  UpdateShelves();
}

// After this one, and around the end of the shelves; -1 if there is none.
int PawnShopUI::NextFreeSlot(int previous) const {
  const int count = static_cast<int>(allButtons.size());
  for (int step = 1; step <= count; ++step)
    if (const int index = (previous + step) % count; allButtons[index]->IsFree()) return index;
  return -1;
}

void PawnShopUI::OnItemsWereSuccessfullySold(const std::vector<ItemSellingStatus>& soldItems) {
  KvApp::Audio().PlaySound("sfx_pawn_item_sell_sell");
  for (const ItemSellingStatus& sold : soldItems)
    if (SlotButtonUI* slot = ShowStack(sold.SlotIndex, sold.Id, sold.Quantity))
      PlayBurst(*slot, "Particles/spark", Bursts::Sparks);
  UpdateShelves();
}

// ---- rented places ----

Task<> PawnShopUI::UpdateTemporarySlots() {
  UnlockTemporarySlots(co_await Model().GetUnlockedTemporarySlotsAmount());
  co_await UpdateRentSlotsButton();
}

// Nothing is locked again during a visit.
void PawnShopUI::UnlockTemporarySlots(int unlockedAmount) {
  int unlocked = 0;
  for (const auto& slot : allButtons) unlocked += slot->IsTemporary() && !slot->IsLocked();
  for (const auto& slot : allButtons) {
    if (!slot->IsTemporary() || !slot->IsLocked() || unlocked >= unlockedAmount) continue;
    slot->Unlock();
    ++unlocked;
  }
  UpdateShelves();
}

Task<> PawnShopUI::UpdateRentSlotsButton() {
  const int amount = co_await Model().GetSlotsRentedByAd();
  rentTemporarySlotsButton->GetObject().SetActive(Model().AreTemporarySlotsActive());
  const char* text = amount > 1 ? "PawnShopRentMoreSlotsButton" : "PawnShopRentOneSlotButton";
  Localize(CaptionOf(*rentTemporarySlotsButton), amount > 0 ? text : "PawnShopAllSlotsRented", amount);
  rentTemporarySlotsButton->Interactable = co_await Controller().CanShowTemporarySlotAd() && !busy->IsSet();
  if (!rentTemporarySlotsButton->Interactable || std::exchange(hasShownRentTemporarySlotOffer, true)) co_return;
  Model().LogTemporarySlotVirtualOfferAnalytics();
}

Task<> PawnShopUI::ShowRentTemporarySlotsAd() {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_generic_button");
  Subscription renting = busy->Hold();
  rentTemporarySlotsButton->Interactable = false;
  const bool isRented = co_await Controller().ShowRentSlotsAd();
  renting.Cancel();
  UpdateRentSlotsButton();
  ShowPopup(isRented ? SceneNameConstants::PopupRentSlotsAdConfirmation : SceneNameConstants::PopupAdFailure);
}

// ---- the screen ----

Task<> PawnShopUI::Leave(const char* sound) {
  if (std::exchange(isLeaving, true)) co_return;
  KvApp::Audio().PlaySound(sound);
  animator->GetObject().GetWidget()->IsFrozen = true;
  animator->SetTrigger("Exit");
  co_await Seconds(Theme::Smooth);
  System<Scenes>().UnloadSceneOf(GetObject());
  GameServices::GetService<SignalDispatcher>().Dispatch<PawnShopBackSignal>();
}

namespace {

using namespace Theme;

void AddPlaces(PawnShopUI& shelves, Widget& screen) {
  ScrollView& view = AddScrollView(screen, "Places");
  view.Size.y = -(SignHeight + FooterHeight);
  view.GetObject().Position.y = (FooterHeight - SignHeight) / 2;
  view.Padding = 0;
  view.AlignLine = Align::Center;
  shelves.scrollView = view;
  shelves.slotsRoot = AddGrid(view, "Slots", SlotButtonSize, 0);
  shelves.loadingSpinner = AddSpinner(screen);
}

void AddSign(PawnShopUI& shelves, Widget& screen) {
  Box& sign = AddWidget<Box>(screen, "Sign").Across(Anchor::Top, SignHeight - Gap);
  sign.Style = Surface(Brick, 0, 0, 16);
  sign.CatchesTaps = true;
  Image& emblem = AddImage(sign, "Emblem", "pawnshop").At(Anchor::Left, {Margin, 0}).Sized(120, 120);
  emblem.GetObject().Add<AnimatedPawnshopAvatar>();
  AddOutlinedText(sign, "Title", Localized("PawnShopShelves"), Title).At(Anchor::Center, {-60, 0}).Sized(440, 110);
  Box& count = AddWidget<Box>(sign, "Count").At(Anchor::Right, {-150, 0}).Sized(220, 84);
  count.Style = Inset({Night.Edge, Night.Edge, Amber.Edge}, 42, 3);
  shelves.shelvesAvailableText = AddText(count, "Available", "", Body, Cream).Filling(Tight);
  shelves.shelvesAvailableText->Style.weight = FontWeight::Bold;
  shelves.closeButton = AddCloseButton(sign).At(Anchor::Right, {-Gap, 0});
}

void AddFooter(PawnShopUI& shelves, Widget& screen) {
  Stack& footer = AddWidget<Stack>(screen, "Footer").Across(Anchor::Bottom, FooterHeight);
  footer.Surface = Surface(Night, 0, 0, 16);
  footer.CatchesTaps = true;
  footer.Padding = footer.Spacing = Gap;
  Button& rent = AddButton(footer, "Rent", "", ButtonKind::Secondary);
  AddImage(rent, "Icon", "video").At(Anchor::Left, {Gap, 0}).Sized(96, 96);
  CaptionOf(rent).Size.x -= 140;
  CaptionOf(rent).GetObject().Position.x = 60;
  rent.IsCostly = true;
  rent.GetObject().SetActive(false);
  shelves.rentTemporarySlotsButton = rent;
  Stack& buttons = AddRow(footer, "Buttons");
  shelves.backButton = AddIconButton(buttons, "Back", "back");
  shelves.openInventoryButton = AddButton(buttons, "OpenInventory", Localized("PawnShopSellButton"));
  shelves.openInventoryButton->Interactable = false;
  AddTutorialTarget(*shelves.backButton, OnboardingElementType::PAWN_SHOP_BACK_BUTTON);
  AddTutorialTarget(*shelves.openInventoryButton, OnboardingElementType::PAWN_SHOP_SELL_BUTTON);
}

}  // namespace

void BuildPawnShopShelves(Object& root) {
  auto& shelves = root.Add<PawnShopUI>();
  shelves.busy = root.Add<BusyFlag>();
  // The counter's top bar stays in sight.
  Widget& screen = AddWidget<Widget>(root, "Shelves").Filling();
  screen.Size.y = -TopBarHeight;
  screen.GetObject().Position.y = -TopBarHeight / 2;
  shelves.animator = screen.GetObject().Add<Animator>(ShelvesMotion);
  AddBackground(screen, "Pawnshop/wall");
  AddPlaces(shelves, screen);
  AddSign(shelves, screen);
  AddFooter(shelves, screen);
  AddReconnectionNotice(screen).At(Anchor::Top, {0, -SignHeight});
}

}  // namespace Gavelon
