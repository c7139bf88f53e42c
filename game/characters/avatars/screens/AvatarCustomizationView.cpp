#include "engine/motion/Animator.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/avatars/screens/AvatarCustomizationUI.h"
#include "game/core/screens/HudController.h"
#include "game/core/screens/PlayerPanel.h"

namespace Gavelon {

namespace {

using namespace Theme;
using enum AvatarSlotCategory;

constexpr float CategoryRowHeight = 130;
constexpr float ColorRowHeight = 86;
constexpr float PedestalHeight = 150;
constexpr float WardrobeShare = 0.515f;  // of the screen's height

// The slots in the order of the row, each with its icon. The screen starts with the one in the middle.
constexpr std::pair<AvatarSlotCategory, std::string_view> Categories[] = {
    {Face, "avatarcategories/face"},
    {FacialHair, "avatarcategories/beard"},
    {Hair, "avatarcategories/hair"},
    {FaceAccessory, "avatarcategories/glasses"},
    {Head, "avatarcategories/head"},
    {Armor, "avatarcategories/clothes"},
    {BodyAccessory, "avatarcategories/accessory"},
    {Tattoo, "avatarcategories/tattoo"},
    {BodySkin, "avatarcategories/skin"},
};

const AnimatorController FigureMotion{
    .States = {{.Name = "Rest"}, {.Name = "Pop", .Length = Smooth, .Next = "Rest", .Moves = {ScaleFrom(0.95f)}}}};

const AnimatorController Arrival{
    .States = {{.Name = "Arrive", .Length = Smooth, .Moves = {FadeFrom(0), SlideYFrom(-400).Of("Wardrobe")}}}};

// The player's name, with a pencil, on the front of the pedestal.
Button& AddNamePlate(Widget& pedestal) {
  Button& plate = AddWidget<Button>(pedestal, "EditName").At(Anchor::Center, {0, -22}).Sized(440, 88);
  plate.Face = Surface(Night, 26, 5);
  plate.Face.borderColor = Amber.Bottom;
  auto& panel = plate.GetObject().Add<PlayerPanel>();
  panel.playerName = AddText(plate, "PlayerName", "", Heading, Cream).Filling(Tight).Sized(-130, -16);
  panel.playerName->Style.wraps = false;
  AddImage(plate, "Pencil", "pencil").At(Anchor::Right, {-Tight, 0}).Sized(62, 62);
  return plate;
}

// The upper half of the screen, below the balances.
void AddStage(Widget& view, AvatarCustomizationUI& screen) {
  Widget& stage = AddWidget<Widget>(view, "Stage").Filling();
  stage.AnchorMin.y = WardrobeShare;
  Image& pedestal =
      AddImage(stage, "Pedestal", "avatars/pedestal").At(Anchor::Bottom, {0, Tight}).Sized(620, PedestalHeight);
  pedestal.Style.keepsAspect = false;
  screen.editNameButton = AddNamePlate(pedestal);
  screen.avatarViewer = AddImage(stage, "Figure").Filling();
  screen.avatarViewer->Pivot = Anchor::Bottom;
  screen.avatarViewer->Size.y = -(PedestalHeight + TopBarHeight);
  screen.avatarViewer->GetObject().Position.y = PedestalHeight - 8;
  screen.avatarViewer->GetObject().Add<Animator>(FigureMotion);
  screen.loadingSpinner = AddSpinner(stage);
}

void AddWardrobe(Widget& view, AvatarCustomizationUI& screen) {
  Stack& panel = AddPanel(view, "Wardrobe").Filling(Tight);
  panel.AnchorMax.y = WardrobeShare;
  panel.Padding = Gap;
  panel.Spacing = Tight;
  Stack& content = AddColumn(panel, "Content", Tight).Filling();
  content.FitsContent = false;
  screen.wardrobe = content;
  screen.categories = AddCategoryScroll(content, CategoryRowHeight);
  for (const auto& [category, pictureKey] : Categories) screen.categories->AddCategory(category, pictureKey);
  screen.colors = AddColorScroll(content, ColorRowHeight);
  screen.categoryAreaUI = AddCategoryArea(content);

  Stack& buttons = AddRow(panel, "Buttons");
  screen.backButton = AddIconButton(buttons, "Back", "back");
  screen.saveButton = AddButton(buttons, "Save", Localized("AvatarSaveButton"));
}

}  // namespace

void BuildAvatarCustomization(Object& root) {
  auto& screen = root.Add<AvatarCustomizationUI>();
  screen.busy = root.Add<BusyFlag>();
  Widget& view = AddWidget<Widget>(root, "AvatarCustomization").Filling();
  AddBackground(view, "avatars/fitting-room");
  AddStage(view, screen);
  AddWardrobe(view, screen);
  AddHud(view);
  view.GetObject().Add<Animator>(Arrival);

  Box& cover = AddWidget<Box>(root, "Saving").Filling();
  cover.Style = {.top = Dim, .bottom = Dim, .borderColor = {}};
  cover.CatchesTaps = true;
  AddSpinner(cover);
  cover.GetObject().SetActive(false);
  screen.touchLocked = cover;
}

}  // namespace Gavelon
