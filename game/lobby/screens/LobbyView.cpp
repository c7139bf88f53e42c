#include "game/lobby/screens/LobbyView.h"

#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/avatars/screens/AvatarImage.h"
#include "game/characters/avatars/screens/EditAvatarButton.h"
#include "game/characters/roster/screens/CharacterImage.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/screens/HudController.h"
#include "game/core/screens/PlayerPanel.h"
#include "game/lobby/news/screens/NewsButtons.h"
#include "game/lobby/screens/ButtonSelect.h"
#include "game/lobby/screens/LatePurchaseResults.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/lobby/screens/PawnShopNotificationBadge.h"
#include "game/lobby/tutorial/screens/LobbyScripts.h"
#include "game/onboarding/screens/OnboardingObjectToggle.h"
#include "game/pawnshop/energy/screens/EnergyPopup.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/progression/events/screens/EventLobbyButtonUI.h"
#include "game/progression/gacha/screens/GachaHolderUI.h"
#include "game/progression/league/screens/LeagueLobbyButton.h"
#include "game/progression/milestones/screens/FeatureLockComponent.h"
#include "game/progression/milestones/screens/MilestoneAnimationTriggerUI.h"
#include "game/settings/screens/FakeDoorButton.h"
#include "game/settings/screens/SettingsUI.h"
#include "game/store/screens/HCVideoAdButton.h"
#include "game/store/screens/NewProductOfferNotification.h"

