#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "engine/core/Clock.h"
#include "engine/data/Format.h"
#include "engine/ui/Widgets.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/league/LeagueSignals.h"
#include "localservices/league/League.h"
#include "testing/ChestReveal.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// A player of level 6, who may join the league.
class LeagueScreens : public testing::Test {
 protected:
  LeagueScreens() {
    stage.WaitingFrame = 0.1;
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
    stage.Credit("trophies", 260);
    stage.ChangePlayer([](auto& player) { player.chests.clear(); });  // the lobby would open them first
  }

  void FinishMatch(int profit) {
    const std::string id = stage.StoredPlayer().id;
    stage.Services.Transact("a match", [&](const LocalServices::Transaction& all) {
      LocalServices::ScoreInLeague(all.Players.Get(id), profit, all);
    });
  }
  void MoveToSeasonEnd(double seconds) {
    const DateTime end = stage.Await(leagues.GetPlayerLeague())->currentLeague.endDate;
    System<Clock>().Sleep(end + TimeSpan::FromSeconds(seconds) - System<Clock>().UtcNow());
  }
  bool CanPlay() const { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); }
  void OpenLobby() {
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return CanPlay(); });
    stage.Pass(3, 0.1);  // the league's padlock bursts
  }
  void Tap(std::string_view button) {
    stage.Tap(button);
    stage.Pass(1, 0.05);
  }
  int CountEvents(std::string_view start) const {
    return std::ranges::count_if(stage.Events, [&](const std::string& event) { return event.starts_with(start); });
  }

  Testing::GameStage stage;
  LeagueController& leagues = stage.GetService<LeagueController>();
};

// ---- The way to the league ----

TEST_F(LeagueScreens, TheIntroductionComesOnceWithTheButton) {
  KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::HAS_SHOWN_LEAGUE_ONBOARDING);
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 4; });
  OpenLobby();
  EXPECT_FALSE(stage.Find("OpenLeague"));

  stage.ChangePlayer([](auto& player) { player.currencies.rank = 5; });
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Open(SceneNameConstants::Lobby);
  stage.PassUntilShown("Profit is score");
  stage.Pass(0.5);
  for (const char* page : {"Climb the leagues", "Win prizes"}) {
    Tap("Next");
    EXPECT_TRUE(stage.Has(page));
  }
  Tap("Next");
  stage.PassUntil([&] { return CanPlay(); });
  OpenLobby();
  EXPECT_FALSE(IsOpen(SceneNameConstants::LeagueOnboardingPopup));
  EXPECT_TRUE(stage.Find("OpenLeague"));
}

TEST_F(LeagueScreens, TheButtonComesWithTheLevelThatASaleBrings) {
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 4; });
  OpenLobby();
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 5; });
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.GetService<SignalDispatcher>().Dispatch(MilestoneProgressionNewRankSignal{5});
  stage.PassUntil([&] { return stage.CanTap("OpenLeague"); });
}

TEST_F(LeagueScreens, WhoIsInNoSeasonReadsHowToJoinOrThatThereIsNone) {
  OpenLobby();
  EXPECT_EQ(stage.Get<Image>("OpenLeague/Icon").Style.picture->Key, "League/Icons/disabled");
  Tap("OpenLeague");
  EXPECT_TRUE(stage.Has("The season is on!"));
  stage.PressBack();
  stage.Pass(0.6);
  EXPECT_FALSE(IsOpen(SceneNameConstants::PopupPlayerOffLeague));

  MoveToSeasonEnd(60);
  OpenLobby();
  EXPECT_EQ(stage.TextOf("League/Plate"), "Soon");
  Tap("OpenLeague");
  EXPECT_TRUE(stage.Has("Off season"));
}

