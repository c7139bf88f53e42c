#include "game/auction/results/screens/ResultsController.h"

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/results/ResultsRules.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/router/RouterService.h"
#include "game/core/scenes/WithRecord.h"
#include "game/core/screens/TurningRays.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/pawnshop/haul/HaulSignals.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/MilestoneAnimationTriggerUI.h"

namespace Gavelon {
namespace {

constexpr int PanelCount = 4;
constexpr double ShowSeconds = 3.5;

std::string PanelName(int place) { return Format("Place{0}", place); }

AnimatorState Dropping(const std::string& child, double seconds, std::string next) {
  return {.Name = child,
          .Length = seconds,
          .Next = std::move(next),
          .Moves = {FadeFrom(0, 1, Ease::OutCirc).Of(child), SlideYFrom(420, 0, Ease::OutBounce).Of(child)}};
}

// The panels drop in from the last place to the first, and then the chest onto the winner's.
const AnimatorController ResultsMotion{
    .States = {{.Name = "Hidden",
                .Moves = {FadeTo(0), FadeTo(0).Of("Place1"), FadeTo(0).Of("Place2"), FadeTo(0).Of("Place3"),
                          FadeTo(0).Of("Place4"), FadeTo(0).Of("Chest")}},
               {.Name = "Show", .Length = 0.4, .Next = "Place4", .Moves = {FadeTo(1), ScaleFrom(0.4f).Of("Sign")}},
               Dropping("Place4", 0.5, "Place3"),
               Dropping("Place3", 0.5, "Place2"),
               Dropping("Place2", 0.6, "Place1"),
               Dropping("Place1", 0.7, "Chest"),
               Dropping("Chest", 0.6, "Shown"),
               {.Name = "Shown"}}};

void SetTransactionSource(std::string source) {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().SetLastTransactionSource(std::move(source));
}

}  // namespace

void ResultsController::Created() {
  SetTransactionSource("Auction");
  ShowRows();
  ReportEventResult();
  buttonOk->Clicked.Listen(*this, [this] { OnButtonOkClicked(); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { buttonOk->Click(); });
  animator->StateBegan.Listen(*this, [this](const std::string& state) { OnAnimationStep(state); });
  if (hasWon) ShowWonChest();
  milestoneAnimationTriggerUI->isOnboarding = Match::GetInstance()->IsOnboarding();
  ShowLocalProgress();
  AskForHaul();
  ShowAnimationResults();
}

void ResultsController::ShowRows() {
  const Match& match = *Match::GetInstance();
  const std::vector<Results> results = match.Room().GetResults();
  for (const Results& row : results | std::views::take(PanelCount)) {
    const bool isLocal = match.IsLocalPlayer(row.PlayerData);
    if (isLocal) localRow = static_cast<int>(rows.size());
    if (isLocal) hasWon = row.Place == 1;
    playerResultsPanels[rows.size()]->UpdateResults(row, isLocal, match.GetPlayerAvatarId(row.PlayerData));
    rows.push_back(row);
  }
}

void ResultsController::ReportEventResult() {
  const auto result = EventResultOf(Room());
  if (!result) return;
  SetTransactionSource("Event");
  GameServices::GetService<SignalBoard>().Publish(*result);
}

// The server has put the chest into a slot, behind the others. If they were all taken, it is the pending one.
Task<> ResultsController::ShowWonChest() {
  auto& chests = GameServices::GetService<GachaController>();
  const std::vector<GachaTimer> slots = co_await chests.GetGachaTimers();
  const std::optional<GachaChestConfig> pending = co_await chests.GetPendingChest();
  const bool isPending = pending && co_await chests.IsSlotsFull();
  gachaSlotFull->SetActive(isPending);
  if (isPending)
    gachaWin->Load(pending->IconKey());
  else if (!slots.empty())
    gachaWin->Load(GameServices::GetService<GachaRepository>().GetConfig(slots.back().ChestId)->IconKey());
}

// What the room doesn't know: the last rank earns no trophies, and a league gives points.
Task<> ResultsController::ShowLocalProgress() {
  try {
    if (co_await GameServices::GetService<MilestoneProgressionModel>().HasAlreadyReachedMaxRank() && localRow)
      playerResultsPanels[*localRow]->SetTrophiesAmount(0);
    co_await ShowLeaguePoints();
  } catch (const RequestFailureException& failure) {
    KvDebug::Log(failure.Describe("ResultsController"));
  }
}

Task<> ResultsController::ShowLeaguePoints() {
  const int rank = co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentRank();
  const auto league = co_await GameServices::GetService<LeagueController>().GetPlayerLeague();
  if (!league || !ScoresInLeague(*league, rank)) co_return;
  for (size_t i = 0; i < rows.size(); ++i) playerResultsPanels[i]->SetRankingResult(LeaguePointsOf(rows[i]));
  if (localRow) SetAuctionsCountOnLeague(*league);
}

Task<> ResultsController::ShowAnimationResults() {
  animator->SetTrigger("Show");
  buttonOk->Interactable = false;
  co_await Seconds(ShowSeconds);
  co_await milestoneAnimationTriggerUI->TriggerTrophiesToHud();
  buttonOk->Interactable = true;
}

void ResultsController::OnAnimationStep(const std::string& state) {
  if (state.starts_with("Place") && GetObject().FindChild(state)->IsActive())
    KvApp::Audio().PlaySound("sfx_results_row");
  if (state != "Chest") return;
  KvApp::Audio().PlaySound(hasWon ? "sfx_results_winner" : "sfx_gacha_wooden_fall");
  if (hasWon) PlayBurst(*animator, "Particles/confetti", Bursts::Confetti).At(Anchor::Center, {0, 200});
}

// The tutorial's match always leads to its haul.
Task<> ResultsController::AskForHaul() {
  const bool isOnboarding = Match::GetInstance()->IsOnboarding();
  shouldOpenHaul = isOnboarding || co_await GameServices::GetService<HaulController>().ShouldOpenHaul();
  if (shouldOpenHaul) Localize(CaptionOf(*buttonOk), "HaulOpenButton");
}

void ResultsController::OnButtonOkClicked() {
  buttonOk->Interactable = false;
  KvApp::Audio().PlaySound("sfx_button_select");
  GameServices::GetService<SignalBoard>().Consume<AuctionArenaParams>();
  if (!shouldOpenHaul) return GameServices::GetService<RouterService>().OpenRouter(RoutingSource::ResultSend);
  const bool isOnboarding = Match::GetInstance()->IsOnboarding();
  System<Scenes>().LoadAdditive(
      SceneNameConstants::Haul,
      WithRecord(OnHaulOpenedSignal{.source = OnHaulOpenedSignal::Results, .isOnboarding = isOnboarding}));
}

static void AddSign(Widget& board) {
  Widget& sign = AddWidget<Widget>(board, "Sign").At(Anchor::Top, {0, 150}).Sized(420, Theme::HeaderHeight);
  AddHeader(sign, Localized("ResultsTitle"));
}

static void AddChest(Widget& board, ResultsController& results) {
  Widget& chest = AddWidget<Widget>(board, "Chest").At(Anchor::UpperRight, {-6, 196}).Sized(230, 230);
  AddTurningRays(chest, 400);
  results.gachaWin = AddImage(chest, "Picture", "chest").Filling();
  Box& notice = AddWidget<Box>(chest, "SlotsFull").At(Anchor::Bottom).Sized(260, 64);
  notice.Style = Theme::Surface(Theme::Brick, 20, 5, 8);
  AddText(notice, "Text", Localized("ResultsSlotsFull"), Theme::Small, Theme::Cream).Filling(Theme::Tight);
  notice.GetObject().SetActive(false);
  results.gachaSlotFull = notice.GetObject();
}

void BuildResults(Object& root) {
  auto& results = root.Add<ResultsController>();
  // It catches taps from the first frame, while its content is still invisible.
  Widget& screen = AddWidget<Widget>(root, "Results").Filling();
  screen.CatchesTaps = true;
  Widget& content = AddWidget<Widget>(screen, "Content").Filling();
  AddBackground(content);

  Stack& board = AddColumn(content, "Board", 52).At(Anchor::Center, {0, 60}).Sized(980, 1100);
  board.FitsContent = false;
  board.AlignLine = Align::Start;
  for (int place = 1; place <= PanelCount; ++place)
    results.playerResultsPanels.push_back(AddResultsPlayerPanel(board, PanelName(place)));

  Widget& top = AddWidget<Widget>(content, "Top").At(Anchor::Center, {0, 60}).Sized(980, 1100);
  AddSign(top);
  AddChest(top, results);

  MilestonesTrophiesBarUI& bar = AddTrophyBar(content).At(Anchor::Bottom, {0, 270}).Sized(820, TrophyBarHeight);
  results.milestoneAnimationTriggerUI = AddTrophySequence(root, bar);
  results.buttonOk = AddButton(content, "Ok", Localized("ButtonOk")).At(Anchor::Bottom, {0, 64}).Sized(560, 150);
  results.animator = content.GetObject().Add<Animator>(ResultsMotion);
}

}  // namespace Gavelon
