#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/results/ResultsRules.h"
#include "game/core/analytics/MemoryAnalytics.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"
#include "game/progression/events/EventModel.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "game/qa/screens/QATool.h"
#include "game/settings/RatingController.h"

namespace Gavelon {

namespace {

LobbyController& Lobby() {
  const auto lobby = LobbyController::GetInstance();
  if (!lobby) throw NotAvailable("No lobby is open.");
  return *lobby;
}

SignalDispatcher& Signals() { return GameServices::GetService<SignalDispatcher>(); }

// ---- the league ----

std::string TextOf(const League& league) {
  return Format("id: {0}\nname: {1}\nstatus: {2}\nstartDate: {3}\nendDate: {4}\nseason: {5}\nLeague Name: {6}",
                league.id, league.name, EnumName(league.status), league.startDate.ToLocal(), league.endDate.ToLocal(),
                league.season, league.config.Name);
}

std::string TextOf(const PlayerLeague& league) {
  std::string text = Format("leagueId: {0}\ndivision: {1}\ngroup: {2}\nrewarded: {3}", league.leagueId,
                            league.divisionOrder, league.group, league.rewarded);
  text += "\n ---------------------\n  Scores  \n---------------------";
  for (const LeagueScore& score : league.scores)
    text += "\n" + Format(score.userId == league.id ? "<color=#FF0000> <B> <U> {0}: {1} - {2} </U></B></color>"
                                                    : "  {0}: {1} - {2}",
                          score.position, score.userId, score.score);
  return text;
}

Task<> ShowLeague(Ref<QAToolView> tool) {
  const auto result = co_await GameServices::GetService<LeagueController>().GetPlayerLeague(20);
  if (!result) co_return;
  tool->SetText("currentLeagueText", TextOf(result->currentLeague));
  tool->SetText("playerLeagueText", TextOf(result->playerLeague));
}

// ---- events ----

void ShowFirstEvent(QAToolView& tool) {
  const auto events = GameServices::GetService<EventModel>().GetActiveEvents();
  if (!events.empty()) tool.SetText("eventId", events.front()->Id);
}

template <int Position>
void GiveEventReward(QAToolView& tool) {
  GameServices::GetService<SignalBoard>().Publish(
      EventAuctionResults{.PlayerPosition = Position, .EventId = tool.TextOf("eventId")});
  GameServices::GetService<RouterService>().OpenRouter(RoutingSource::DebugTool);
}

}  // namespace

QATool OngoingFeaturesQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Features",
          .Name = "OngoingFeaturesQATool",
          .Controls = {
              {Button, "GoToOfflineAuction", "Offline auction",
               [](auto&) { Lobby().InitAuction("", true, false, "", ""); }},
              {Button, "GoToPawnShopOnboarding", "Pawn shop's tutorial",
               [](auto&) {
                 if (auto* tutorial = System<Scenes>().FindFirst<LobbyOnboardingController>())
                   tutorial->StartPawnShopOnboarding();
               }},
              {Button, "OpenRatingPopup", "Rating",
               [](auto&) { GameServices::GetService<RatingController>().ShowRatingPopup(true); }},
              {Button, "OpenHaul", "Haul", [](auto&) { System<Scenes>().LoadAdditive(SceneNameConstants::Haul); }},
              {Button, "OpenAvatarCustomization", "Avatar",
               [](auto&) { Lobby().OpenSubScreen(SceneNameConstants::AvatarCustomizationScene); }},
              {Button, "ForceLowMemoryAnalytic", "Low memory event",
               [](auto&) { Signals().Dispatch<ForceLowMemoryAnalyticSignal>(); }},
              {Field, "unlockId", "Feature's id"},
              {Button, "DispatchUnlockId", "Unlock feature",
               [](auto& tool) { Signals().Dispatch(MilestoneUnlockedSignal{ToLower(tool.TextOf("unlockId"))}); }},
          }};
}

QATool LeagueQATool() {
  using enum QAControl::Kind;
  return {.Tab = "League",
          .Name = "LeagueQATool",
          .Controls = {{Text, "currentLeagueText"}, {Text, "playerLeagueText"}},
          .Started = [](QAToolView& tool) { ShowLeague(tool); }};
}

QATool EventQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Event",
          .Name = "EventQATool",
          .Controls = {{Text, "eventId"},
                       {Button, "FirstPlace", "First place", GiveEventReward<0>},
                       {Button, "SecondPlace", "Second place", GiveEventReward<1>},
                       {Button, "ThirdPlace", "Third place", GiveEventReward<2>}},
          .Created = ShowFirstEvent};
}

}  // namespace Gavelon