TEST_F(LeagueScreens, TwoTapsWhileTheNextSeasonIsFetchedOpenOnePopup) {
  MoveToSeasonEnd(-10);
  OpenLobby();
  stage.Services.Add({.Path = "/league/player", .Times = LocalServices::Trouble::Always, .Delay = 2});
  stage.PassUntil([&] { return stage.TextOf("League/Plate") == "Soon"; });
  const Rect place = stage.Find("OpenLeague")->ScreenBounds();
  for (int tap = 0; tap < 2; ++tap) stage.TapAt(place.Center());
  stage.PassUntilShown("Off season");
  stage.Pass(1);
  stage.PressBack();
  stage.Pass(1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::PopupPlayerOffLeague));
}

TEST_F(LeagueScreens, TheButtonShowsTheNextSeasonWhenItBegins) {
  const auto text = [this] { return stage.TextOf("League/Plate"); };
  MoveToSeasonEnd(-10);
  OpenLobby();
  stage.PassUntil([&] { return text() == "Soon"; });
  stage.Pass(1);
  const auto sleepFor = [&](double days) {
    System<Clock>().Sleep(TimeSpan::FromDays(days));
    stage.Pass(2);
  };
  sleepFor(0.9);
  EXPECT_EQ(text(), "Soon");
  sleepFor(0.1);
  EXPECT_TRUE(text().starts_with("5d 23h")) << text();
  sleepFor(7);  // over the end of that season, and into the next
  EXPECT_TRUE(text().starts_with("5d 23h")) << text();
}

TEST_F(LeagueScreens, WithoutAnAnswerThereIsNoButton) {
  for (int request = 0; request < 2; ++request) stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/league/player", .Times = LocalServices::Trouble::Always, .Status = 500});
  OpenLobby();
  EXPECT_FALSE(stage.Find("OpenLeague"));
}

// ---- The ranking ----

TEST_F(LeagueScreens, TheRankingShowsTwentyPlayersWithFacesAndTheFirstFiveGoUp) {
  KvPlayerPrefs::Set(AnalyticsRakingConstants::ShouldLogStartLeague, true);
  stage.ChangePlayer([](auto& player) { player.profile.alias = "<b>Zoë"; });
  FinishMatch(300);
  OpenLobby();
  EXPECT_EQ(CountEvents("league_started league_id=season"), 1);
  Tap("OpenLeague");
  EXPECT_TRUE(stage.Has("Wood league"));
  EXPECT_TRUE(stage.Has("<b>Zoë")) << "the list opens at the player's row, and names aren't markup";
  std::set<std::string> faces;
  for (int place = 1; place <= 20; ++place) {
    const std::string row = Format("Row{0}/", place);
    faces.insert(stage.Get<Image>(row + "Face").Style.picture->Key);
    EXPECT_EQ(stage.Find(row + "Marker") != nullptr, place <= 5) << place;
  }
  EXPECT_FALSE(faces.contains("PlayerPhotos/img_guest"));

  stage.Get<ScrollView>("Rows").ScrollToStart();
  Tap("Row1/ChestInfo");
  EXPECT_TRUE(IsOpen(SceneNameConstants::PopupGachaInfo));
  stage.PressBack();
  stage.Pass(0.6);
  Tap("Info");
  EXPECT_TRUE(stage.Has("Profit is score"));
}

TEST_F(LeagueScreens, TheRankingLeadsBackToTheLobbyAndToTheCities) {
  FinishMatch(300);
  OpenLobby();
  Tap("OpenLeague");
  stage.PressBack();
  stage.PassUntil([&] { return CanPlay(); });
  stage.Pass(1, 0.05);
  EXPECT_FALSE(IsOpen(SceneNameConstants::LeagueInfo));
  Tap("OpenLeague");
  Tap("Footer/Play");
  EXPECT_TRUE(IsOpen(SceneNameConstants::ProgressionUI));
  EXPECT_FALSE(IsOpen(SceneNameConstants::LeagueInfo));
}

TEST_F(LeagueScreens, TheRankingClosesWithTheSeason) {
  FinishMatch(300);
  MoveToSeasonEnd(-10);
  OpenLobby();
  Tap("OpenLeague");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::LeagueFinishedPopup); });
  EXPECT_FALSE(IsOpen(SceneNameConstants::LeagueInfo));
}

