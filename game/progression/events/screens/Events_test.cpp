#include <algorithm>
#include <array>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/results/ResultsRules.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/events/EventsConfig.h"
#include "game/progression/events/screens/EventPopups.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// In the order of their end. The content may have more, which these tests end at once.
constexpr std::array Known = {"event01", "event03", "event02", "event04"};

class EventsTest : public testing::Test {
 protected:
  EventsTest() {
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
    for (const EventsConfig& event : stage.GetService<EventsRepository>().GetAllConfigs())
      if (std::ranges::find(Known, event.Id) == Known.end()) SetTimeLeft(event.Id, 0);
  }

  void OpenLobby(int coins = 2000) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.chests.clear();
      player.currencies.softCurrency = coins;
    });
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Open(SceneNameConstants::Lobby);
    stage.Pass(5, 0.05);  // the first chest falls
  }
  void OpenEvents(int coins = 2000) {
    OpenLobby(coins);
    stage.Tap("Events");
    stage.Pass(1, 0.05);
  }
  void SetTimeLeft(std::string_view event, double seconds) {
    auto& events = stage.GetService<EventsRepository>();
    EventsConfig changed = *events.GetConfig(event);
    changed.EndDate = System<Clock>().UtcNow() + TimeSpan::FromSeconds(seconds);
    events.AddConfig(changed);
  }
  // The lobby opens after an event's match with this place.
  void ReturnFromEvent(int place, std::string event = "event01") {
    stage.GetService<SignalBoard>().Publish(EventAuctionResults{place, std::move(event)});
    OpenLobby();
  }

  Testing::GameStage stage;
};

TEST_F(EventsTest, TheCardsStandInTheOrderOfTheirEndWithCountdownPrizesAndRequirements) {
  OpenEvents(1600);
  std::vector<float> places;
  for (const char* event : Known) places.push_back(stage.Find(event)->ScreenBounds().x);
  EXPECT_TRUE(std::ranges::is_sorted(places));

  EXPECT_EQ(stage.TextOf("event01/Name"), "Midnight Clear-Out");
  EXPECT_EQ(stage.TextOf("event01/Prize1/Amount"), "$150");
  EXPECT_EQ(stage.TextOf("event01/Prize2/Amount"), "$75");
  EXPECT_EQ(stage.TextOf("event01/MinimumMoney"), "+ $1500 to bid");
  EXPECT_EQ(stage.TextOf("event01/Entry"), "60");
  EXPECT_FALSE(stage.Find("event01/NotEnoughMoney") || stage.Find("event01/NotEnoughTickets"));

  stage.TapAt({1040, 1000});  // on the card that peeks in
  stage.Pass(1, 0.05);
  EXPECT_TRUE(stage.Find("event03/NotEnoughMoney") && stage.Find("event03/NotEnoughTickets"));
  EXPECT_FALSE(stage.Find("event03/Play")->IsInteractable());
  stage.PressBack();
  stage.Pass(1, 0.05);
  EXPECT_FALSE(IsOpen(SceneNameConstants::EventsSelectionUI));
  EXPECT_TRUE(stage.Find("Events"));
}

TEST_F(EventsTest, TheCountdownShowsDaysOrSecondsAndEndsTheCard) {
  SetTimeLeft("event01", 86'400 + 5 * 60 + 10);  // six seconds until the card is open
  OpenEvents();
  EXPECT_EQ(stage.TextOf("event01/Countdown"), "1d 00h 05m");
  stage.Pass(307, 0.5);
  EXPECT_TRUE(stage.TextOf("event01/Countdown").starts_with("23h 59m 5"));
  stage.Pass(86'400, 10);
  EXPECT_EQ(stage.TextOf("event01/Countdown"), "00h 00m 00s");
  EXPECT_FALSE(stage.Find("event01/Play")->IsInteractable());
}

TEST_F(EventsTest, TheLobbysButtonShowsTheEventThatEndsFirstWhileThereIsOne) {
  for (const char* event : Known) SetTimeLeft(event, event[6] == '3' ? 20 : 40);
  OpenLobby();
  EXPECT_EQ(stage.TextOf("EventsButton/Title"), "Castle Car-Boot Sale");
  stage.Pass(20, 0.2);
  EXPECT_EQ(stage.TextOf("EventsButton/Title"), "Midnight Clear-Out");
  stage.Pass(20, 0.2);
  EXPECT_FALSE(stage.Find("EventsButton"));
}

TEST_F(EventsTest, AnEventWithoutTextsOfItsOwnShowsWhatTheServerCallsIt) {
  auto& events = stage.GetService<EventsRepository>();
  EventsConfig added = *events.GetConfig("event01");
  added.Id = "event99";
  added.Name = "Harvest Sale";
  added.Description = "Pumpkins first.";
  events.AddConfig(added);
  SetTimeLeft("event99", 600);
  OpenLobby();
  EXPECT_EQ(stage.TextOf("EventsButton/Title"), "Harvest Sale");
  stage.Tap("Events");
  stage.Pass(1, 0.05);
  EXPECT_EQ(stage.TextOf("event99/Name"), "Harvest Sale");
  ShowPopup(PopUpEventUI::SceneName, *events.GetConfig("event99"));
  stage.PassUntilShown("Pumpkins first.");
}

TEST_F(EventsTest, ACardStartsTheEventsMatchWithBothPowers) {
  OpenEvents();
  stage.Tap("event01/Play");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::GameMain); });
  EXPECT_TRUE(stage.GetService<SignalBoard>().Look<AuctionArenaParams>()->IsEvent);
  EXPECT_TRUE(std::ranges::any_of(stage.Http.Requests, [](const HttpRequest& request) {
    return request.Url.contains("city=event01&") && request.Url.contains("calculator") && request.Url.contains("stop");
  }));
}

TEST_F(EventsTest, TheFirstTwoPlacesSeeTheirPrizeInTheLobby) {
  ReturnFromEvent(0);
  EXPECT_TRUE(stage.Has("First place!"));
  EXPECT_EQ(stage.TextOf("PopUpEventLobbyFinished/Amount"), "150x");
  stage.Tap("Claim");
  stage.Pass(2, 0.05);
  stage.Tap("Events");  // the lobby goes on

  ReturnFromEvent(1, "event03");
  EXPECT_TRUE(stage.Has("Second place!"));
  EXPECT_EQ(stage.TextOf("PopUpEventLobbyFinished/Amount"), "3x");
  stage.PressBack();
  stage.Pass(2, 0.05);
  EXPECT_TRUE(stage.Find("Events")->IsInteractable());
}

TEST_F(EventsTest, WithoutAPrizeTheLobbyGoesOnAtOnce) {
  stage.AllowLog("nothing");
  for (const auto& [place, event] : {std::pair(2, "event01"), {3, "event01"}, {0, "nothing"}}) {
    ReturnFromEvent(place, event);
    EXPECT_FALSE(IsOpen(SceneNameConstants::EventsReward)) << place << event;
    EXPECT_TRUE(stage.Find("Events")->IsInteractable()) << place << event;
  }
}

TEST_F(EventsTest, TheInformationPopupLeadsToTheEventsOverTheLobby) {
  OpenLobby();
  const auto popup = ShowPopup(PopUpEventUI::SceneName, *stage.GetService<EventsRepository>().GetConfig("event02"));
  stage.PassUntilShown("It left everything behind");
  stage.Pass(1, 0.05);
  stage.Tap("Go");
  stage.Await(popup);
  EXPECT_TRUE(IsOpen(SceneNameConstants::EventsSelectionUI) && IsOpen(SceneNameConstants::Lobby));
}

}  // namespace
}  // namespace Gavelon
