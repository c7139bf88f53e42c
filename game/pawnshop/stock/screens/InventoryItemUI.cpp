#include "game/pawnshop/stock/screens/InventoryItemUI.h"

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/screens/SmallWidgets.h"
#include "game/pawnshop/stock/Stacks.h"

namespace Gavelon {
namespace {

constexpr double SecondsBetweenTaps = 0.5;
constexpr float BadgeScale = 0.78f;

// One unit only: "1h" is anything from one hour to two.
std::string FormatPawnTimer(TimeSpan time) {
  const auto seconds = static_cast<int>(time.TotalSeconds());
  if (seconds >= 3600) return std::to_string(seconds / 3600) + Localization::Get("PawnTimeHour");
  if (seconds >= 60) return std::to_string(seconds / 60) + Localization::Get("PawnTimeMinutes");
  return std::to_string(seconds) + Localization::Get("PawnTimeSeconds");
}

void BuildCard(Object& root) {
  auto& card = root.Add<InventoryItemUI>();
  Button& button = root.Add<Button>();
  button.Depth = Theme::Tight;
  auto& shrinking = root.Add<ShrinkButtonOnClick>();
  shrinking.scaleX = shrinking.scaleY = 0.94f;
  card.button = button;

  AddImage(button, "Glow", "Popups/glow").Across(Anchor::Top, 260, -10, -30);
  card.thumbnailImage = AddImage(button, "Picture").Across(Anchor::Top, 196, Theme::Tight, -62);
  Box& frame = AddWidget<Box>(button, "Selected").Filling(-10);
  frame.Style = {.top = {0, 0, 0, 0}, .bottom = {0, 0, 0, 0}, .radius = Theme::CardRadius + 10, .border = 12};
  frame.Style.borderColor = Theme::Gold;
  AddImage(frame, "Tick", "ok").At(Anchor::UpperRight, {14, -52}).Sized(92, 92);
  card.boxImg = frame;
  card.rarityBadge = AddRarityBadge(button, "Rarity").At(Anchor::Top, {0, 6});
  card.rarityBadge->GetObject().Scale = {BadgeScale, BadgeScale, 1};
  card.amountTxt = AddOutlinedText(button, "Amount", "", Theme::Heading).At(Anchor::Top, {0, -180}).Sized(250, 66);
  card.amountTxt->Style.horizontal = Align::End;

  Box& footer = AddWidget<Box>(button, "Footer").Across(Anchor::Bottom, 116, 10, 10);
  footer.Style = Theme::Surface(Theme::Cardboard, Theme::CardRadius - 8);
  card.priceTxt = AddText(footer, "Price", "", Theme::Heading).Across(Anchor::Top, 62, 8, -2);
  card.priceTxt->Style.weight = FontWeight::Bold;
  IconLabel& time = AddIconLabel(footer, "Time", "clock", "", Theme::Small, Theme::Faded).At(Anchor::Bottom, {0, 4});
  card.pawnTimerTxt = time.Text;
}

}  // namespace

const Template InventoryItemCard{.name = "Item", .build = BuildCard};

void InventoryItemUI::Init(const ItemData& stack) {
  const ItemConfig& item = *GameServices::GetService<ItemRepository>().GetConfig(stack.Id);
  priceTxt->SetText("$" + std::to_string(ValueOf(stack)));
  amountTxt->SetText("x" + std::to_string(stack.Amount));
  pawnTimerTxt->SetText(FormatPawnTimer(TimeSpan::FromSeconds(item.pawnTimerSeconds * stack.Amount)));
  rarityBadge->SetRarity(item.Rarity);
  button->Face = Theme::Surface(RarityStyleOf(item.Rarity).Shade, Theme::CardRadius, 5);
  thumbnailImage->SetPicture(nullptr);
  thumbnailImage->Load(item.Thumbnail);
  blockedUntil = 0;
}

bool InventoryItemUI::AcceptsTap() {
  const double now = System<Clock>().GameTime();
  if (now < blockedUntil) return false;
  blockedUntil = now + SecondsBetweenTaps;
  return true;
}

}  // namespace Gavelon
