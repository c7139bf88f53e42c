#include "game/progression/league/screens/LeagueLobbyButton.h"

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/progression/league/LeagueAnalytics.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/league/LeagueSignals.h"
#include "game/progression/milestones/screens/FeatureLockComponent.h"

namespace Gavelon {

static constexpr double SecondsUntilResult = 2;

void LeagueLobbyButton::Started() {
  countdown->Finished.Listen(*this, [this] { OnFinishTimer(); });
  GameServices::GetService<SignalDispatcher>().AddListener<MilestoneProgressionNewRankSignal>(*this, [this] {
    if (!GetObject().IsSelfActive()) SetUp();  // a sale can bring the league's level
  });
  SetUp();
}

Task<> LeagueLobbyButton::SetUp() {
  Widget& widget = *GetObject().GetWidget();
  widget.Alpha = 0;
  GetObject().SetActive(true);
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (co_await FetchLeague()) SetRankingProperties(*playerLeagueResult);  // also for players who may not join yet
  if (!playerLeagueResult || !balances || balances->Rank < playerLeagueResult->minimumLevelToJoinLeague)
    co_return GetObject().SetActive(false);
  LogLeagueStart(*playerLeagueResult);
  SetTimerInfo();
  button->Clicked.Listen(*this, [this] { OnClickButton(); });
  AddFeatureLock(*button, UnlockId::League);  // bursts when the player first sees the button
  TweenTo(*this, widget, &Widget::Alpha, 1, Theme::Smooth);
}

Task<bool> LeagueLobbyButton::FetchLeague() {
  playerLeagueResult = co_await GameServices::GetService<LeagueController>().GetPlayerLeague();
  if (playerLeagueResult) LoadLeagueImage();
  co_return playerLeagueResult.has_value();
}

void LeagueLobbyButton::LoadLeagueImage() {
  const bool isIn = playerLeagueResult->IsPlayerInCurrentLeague();
  icon->Load("League/Icons/" + (isIn ? playerLeagueResult->GetPlayerDivisionId() : "disabled"));
}

void LeagueLobbyButton::SetTimerInfo() {
  const League& season = playerLeagueResult->currentLeague;
  const DateTime now = System<ServerClock>().UtcNow();
  if (playerLeagueResult->IsLeagueActive() && season.endDate > now) return countdown->Start(season.endDate);
  Localize(*countdown->text, "Ranking_Info_Holder");
  if (season.startDate > now)
    TimerUtils::UpdateTimerCoroutine(*this, season.startDate, nullptr, [this] { ShowNextSeason(); });
}

Task<> LeagueLobbyButton::ShowNextSeason() {
  if (co_await FetchLeague()) SetTimerInfo();
}

Task<> LeagueLobbyButton::OnClickButton() {
  KvApp::Audio().PlaySound("sfx_button_select");
  if (!playerLeagueResult) {
    button->Interactable = false;  // a second tap would open a second popup
    co_await FetchLeague();
    button->Interactable = true;
  }
  if (!playerLeagueResult) co_return;
  const LeagueInfoSignal info{*playerLeagueResult};
  if (!info.playerLeagueResult.IsPlayerInCurrentLeague())
    ShowPopup(SceneNameConstants::PopupPlayerOffLeague, info);
  else if (ILobby* lobby = GameServices::FindService<ILobby>())
    lobby->OpenSubScreen(SceneNameConstants::LeagueInfo, WithRecord(info));
}

void LeagueLobbyButton::OnFinishTimer() {
  Localize(*countdown->text, "Ranking_Info_Holder");
  if (playerLeagueResult && playerLeagueResult->IsPlayerInCurrentLeague()) OpenEndLeaguePopup();
  playerLeagueResult.reset();  // until the new one is here, a tap asks for it
  ShowNextSeason();
}

Task<> LeagueLobbyButton::OpenEndLeaguePopup() {
  co_await Seconds(SecondsUntilResult);
  SeasonEnded();
}

LeagueLobbyButton& AddLeagueLobbyButton(WidgetParent column) {
  using namespace Theme;
  Stack& offer = AddColumn(column, "League", 2);
  auto& league = offer.GetObject().Add<LeagueLobbyButton>();
  league.button = AddRoundButton(offer, "OpenLeague", "League/Icons/disabled");
  league.icon = league.button->GetObject().FindChild("Icon")->Get<Image>();
  Box& plate = AddWidget<Box>(offer, "Plate").Across(Anchor::Top, 56, -14);
  plate.Style = Surface(Night, 28, 3);
  Label& timeLeft = AddText(plate, "TimeLeft", "", 28, Cream).Filling(8);
  timeLeft.Style.weight = FontWeight::Bold;
  timeLeft.Style.wraps = false;
  league.countdown = plate.GetObject().Add<CountdownLabel>();
  league.countdown->text = timeLeft;
  league.countdown->format = [](TimeSpan left) { return TimerUtils::FormatTimerTextLetters(left, false); };
  return league;
}

}  // namespace Gavelon
