#include "game/characters/avatars/screens/CategorySlotItem.h"

#include "engine/assets/Assets.h"
#include "engine/motion/Animator.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localize.h"

namespace Gavelon {

using namespace Theme;

static constexpr int NoRankUnlocks = 999;
static constexpr float FooterHeight = 68;

static const AnimatorController CardMotion{
    .States = {{.Name = "Rest"},
               {.Name = "Pop", .Length = Smooth, .Next = "Rest", .Moves = {ScaleFrom(0.9f)}},
               {.Name = "Sold", .Length = 0.5, .Next = "Rest", .Moves = {ScaleFrom(1.15f), Flash(Gold)}}}};

void CategorySlotItem::Started() {
  selectButton->Clicked.Listen(*this, [this] {
    KvApp::Audio().PlaySound(item.Unlocked ? "sfx_avatars_change_skin" : "sfx_generic_locked");
    GetObject().Get<Animator>()->SetTrigger("Pop");
    OnButtonClicked();
  });
  buyButton->Clicked.Listen(*this, [this] {
    KvApp::Audio().PlaySound("sfx_button_select");
    OnBuyClicked();
  });
}

void CategorySlotItem::SetSelected(bool selected) {
  isSelected = selected;
  Refresh();
}

void CategorySlotItem::SetShowingDetails(bool shows) {
  isShowingDetails = shows && !item.Owned;
  Refresh();
}

void CategorySlotItem::SetOwned() {
  item.Owned = true;
  GetObject().Get<Animator>()->SetTrigger("Sold");
  SetShowingDetails(false);
}

void CategorySlotItem::Refresh() {
  const bool isForSale = item.Unlocked && !item.Owned;
  const bool isLocked = !item.Unlocked && !item.Owned;
  selectButton->Face = Surface(isSelected ? Amber : Kraft, CardRadius, isSelected ? 7 : 4);
  itemPrice->GetObject().SetActive(isForSale && !isShowingDetails);
  buyButton->GetObject().SetActive(isForSale && isShowingDetails);
  unlockText->GetObject().SetActive(isLocked);
  padlock->GetObject().SetActive(isLocked && !isShowingDetails);
  itemImage->Alpha = isLocked && !isShowingDetails ? 0.55f : 1;
  itemImage->Style.greyness = isLocked && !isShowingDetails ? 1 : 0;
  itemImage->Across(Anchor::Top, AvatarCardSize.y - 2 * Tight - (item.Owned ? 0 : FooterHeight), Tight, -Tight);
}

static void AddPicture(CategorySlotItem& card, Button& button) {
  const AvatarItemConfig& config = card.Item().Config;
  const std::string key = "AvatarThumbnails/" + config.Asset;
  if (!System<Assets>().HasPicture(key)) KvDebug::LogError("Failed to load avatar item! " + config.Name + " ");
  card.itemImage = AddImage(button, "Picture");
  card.itemImage->Load(key);
  card.padlock = AddImage(button, "Padlock", "scenery/padlock").At(Anchor::UpperRight, {-6, -6}).Sized(76, 76);
}

static void AddFooter(CategorySlotItem& card, Button& button) {
  const AvatarItemConfig& config = card.Item().Config;
  const Price price = Price::FromConfig(config.PriceType, config.Price);
  const bool hasIcon = price.Kind == PriceKind::Coins || price.Kind == PriceKind::Gems;
  card.itemPrice = AddIconLabel(button, "Price", hasIcon ? config.PriceType : "", std::to_string(config.Price));
  card.itemPrice->Across(Anchor::Bottom, FooterHeight - Tight, Tight, Tight);
  card.itemPrice->Text->Style.weight = FontWeight::Bold;
  card.buyButton = AddPriceButton(button, "Buy", price).Across(Anchor::Bottom, FooterHeight + 16, 9, 10);
  card.unlockText =
      AddText(button, "Unlock",
              config.MinimumRank == NoRankUnlocks ? Localized("Ranking_CrownUnlock")
                                                  : Localized("UnlockFeatureOnLevel", config.MinimumRank + 1),
              28);
  card.unlockText->Across(Anchor::Bottom, FooterHeight, Tight, 15);
}

CategorySlotItem& AddCategorySlotItem(WidgetParent grid, const AvatarItem& item) {
  Button& button = AddWidget<Button>(grid, item.Config.Id);
  auto& card = button.GetObject().Add<CategorySlotItem>(item);
  button.GetObject().Add<Animator>(CardMotion);
  card.selectButton = button;
  AddPicture(card, button);
  AddFooter(card, button);
  card.SetSelected(false);
  return card;
}

}  // namespace Gavelon
