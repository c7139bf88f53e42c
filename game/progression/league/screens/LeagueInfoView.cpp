#include "game/progression/league/screens/LeagueInfoView.h"

#include "engine/data/Enum.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float HeaderRoom = 300;
constexpr float FooterRoom = 210;

// The lobby opens anew, and presents the season's end if there is one. This is no member, because the load destroys the
// ranking.
Task<> ReturnToLobby(bool opensCities) {
  co_await System<Scenes>().Load(SceneNameConstants::Lobby);
  if (ILobby* lobby = GameServices::FindService<ILobby>(); lobby && opensCities) lobby->OpenProgressionScene();
}

}  // namespace

void LeagueInfoView::Started() {
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { OnBackButtonClick(); });
  if (!league.GetDivision()) {
    KvDebug::LogError("Player is not on any league, shouldn't have opened league scene");
    return OnBackButtonClick();
  }
  Populate();
  auto& countdown = GetObject().Add<CountdownLabel>();
  countdown.text = timerText;
  countdown.format = [](TimeSpan left) { return TimerUtils::FormatTimerTextLetters(left, false); };
  countdown.Finished.Listen(*this, [this] { OnBackButtonClick(); });
  countdown.Start(league.currentLeague.endDate);
}

void LeagueInfoView::Populate() {
  std::vector<Ref<LeagueCharacterInfo>> rows;
  for (const LeagueScore& score : league.playerLeague.scores) {
    rows.emplace_back(AddLeagueRow(*cellContent, Format("Row{0}", rows.size() + 1)));
    if (score.userId == league.playerLeague.id) cellContent->Show(*rows.back()->background);
  }
  FillLeagueRows(*this, std::move(rows), league.playerLeague.scores, league);
}

void LeagueInfoView::OnBackButtonClick() {
  KvApp::Audio().PlaySound("sfx_button_back");
  if (!std::exchange(isClosing, true)) ReturnToLobby(false);
}

void LeagueInfoView::CallProgressionScene() {
  if (std::exchange(isClosing, true)) return;
  KvApp::Audio().PlaySound("sfx_button_select");
  ReturnToLobby(true);
}

// The division's badge and name, over the time that is left.
static void AddSeason(LeagueInfoView& view, Widget& screen, const GetPlayerLeagueResult& league) {
  Widget& header = AddWidget<Widget>(screen, "Season").Across(Anchor::Top, HeaderRoom, Margin);
  const std::string badge = league.IsLeagueActive() ? league.GetPlayerDivisionId() : "disabled";
  AddImage(header, "DivisionIcon", "League/Icons/" + badge).At(Anchor::Left).Sized(250, 250);
  AddOutlinedText(header, "Title", Localized(Format("Ranking_League_{0}", EnumName(league.GetPlayerDivisionType()))),
                  Title)
      .At(Anchor::LowerLeft, {270, 140})
      .Sized(600, 100)
      .Style.horizontal = Align::Start;
  Box& plate = AddWidget<Box>(header, "TimeLeft").At(Anchor::LowerLeft, {270, 50}).Sized(420, 76);
  plate.Style = Surface(Night, 38, 3);
  AddImage(plate, "Clock", "clock").At(Anchor::Left, {8, 0}).Sized(64, 64);
  view.timerText = AddText(plate, "Text", "", Body, Cream).Filling(Tight);
  view.timerText->Size.x -= 64;
  view.timerText->GetObject().Position.x = 32;
  view.timerText->Style.weight = FontWeight::Bold;
}

void BuildLeagueInfo(Object& root) {
  const auto signal = GameServices::GetService<SignalBoard>().Consume<LeagueInfoSignal>();
  if (!signal) throw std::logic_error("LeagueInfo needs a LeagueInfoSignal");
  auto& view = root.Add<LeagueInfoView>();
  view.Init(signal->playerLeagueResult);
  Widget& screen = AddWidget<Widget>(root, "Ranking").Filling();
  AddBackground(screen);
  AddSeason(view, screen, signal->playerLeagueResult);

  view.cellContent = AddScrollView(screen, "Rows").Filling();
  view.cellContent->Size.y = -(HeaderRoom + FooterRoom);
  view.cellContent->GetObject().Position.y = (FooterRoom - HeaderRoom) / 2;

  Stack& footer = AddTopBar(screen, "Footer").Across(Anchor::Bottom, FooterRoom);
  footer.Padding = Gap;
  AddIconButton(footer, "Back", "back").Clicked.Listen(view, [&view] { view.OnBackButtonClick(); });
  AddButton(footer, "Play", Localized("ButtonPlay")).Clicked.Listen(view, [&view] { view.CallProgressionScene(); });
  AddIconButton(footer, "Info", "info").Clicked.Listen(view, [] {
    KvApp::Audio().PlaySound("sfx_button_select");
    ShowPopup(SceneNameConstants::LeagueOnboardingPopup);
  });
}

}  // namespace Gavelon
