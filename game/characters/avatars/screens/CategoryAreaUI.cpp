#include "game/characters/avatars/screens/CategoryAreaUI.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Console.h"
#include "engine/motion/Animator.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/avatars/AvatarPartCatalog.h"

namespace Gavelon {

static const AnimatorController GridMotion{
    .States = {{.Name = "Arrive", .Length = Theme::Smooth, .Moves = {FadeFrom(0), SlideYFrom(-60)}}}};

// Free items come first, then one currency after the other.
static void SortByPrice(std::vector<AvatarItem>& items) {
  std::ranges::stable_sort(items, {}, [](const AvatarItem& item) {
    const AvatarItemConfig& config = item.Config;
    return std::tuple(config.Price != 0, config.PriceType, config.Price, config.MinimumRank);
  });
}

void CategoryAreaUI::ShowCategory(AvatarSlotCategory category, std::string equippedPart) {
  loading.Stop();
  contentArea->GetObject().DestroyChildren();
  contentArea->ScrollToStart();
  loading = LoadCategoryItems(category, std::move(equippedPart));
}

Task<> CategoryAreaUI::LoadCategoryItems(AvatarSlotCategory category, std::string equippedPart) {
  std::vector<AvatarItem> items =
      co_await GameServices::GetService<AvatarController>().Model.GetCategoryItems(category);
  SortByPrice(items);
  Stack& grid = AddGrid(*contentArea, "Items", AvatarCardSize, Theme::Tight);
  grid.GetObject().Add<Animator>(GridMotion);
  for (const AvatarItem& item : items) {
    if (System<AvatarPartCatalog>().Pack(category).Has(item.Config.Asset))
      AddItem(grid, item, item.Config.Asset == equippedPart);
    else
      LogWarning("can't find part: " + item.Config.Asset);
  }
}

void CategoryAreaUI::AddItem(Stack& grid, const AvatarItem& item, bool isEquipped) {
  CategorySlotItem& card = AddCategorySlotItem(grid, item);
  card.OnButtonClicked.Listen(*this, [this, &card] { OnItemClicked(card); });
  card.OnBuyClicked.Listen(*this, [this, &card] { OnBuyClicked(card); });
  if (isEquipped) Select(&card);
}

void CategoryAreaUI::Select(CategorySlotItem* card) {
  if (currentSelectedSlotItem) {
    currentSelectedSlotItem->SetSelected(false);
    currentSelectedSlotItem->SetShowingDetails(false);
  }
  currentSelectedSlotItem = card;
  if (card) card->SetSelected(true);
}

CategoryAreaUI& AddCategoryArea(WidgetParent parent) {
  ScrollView& content = AddScrollView(parent, "Area");
  content.Padding = Theme::Tight;
  auto& area = content.GetObject().Add<CategoryAreaUI>();
  area.contentArea = content;
  return area;
}

}  // namespace Gavelon
