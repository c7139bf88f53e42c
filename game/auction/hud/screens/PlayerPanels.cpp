#include "game/auction/hud/screens/PlayerPanels.h"

#include "engine/core/Waits.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/hud/screens/PlayerPanel.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {
namespace {

constexpr int EnemySeats = 3;
constexpr float Away = 400;

const AnimatorController PanelsMotion{
    .States = {
        {.Name = "Hidden", .Moves = {FadeTo(0), SlideYTo(Away).Of("Enemies"), SlideYTo(-Away).Of("Local")}},
        {.Name = "Show",
         .Length = 0.5,
         .Moves = {FadeFrom(1), SlideYTo(0, Ease::OutBack).Of("Enemies"), SlideYTo(0, Ease::OutBack).Of("Local")}},
        {.Name = "Leave",
         .Length = 0.5,
         .Next = "Hidden",
         .Moves = {SlideYTo(Away, Ease::InBack).Of("Enemies"), SlideYTo(-Away, Ease::InBack).Of("Local")}},
    }};

}  // namespace

void PlayerPanels::Started() {
  const IAuctionRoom& room = Room();
  const bool isBiddingOver = room.GetAuctionStatus() > AuctionStatus::PLAY;
  if (isBiddingOver) return;
  if (room.GetAuctionStatus() == AuctionStatus::PLAY) Connect();
  if (room.GetCurrentLotIndex() > 0 || room.GetCurrentLotStatus() != LotStatus::WAITING) Show();

  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnAuctionStartedSignal>(*this, [this] { Connect(); });
  signals.AddListener<OnLotInspectSignal>(*this, [this] { Show(); });
  signals.AddListener<OnLotStartedSignal>(*this, [this] { Show(); });
  signals.AddListener<OnAuctionFinishedSignal>(*this, [this] { Leave(); });
}

void PlayerPanels::Connect() {
  if (std::exchange(isConnected, true)) return;  // the start is repeated after a rejoin
  const Match& match = *Match::GetInstance();
  const auto connect = [&](PlayerUIController& panel, const PlayerData& player) {
    panel.GetObject().SetActive(true);
    panel.Connect(player, match.IsLocalPlayer(player), match.GetPlayerAvatarId(player));
  };
  const std::vector<PlayerData> enemies = match.Room().GetEnemiesData();
  for (size_t i = 0; i < std::min(enemies.size(), enemyPanels.size()); ++i) connect(*enemyPanels[i], enemies[i]);
  connect(*localPanel, match.Room().GetLocalPlayerData());
}

void PlayerPanels::Show() { animator->SetTrigger("Show"); }

// They stay to show the last sale.
Task<> PlayerPanels::Leave() {
  co_await Seconds(Match::AuctioneerFinishDelay);
  animator->SetTrigger("Leave");
}

PlayerPanels& AddPlayerPanels(WidgetParent parent) {
  using namespace HudLayout;
  Widget& all = AddWidget<Widget>(parent, "PlayerPanels").Filling();
  auto& panels = all.GetObject().Add<PlayerPanels>();

  Stack& enemies = AddRow(all, "Enemies", PanelSize.y);
  enemies.GetObject().Position.y = -Edge - Theme::Tight;
  enemies.Spacing = Edge;
  for (int i = 1; i <= EnemySeats; ++i) {
    panels.enemyPanels.emplace_back(AddPlayerPanel(enemies, "Enemy " + std::to_string(i)));
    panels.enemyPanels.back()->GetObject().SetActive(false);
  }
  Widget& local = AddWidget<Widget>(all, "Local").Sized(PanelSize.x, PanelSize.y).At(Anchor::LowerLeft, OwnPanel);
  panels.localPanel = AddPlayerPanel(local, "Own panel");
  panels.animator = all.GetObject().Add<Animator>(PanelsMotion);
  return panels;
}

}  // namespace Gavelon
