#include "game/pawnshop/catalog/screens/CategoryItemButton.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/RarityBadge.h"
#include "game/progression/milestones/screens/LevelWidgets.h"

namespace Gavelon {

namespace {

using namespace Theme;

constexpr float NameHeight = 92;
constexpr float PaperHeight = AlbumCellSize.y - NameHeight - 2 * Tight;

void ShowThumbnail(Image& picture, const CatalogItem& item) {
  picture.Load(item.Config->Thumbnail);
  picture.Style.greyness = item.Unlocked() ? 0 : 1;
  picture.Alpha = item.Unlocked() ? 1 : 0.45f;
}

void AddFrame(WidgetParent grid, const CatalogItem& item) {
  Box& frame = AddWidget<Box>(grid, item.Config->Id).Filling();
  frame.Style = Inset({Cardboard.Bottom, Cardboard.Bottom, Kraft.Edge}, CardRadius, 4);
  AddImage(frame, "CityBadge", CityBadgeOf(item.CityToUnlock)).Across(Anchor::Top, 180, Gap, -Gap).Style.greyness =
      0.6f;
  AddText(frame, "City", Localized("CategoryItemCityUnlock", Localization::Get(item.CityToUnlock)), Small, Faded)
      .Across(Anchor::Bottom, NameHeight, Tight, Tight);
}

// A photo in the colour of its rarity.
void AddPhoto(WidgetParent grid, const CatalogItem& item) {
  Button& photo = AddWidget<Button>(grid, item.Config->Id).Filling();
  photo.Face = Surface(item.Unlocked() ? RarityStyleOf(item.Config->Rarity).Shade : Kraft, CardRadius, 5);
  photo.Depth = 10;
  Box& paper = AddWidget<Box>(photo, "Paper").Across(Anchor::Top, PaperHeight, Tight, -Tight);
  paper.Style = Inset(Cardboard, CardRadius - Tight);
  ShowThumbnail(AddImage(paper, "Picture").Filling(Tight), item);
  Label& name = AddText(photo, "Name", Localized(item.Config->Id), Small, item.Unlocked() ? Cream : Faded);
  name.Across(Anchor::Bottom, NameHeight, Tight, 6).Style.weight = FontWeight::Bold;
  photo.Clicked.Listen(photo, [item] {
    KvApp::Audio().PlaySound("sfx_generic_button");
    ShowPopup(SceneNameConstants::CatalogItemUI, item);
  });
}

void AddPrice(Stack& panel, const CatalogItem& item) {
  AddIconLabel(panel, "Price", "coin", std::to_string(item.Config->Price), Title);
}

void AddPlace(Stack& panel, const CatalogItem& item) {
  const bool isEvent = item.CityBadge == CatalogItem::EventBadge;
  if (!isEvent) AddImage(panel, "CityBadge", CityBadgeOf(item.CityToUnlock)).Sized(150, 150);
  AddParagraph(
      panel, "Place",
      Localized(isEvent ? "CategoryItemEvent" : "CategoryItemCityUnlock", Localization::Get(item.CityToUnlock)));
}

}  // namespace

void AddCategoryItemButton(WidgetParent grid, const CatalogItem& item) {
  item.Unlocked() || item.Available ? AddPhoto(grid, item) : AddFrame(grid, item);
}

void BuildCatalogItemPopup(Object& root) {
  auto& popup = root.Add<BasicPopup>();
  const auto item = GameServices::GetService<SignalBoard>().Consume<CatalogItem>();
  Stack& panel = AddPopup(root, Localized(item ? item->Config->Id : ""));
  if (item) {
    AddRarityBadge(panel, "Rarity", item->Config->Rarity);
    Image& glow = AddImage(panel, "Glow", "Popups/glow").Sized(460, 460);
    ShowThumbnail(AddImage(glow, "Picture").Filling(Gap), *item);
    item->Unlocked() ? AddPrice(panel, *item) : AddPlace(panel, *item);
  }
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
  GameServices::GetService<SignalDispatcher>().AddListener<OnLobbyCatalogUILoseFocus>(popup,
                                                                                      [&popup] { popup.Close(); });
}

}  // namespace Gavelon
