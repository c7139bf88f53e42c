#include "game/auction/phases/screens/MatchMakingPopup.h"

#include <optional>
#include <span>

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/match/screens/PlayerAvatar.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/screens/PlayerName.h"
#include "game/progression/milestones/MilestoneConfig.h"

namespace Gavelon {

namespace {

// The level of the highest milestone that these trophies reach.
std::optional<int> LevelOf(int trophies) {
  const MilestoneConfig* reached = nullptr;
  for (const MilestoneConfig& milestone : GameServices::GetService<MilestoneRepository>().GetAllConfigs())
    if (milestone.trophies <= trophies && (!reached || milestone.trophies > reached->trophies)) reached = &milestone;
  return reached ? std::optional(reached->rank + 1) : std::nullopt;
}

bool IsEventMatch() {
  const auto arena = GameServices::GetService<SignalBoard>().Look<AuctionArenaParams>();
  return arena && arena->IsEvent;
}

// One player's card.
class PlayerMatchmakingUI final : public Component {
 public:
  void Connect(const PlayerData& player) {
    ShowPlayerAvatar(avatarImage, Match::GetInstance()->GetPlayerAvatarId(player), AvatarImageSize::MEDIUM);
    playerNameText->SetText(player.PlayerName);
    const std::optional<int> level = IsEventMatch() ? std::nullopt : LevelOf(player.Trophies);
    groupTrophies->SetActive(level.has_value());
    if (level) rank->SetText(std::to_string(*level));
  }

  Ref<Image> avatarImage;
  Ref<Object> groupTrophies;
  Ref<Label> rank;
  Ref<Label> playerNameText;
};

class MatchMakingPopup final : public Component {
 public:
  void Created() override {
    const IAuctionRoom& room = Room();
    std::vector<PlayerData> seated = room.GetEnemiesData();
    seated.insert(seated.begin(), room.GetLocalPlayerData());
    players.resize(std::min(players.size(), seated.size()));
    for (std::size_t i = 0; i < players.size(); ++i) players[i]->Connect(seated[i]);
    Play();
  }

  std::vector<Ref<PlayerMatchmakingUI>> players;
  Ref<Widget> screen;

 private:
  Task<> Play() {
    TweenTo(*this, *screen, &Widget::Alpha, 0, Theme::Smooth).Delay(AuctionController::matchmakingTime - Theme::Smooth);
    co_await TweenTo(*this, *screen, &Widget::Alpha, 1, Theme::Smooth);
    for (const Ref<PlayerMatchmakingUI>& card : players) co_await SlamIn(card->GetObject());
  }

  Task<> SlamIn(Ref<Object> card) {
    card->SetActive(true);
    card->Scale = {2.4f, 2.4f, 1};
    TweenTo(*this, *card, &Object::Rotation, 0, 0.2);
    co_await TweenTo(*this, *card, &Object::Scale, {1, 1, 1}, 0.2).SetEase(Ease::InQuad);
    KvApp::Audio().PlaySound("sfx_match_card");
    TweenShake(*this, *card->Parent(), 0.2, {8, 16}, 30);
    co_await Seconds(0.15);
  }
};

struct CardPlace {
  Vector2 Position;
  float Tilt;  // while it flies in
  Theme::Shade Shade;
};
constexpr CardPlace CardPlaces[] = {{{-255, 400}, 14, Theme::Amber},
                                    {{255, 400}, -14, Theme::Brick},
                                    {{-255, -400}, -14, Theme::Teal},
                                    {{255, -400}, 14, Theme::Leaf}};

PlayerMatchmakingUI& AddPlayerCard(Widget& table, const CardPlace& place) {
  Box& box = AddWidget<Box>(table, "Card").At(Anchor::Center, place.Position).Sized(440, 560);
  box.Style = Theme::Surface(Theme::Cardboard, Theme::PanelRadius, 6, 24);
  box.GetObject().Rotation = place.Tilt;
  box.GetObject().SetActive(false);
  auto& card = box.GetObject().Add<PlayerMatchmakingUI>();

  Box& photo = AddWidget<Box>(box, "Photo").At(Anchor::Top, {0, -26}).Sized(388, 400);
  photo.Style = Theme::Inset(place.Shade, Theme::CardRadius, 5);
  card.avatarImage = AddImage(photo, "Avatar").At(Anchor::Bottom, {0, 5}).Sized(378, 378);
  card.playerNameText = AddText(box, "Name", "", Theme::Heading).Across(Anchor::Bottom, 120, Theme::Gap, 10);
  FitPlayerName(*card.playerNameText);
  card.playerNameText->Style.weight = FontWeight::Bold;

  Image& star = AddImage(box, "LevelStar", "star").At(Anchor::UpperLeft, {-36, 44}).Sized(170, 170);
  card.groupTrophies = star.GetObject();
  card.rank = AddOutlinedText(star, "Level", "", Theme::Heading).At(Anchor::Center, {0, -6}).Sized(110, 80);
  return card;
}

}  // namespace

void BuildMatchMakingPopup(Object& root) {
  auto& popup = root.Add<MatchMakingPopup>();
  Widget& screen = AddWidget<Widget>(root, "Screen").Filling();
  screen.CatchesTaps = true;
  screen.Alpha = 0;
  popup.screen = screen;
  AddBackground(screen, "waiting/arena");
  Widget& table = AddWidget<Widget>(screen, "Cards").Filling();
  for (const CardPlace& place : CardPlaces) popup.players.emplace_back(AddPlayerCard(table, place));
  AddImage(table, "Versus", "waiting/versus").At(Anchor::Center).Sized(300, 300);
}

}  // namespace Gavelon