namespace Gavelon {

namespace {

using namespace Theme;

constexpr int TabCount = 5;
constexpr float PlayerHeight = 176;
constexpr float ChestRowHeight = 230;

const AnimatorController Breathing{.States = {{.Name = "Breathe",
                                               .Length = 1.7,
                                               .Moves = {ScaleFrom(1, 1.018f, Ease::InOutSine)},
                                               .Loop = MoveLoop::BackAndForth}}};

// The place of a tab, counted from the left.
Widget& AddTabSlot(Widget& tabs, int index) {
  Widget& slot = AddWidget<Widget>(tabs, "Slot").Filling();
  slot.AnchorMin.x = static_cast<float>(index) / TabCount;
  slot.AnchorMax.x = static_cast<float>(index + 1) / TabCount;
  return slot;
}

void AddTabs(Widget& hud, LobbyController& lobby) {
  Box& bar = AddWidget<Box>(hud, "Tabs").Across(Anchor::Bottom, TabBarHeight);
  bar.Style = Surface(Night, 0);
  bar.Style.shine = 0;
  AddWidget<Box>(bar, "Rim").Across(Anchor::Top, 6).Style = {
      .top = Amber.Bottom, .bottom = Amber.Edge, .borderColor = {}};
  bar.CatchesTaps = true;
  Widget& tabs = AddWidget<Widget>(bar, "Slots").Filling();
  lobby.lobbyTabs = tabs;
  AddNewOfferBadge(AddTabButton(AddTabSlot(tabs, 0), "Store", "shop", Localized("LobbyStore")));
  Button& pawnShop = AddTabButton(AddTabSlot(tabs, 1), "PawnShop", "pawnshop", Localized("LobbyPawnShop"));
  AddPawnShopBadge(pawnShop);
  AddFeatureLock(pawnShop, UnlockId::Pawnshop);
  lobby.auctionButton = AddTabButton(AddTabSlot(tabs, 2), "Home", "logo/gavel", Localized("LobbyAuction"));
  lobby.auctionButton->GetObject().Get<ButtonSelect>()->Selected = true;
  Button& catalog = AddTabButton(AddTabSlot(tabs, 3), "Catalog", "album", Localized("LobbyCatalog"));
  AddFeatureLock(catalog, UnlockId::Catalog);
  AddTabButton(AddTabSlot(tabs, 4), "Characters", "bidders", Localized("LobbyCharacters"));
}

// Scaled about its feet.
void StandInStreet(Image& figure, Vector2 feet, float pace) {
  figure.At(Anchor::Center, feet).Pivot = Anchor::Bottom;
  figure.GetObject().Add<Animator>(Breathing).Speed = pace;
}

// For round buttons, from below the player's panel downwards.
Stack& AddSideColumn(Widget& view, std::string name, Vector2 corner, float x) {
  const float y = -(TopBarHeight + PlayerHeight + 2 * Gap);
  return AddColumn(view, std::move(name)).At(corner, {x, y}).Sized(RoundButtonSize, 0);
}

void AddMainView(Widget& hud, LobbyController& lobby) {
  Widget& view = AddWidget<Widget>(hud, "MainView").Filling();
  lobby.onOpenLobby.Listen(view, [&view] { view.GetObject().SetActive(true); });
  lobby.onCloseLobby.Listen(view, [&view] { view.GetObject().SetActive(false); });

  // Both have room between the columns of round buttons.
  StandInStreet(AddCharacterImage(view, "Character", CharacterImage::ImageType::FULL).Sized(370, 555), {175, -270},
                0.8f);
  AddImage(view, "Shadow", "Avatars/shadow").At(Anchor::Center, {-170, -258}).Sized(282, 282);
  StandInStreet(AddAvatarImage(view, "Avatar", AvatarImageSize::FULL).Sized(348, 570), {-170, -270}, 1);

  Button& play = AddButton(view, "Play", Localized("ButtonPlay"));
  play.At(Anchor::Bottom, {0, TabBarHeight + ChestRowHeight + Gap}).Sized(600, 200);
  play.Face.shadow = 24;
  CaptionOf(play).Style.size = Huge;
  AddGachaHolder(view).Across(Anchor::Bottom, ChestRowHeight - Gap, Gap, TabBarHeight + Gap);

  Stack& left = AddSideColumn(view, "LeftButtons", Anchor::UpperLeft, Gap);
  AddFeatureLock(*AddEditAvatarButton(left).button, UnlockId::Avatar);
  AddLeagueLobbyButton(left).SeasonEnded.Listen(lobby, [&lobby] { lobby.TriggerLobbyPopups(SeasonEndSteps()); });
  AddEventsButton(left);
  AddClubsButton(left);

  Stack& right = AddSideColumn(view, "RightButtons", Anchor::UpperRight, -Gap);
  AddSettingsButton(right);
  AddHCVideoAdButton(right);
  Stack& pages = AddColumn(right, "WebPages");
  pages.GetObject().Add<OnboardingObjectToggle>();
  AddNewsButton(pages);
  AddSurveyButton(pages);
}

// The avatar's face, or the profile's photo over it, and the name. The level goes below the name.
Widget& AddPlayer(Widget& hud) {
  Widget& player = AddWidget<Widget>(hud, "Player").Across(Anchor::Top, PlayerHeight, Gap, -TopBarHeight - Gap);
  auto& panel = player.GetObject().Add<PlayerPanel>();
  Box& frame = AddWidget<Box>(player, "Frame").At(Anchor::Left).Sized(PlayerHeight, PlayerHeight);
  frame.Style = Surface(Teal, CardRadius, 8, 12);
  frame.Style.borderColor = Cream;
  AddAvatarImage(frame, "Face", AvatarImageSize::ZOOM).Filling(8);
  panel.playerPhoto = AddImage(frame, "Photo").Filling(Tight);
  panel.showsGuestPicture = false;
  panel.playerName = AddOutlinedText(player, "Name", "", Heading).At(Anchor::UpperLeft, {200, 0}).Sized(620, 70);
  panel.playerName->Style.horizontal = Align::Start;
  panel.playerName->Style.wraps = false;
  return player;
}

Widget& AddCover(Object& root, std::string name, Color color) {
  Box& cover = AddWidget<Box>(root, std::move(name)).Filling();
  cover.Style = {.top = color, .bottom = color, .borderColor = {}};
  cover.CatchesTaps = true;
  AddSpinner(cover);
  return cover;
}

Widget& AddConnectingCover(Object& root) {
  Widget& cover = AddCover(root, "Connecting", Dim);
  cover.LiftedTo = Layer::Panel;
  AddOutlinedText(cover, "Message", Localized("LobbyConnecting"), Heading).Across(Anchor::Center, 80, Margin, -150);
  cover.GetObject().SetActive(false);
  return cover;
}

}  // namespace

void BuildLobby(Object& root) {
  auto& lobby = root.Add<LobbyController>();
  root.Add<LatePurchaseResults>();
  AddBackground(root, "Lobby/street");

  Widget& hud = AddWidget<Widget>(root, "Hud").Filling();
  lobby.lobbyButtons = hud;
  AddMainView(hud, lobby);
  Button& milestones = AddWidget<Button>(AddPlayer(hud), "Milestones").At(Anchor::LowerLeft, {190, -14});
  MilestonesTrophiesBarUI& level = AddTrophyBar(milestones.Sized(600, TrophyBarHeight)).Filling();
  AddTabs(hud, lobby);
  AddBuyEnergyButton(AddHud(hud, GameServices::GetService<PawnShopRepository>().GetConfig().energyMaxAmount));

  MilestoneAnimationTriggerUI& trophies = AddTrophySequence(root, level);
  lobby.onOpenLobby.Listen(trophies, [&trophies] { trophies.Refresh(); });

  lobby.onboardingController = AddLobbyOnboarding(lobby);

  lobby.loadingLobbyPanel = AddCover(root, "Loading", Dusk.Bottom);
  lobby.loadingGamePanel = AddConnectingCover(root);
}

}  // namespace Gavelon
