#include "game/pawnshop/counter/screens/TabletItem.h"

#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/items/ItemConfig.h"
#include "game/pawnshop/shop/Offers.h"

namespace Gavelon {

void TabletItem::SetItem(const SellTimerStatus& stack) {
  const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(stack.ItemId);
  const std::string rarity = item ? item->Rarity : "";
  const int listPrice = ListPriceOf(stack);
  Localize(*itemName, stack.ItemId);
  itemPrice->SetText("$" + std::to_string(listPrice));
  amount->SetText("x" + std::to_string(stack.Quantity));
  amount->GetObject().SetActive(stack.Quantity > 1);
  itemRarity->SetRarity(rarity);
  frame->Style = Theme::Surface(RarityStyleOf(rarity).Shade, Theme::CardRadius, 6);
  offerBadge->Show(listPrice, stack.OfferValue);
  itemImage->Load(item ? item->Thumbnail : "");
}

TabletItem& AddTabletItem(WidgetParent parent) {
  constexpr float pictureSize = 372;
  Widget& place = AddWidget<Widget>(parent, "Item").Across(Anchor::Top, pictureSize, 44, -52);
  auto& card = place.GetObject().Add<TabletItem>();

  card.frame = AddWidget<Box>(place, "Frame").At(Anchor::Left).Sized(pictureSize, pictureSize);
  AddImage(*card.frame, "Glow", "Popups/glow").Filling();
  card.itemImage = AddImage(*card.frame, "Picture").Filling(Theme::Gap);
  card.amount =
      AddOutlinedText(*card.frame, "Amount", "", Theme::Title).At(Anchor::LowerRight, {-16, 8}).Sized(160, 84);
  card.amount->Style.horizontal = Align::End;

  Widget& details = AddWidget<Widget>(place, "Details").Filling();
  details.Size.x = -pictureSize - Theme::Gap;
  details.GetObject().Position.x = (pictureSize + Theme::Gap) / 2;
  card.itemName = AddTitle(details, "Name", "").Across(Anchor::Top, 124);
  card.itemRarity = AddRarityBadge(details, "Rarity").At(Anchor::Top, {0, -146});
  IconLabel& price =
      AddIconLabel(details, "Price", "Scenery/price-tag", "", Theme::Heading).At(Anchor::Bottom, {0, 94});
  card.itemPrice = price.Text;
  card.offerBadge = AddProfitBadge(details, "Profit", 88).At(Anchor::Bottom, {0, -6});
  return card;
}

}  // namespace Gavelon
