#include "game/pawnshop/catalog/screens/CatalogUI.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/screens/RarityBadge.h"
#include "game/pawnshop/catalog/CatalogModel.h"
#include "game/pawnshop/catalog/screens/CategoryItemButton.h"

namespace Gavelon {

namespace {

using namespace Theme;

constexpr float TitleHeight = 132;
constexpr float CoverEdge = 16;
constexpr float CaptionHeight = 126;  // of a tile: its name and progress
constexpr float PageWidth = Display::Width - 2 * Gap;

const AnimatorController AlbumMotion{
    .States = {{.Name = "Arrive",
                .Length = Smooth,
                .Moves = {FadeFrom(0).Of("Categories"), SlideYFrom(-120).Of("Categories"),
                          SlideXFrom(PageWidth, PageWidth).Of("Category")}},
               {.Name = "Item",
                .Length = Smooth,
                .Moves = {SlideXTo(-PageWidth).Of("Categories"), SlideXTo(0).Of("Category")}},
               {.Name = "Back",
                .Length = Smooth,
                .Moves = {SlideXTo(0).Of("Categories"), SlideXTo(PageWidth).Of("Category")}}}};

std::string ProgressOf(const Category& category) {
  return Format("{0}/{1}", category.UnlockedItems, category.NumberOfItems);
}

// Four rows of tiles fill the page, also on a tall phone.
Vector2 TileSize() { return {AlbumCellSize.x, AlbumCellSize.y + (System<Display>().Size.y - Display::MinHeight) / 4}; }

// As high as the page, below its title.
ScrollView& AddScroll(Widget& view, std::string name) {
  ScrollView& scroll = AddScrollView(view, std::move(name));
  scroll.Size.y = -TitleHeight;
  scroll.GetObject().Position.y = -TitleHeight / 2;
  return scroll;
}

Button& AddCategoryButton(WidgetParent grid, const Category& category) {
  const bool isComplete = category.UnlockedItems == category.NumberOfItems;
  Button& button = AddWidget<Button>(grid, category.Config->Id).Filling();
  button.Face = Surface(isComplete ? Amber : Kraft, CardRadius, 5);
  button.Depth = 10;
  Image& picture = AddImage(button, "Picture").Filling(Tight);
  picture.Size.y -= CaptionHeight;
  picture.GetObject().Position.y = CaptionHeight / 2;
  picture.Load(category.Config->Asset);
  Label& name = AddText(button, "Name", Localized(category.Config->LocaleName)).Across(Anchor::Bottom, 56, Tight, 70);
  name.Style.weight = FontWeight::Bold;
  name.Style.wraps = false;
  Slider& bar = AddProgressBar(button, "Progress").Across(Anchor::Bottom, 46, 20, 18);
  bar.SetValue(static_cast<float>(category.UnlockedItems) / static_cast<float>(category.NumberOfItems));
  bar.Fill = Surface(Leaf, 22);
  AddOutlinedText(bar, "Amount", ProgressOf(category), Small).Filling();
  return button;
}

void AddSection(ScrollView& scroll, const RaritySection& section) {
  Stack& column = AddColumn(scroll, section.Rarity);
  AddRarityBadge(column, "Rarity", section.Rarity);
  Stack& grid = AddGrid(column, "Items", AlbumCellSize);
  for (const CatalogItem& item : section.Items) AddCategoryItemButton(grid, item);
}

}  // namespace

void CatalogUI::Started() {
  backButton->Clicked.Listen(*this, [this] { CloseCategory(); });
  categories = GameServices::GetService<CatalogModel>().GetCategories();
  InitCategories();
}

void CatalogUI::InitCategories() {
  if (categories.empty()) {
    AddImage(*categoryContentGroup, "Picture", "mail").Sized(260, 260);
    AddParagraph(*categoryContentGroup, "Empty", Localized("CatalogEmpty"), Faded);
    return;
  }
  Stack& grid = AddGrid(*categoryContentGroup, "Tiles", TileSize());
  for (const Category& category : categories)
    AddCategoryButton(grid, category).Clicked.Listen(*this, [this, &category] { OpenCategory(category); });
}

void CatalogUI::OpenCategory(const Category& category) {
  KvApp::Audio().PlaySound("sfx_generic_button");
  Localize(*categoryName, category.Config->LocaleName);
  categoryProgress->SetText(ProgressOf(category));
  scrollRect->GetObject().DestroyChildren();
  for (const RaritySection& section : category.ItemsPerRarity) AddSection(*scrollRect, section);
  scrollRect->ScrollToStart();
  animator->SetTrigger("Item");
  backKey = KvBackKeyManager::Instance().RegisterBackKeyEvent([this] { CloseCategory(); });
}

void CatalogUI::CloseCategory() {
  KvApp::Audio().PlaySound("sfx_button_back");
  animator->SetTrigger("Back");
  backKey.Cancel();
}

static Widget& AddPage(WidgetParent root) {
  Widget& screen = AddSubScreen(root, "Catalog");
  AddBackground(screen);
  Box& cover = AddWidget<Box>(screen, "Cover").Filling(Gap);
  cover.Style = Surface(Brick, PanelRadius, 6, 20);
  Box& page = AddWidget<Box>(cover, "Page").Filling(CoverEdge);
  page.Style = Surface(Cardboard, PanelRadius - CoverEdge, 4);
  page.ClipsChildren = true;
  return page;
}

void BuildCatalogScreen(Object& root) {
  auto& catalog = root.Add<CatalogUI>();
  Widget& page = AddPage(root);

  Widget& categories = AddWidget<Widget>(page, "Categories").Filling();
  AddTitle(categories, "Title", Localized("LobbyCatalog")).Across(Anchor::Top, TitleHeight);
  catalog.categoryContentGroup = AddScroll(categories, "Scroll");

  Widget& category = AddWidget<Widget>(page, "Category").Filling();
  catalog.backButton =
      AddIconButton(category, "Back", "back", ButtonKind::Plain).At(Anchor::UpperLeft, {Tight, -Tight});
  catalog.categoryName = AddTitle(category, "Name", "").Across(Anchor::Top, TitleHeight, 190);
  catalog.categoryProgress = AddTitle(category, "Amount", "").At(Anchor::UpperRight, {-Gap, 0}).Sized(160, TitleHeight);
  catalog.scrollRect = AddScroll(category, "Items");
  catalog.animator = page.GetObject().Add<Animator>(AlbumMotion);
}

}  // namespace Gavelon
