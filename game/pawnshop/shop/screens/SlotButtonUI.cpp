#include "game/pawnshop/shop/screens/SlotButtonUI.h"

#include <utility>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/screens/SmallWidgets.h"

namespace Gavelon {
namespace {

constexpr float BadgeScale = 0.72f;

const AnimatorController SlotMotion{
    .States = {
        {.Name = "AddItem",
         .Length = 0.9,
         .Moves = {FadeTo(0).Of("Stack"), ScaleFrom(1, 1.12f, Ease::InOutSine).Of("Plus")},
         .Loop = MoveLoop::BackAndForth},
        {.Name = "SellItem",
         .Length = 0.45,
         .Moves = {FadeTo(0).Of("Plus"), FadeFrom(1).Of("Stack"), SlideYFrom(190, 0, Ease::OutBounce).Of("Stack")}}}};

void BuildSlot(Object& root) {
  auto& slot = root.Add<SlotButtonUI>();
  Button& button = root.Add<Button>();
  slot.addItemButton = button;
  slot.board = AddImage(button, "Board").Across(Anchor::Bottom, SlotButtonSize.x);
  AddImage(button, "Plus", "plus").At(Anchor::Bottom, {0, 110}).Sized(120, 120);

  Widget& stack = AddWidget<Widget>(button, "Stack").Filling();
  slot.thumbnailImage = AddImage(stack, "Picture").Across(Anchor::Bottom, 232, 40, 66);
  slot.amountText = AddOutlinedText(stack, "Amount", "", Theme::Heading).Across(Anchor::Bottom, 70, 26, 74);
  slot.amountText->Style.horizontal = Align::End;
  slot.rarityBadge = AddRarityBadge(stack, "Rarity").At(Anchor::Bottom, {0, 20});
  slot.rarityBadge->GetObject().Scale = {BadgeScale, BadgeScale, 1};

  slot.animator = root.Add<Animator>(SlotMotion);
  auto& shrinking = root.Add<ShrinkButtonOnClick>();
  shrinking.scaleX = shrinking.scaleY = 0.94f;
}

}  // namespace

const Template SlotButton{.name = "Slot", .build = BuildSlot};

void SlotButtonUI::Init(std::string slotType) {
  type = std::move(slotType);
  board->SetPicture(System<Assets>().ReadPicture(IsTemporary() ? "Pawnshop/rented-board" : "Pawnshop/board"));
}

void SlotButtonUI::SetItem(std::string_view itemId, int amount) {
  const ItemConfig* item = GameServices::GetService<ItemRepository>().GetConfig(itemId);
  thumbnailImage->Load(item ? item->Thumbnail : "Pawnshop/parcel");
  rarityBadge->SetRarity(item ? item->Rarity : "");
  amountText->SetText(amount == 1 ? "" : "x" + std::to_string(amount));
  isSelling = true;
  animator->SetTrigger("SellItem");
}

}  // namespace Gavelon