// ---- The end of a season ----

class SeasonEnd : public LeagueScreens {
 protected:
  bool IsResultOpen() const { return IsOpen(SceneNameConstants::LeagueFinishedPopup); }
  void OpenLobbyAfterTheSeason() {
    MoveToSeasonEnd(60);
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return IsResultOpen(); });
    stage.Pass(1);
  }
};

TEST_F(SeasonEnd, InTheOpenLobbyItLeadsFromThePodiumToTheNextDivision) {
  FinishMatch(1'000'000);
  MoveToSeasonEnd(-5);
  OpenLobby();
  stage.PassUntil([&] { return stage.TextOf("League/Plate") == "Soon"; });
  stage.Pass(1.8);
  EXPECT_FALSE(IsResultOpen());
  stage.Pass(1);
  EXPECT_TRUE(IsResultOpen());
  EXPECT_TRUE(stage.Has("Place 1") && stage.Has("Up you go: Brass league!"));
  stage.PressBack();
  stage.Pass(1);
  EXPECT_TRUE(IsResultOpen()) << "the prize has to be claimed";

  const int gems = stage.StoredPlayer().currencies.hardCurrency;
  stage.Tap("Claim");
  EXPECT_FALSE(stage.CanTap("Claim"));
  Testing::TapThroughReveal(stage);
  stage.PassUntil([&] { return CanPlay(); });
  stage.Pass(2, 0.1);
  EXPECT_GE(stage.StoredPlayer().currencies.hardCurrency, gems + 30);
  EXPECT_EQ(stage.TextOf("HardCurrency"), std::to_string(stage.StoredPlayer().currencies.hardCurrency));
  EXPECT_EQ(CountEvents("league_finished"), 1);
  OpenLobby();  // the podium is shown only once

  System<Clock>().Sleep(TimeSpan::FromDays(1.5));
  FinishMatch(0);
  OpenLobby();
  EXPECT_EQ(stage.Get<Image>("OpenLeague/Icon").Style.picture->Key, "League/Icons/Brass");
}

TEST_F(SeasonEnd, AClaimWhoseResponseIsLostPaysOnceAndTheTopBarShowsIt) {
  FinishMatch(0);  // the last place brings coins, and no chest that would refresh the balances
  OpenLobbyAfterTheSeason();
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  stage.Services.Add({.Path = "/league/reward", .Drop = true});
  stage.ExpectLog("The connection was dropped");
  stage.Tap("Claim");
  stage.PassUntil([&] { return CanPlay(); });
  stage.Pass(2, 0.1);
  EXPECT_EQ(stage.Http.Count("GET", "/league/reward"), 2);
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, coins + 500);
  EXPECT_EQ(stage.TextOf("SoftCurrency"), std::to_string(coins + 500));
}

TEST_F(SeasonEnd, AfterAFailedClaimTheLobbyGoesOnAndThePopupReturns) {
  FinishMatch(1'000'000);
  OpenLobbyAfterTheSeason();
  stage.ExpectLog("Error trying to obtain league rewards!");
  stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/league/reward", .Times = 3, .Status = 500});
  stage.Tap("Claim");
  stage.PassUntil([&] { return CanPlay(); });
  EXPECT_FALSE(IsResultOpen());
  EXPECT_EQ(CountEvents("league_finished"), 0);
  OpenLobbyAfterTheSeason();
}

TEST_F(SeasonEnd, ASlowClaimLetsThePlayerGoOnAndFinishesTheSeasonLater) {
  FinishMatch(0);
  OpenLobbyAfterTheSeason();
  auto& avatars = stage.GetService<AvatarController>();
  avatars.Store("league_rival", AvatarImageSize::ZOOM, Picture("", 1, 1));
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  stage.Services.Add({.Path = "/league/reward", .Status = 500, .Delay = 14});
  stage.AllowLog("Error on request");
  stage.Tap("Claim");
  stage.PassUntil([&] { return CanPlay(); }, 13);
  OpenLobby();  // without the podium, although the prize isn't there yet
  stage.Pass(6);
  EXPECT_EQ(stage.TextOf("SoftCurrency"), std::to_string(coins + 500));
  EXPECT_EQ(CountEvents("league_finished league_id=season"), 1);
  EXPECT_TRUE(KvPlayerPrefs::GetOrDefault(AnalyticsRakingConstants::LastPrizedId, "").starts_with("season"));
  EXPECT_FALSE(avatars.Exists("league_rival", AvatarImageSize::ZOOM));
}

// The lobby is still opening a chest when the countdown ends.
TEST_F(SeasonEnd, WaitsForWhatTheLobbyIsPresenting) {
  FinishMatch(1'000'000);
  MoveToSeasonEnd(-2);
  stage.ChangePlayer([](auto& player) { player.chests["storesmall"] = 1; });
  stage.GetService<GachaController>().InvalidateCache();
  stage.Open(SceneNameConstants::Lobby);
  stage.PassUntil([] { return IsOpen(SceneNameConstants::GachaOpen); });
  stage.Pass(8, 0.1);
  EXPECT_FALSE(IsResultOpen());
  Testing::TapThroughReveal(stage);
  stage.PassUntil([&] { return IsResultOpen(); });
}

TEST_F(SeasonEnd, WithoutAKnownDivisionTheScreensCloseAtOnce) {
  FinishMatch(300);
  OpenLobby();
  LeagueInfoSignal info{*stage.Await(leagues.GetPlayerLeague())};
  info.playerLeagueResult.playerLeague.divisionOrder = 7;
  for (int i = 0; i < 2; ++i) stage.ExpectLog("Player is not on any league");
  stage.Await(ShowPopup(SceneNameConstants::LeagueFinishedPopup, info));
  stage.Await(System<Scenes>().LoadAdditive(SceneNameConstants::LeagueInfo, WithRecord(info)));
  stage.PassUntil([&] { return !IsOpen(SceneNameConstants::LeagueInfo) && CanPlay(); });
}

TEST_F(SeasonEnd, TellsEachPlaceWhatFollows) {
  const struct {
    const char* division;
    int position;
    const char* title;
    const char* description;  // null without one
  } cases[] = {
      {"Wood", 2, "You move up!", "Up you go: Brass league!"},
      {"Wood", 12, "Season over", nullptr},
      {"Brass", 19, "You move down", "Next season: Wood league. You'll be back."},
      {"Metal", 1, "Season over", "You stay in the top league."},
  };
  System<Scenes>().Register("Blank", [](Object&) {});
  FinishMatch(0);
  GetPlayerLeagueResult league = *stage.Await(leagues.GetPlayerLeague());
  for (const auto& [division, position, title, description] : cases) {
    PlayerLeague& group = league.playerLeague;
    const auto& divisions = league.currentLeague.config.Divisions;
    group.divisionOrder = std::ranges::find(divisions, division, &LeagueDivision::Id)->Order;
    const auto own = std::ranges::find(group.scores, group.id, &LeagueScore::userId);
    std::swap(*own, group.scores[static_cast<std::size_t>(position - 1)]);
    for (int place = 0; LeagueScore & score : group.scores) score.position = ++place;
    stage.Open("Blank");  // instead of the popup before
    ShowPopup(SceneNameConstants::LeagueFinishedPopup, LeagueInfoSignal{league});
    stage.Pass(1, 0.05);
    EXPECT_TRUE(stage.Has(title) && stage.Has(Format("Place {0}", position))) << division << position;
    EXPECT_EQ(stage.Get<Image>("Position/Icon").Style.picture->Key, Format("League/Icons/{0}", division));
    EXPECT_EQ(stage.Find("Description") ? stage.TextOf("Description") : "", description ? description : "");
    EXPECT_EQ(stage.Find("OwnRow") != nullptr, position > 3);
  }
}

}  // namespace
}  // namespace Gavelon
