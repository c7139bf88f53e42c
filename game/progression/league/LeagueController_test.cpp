#include "game/progression/league/LeagueController.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/data/Format.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/api/ServerClock.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "localservices/TestPlayer.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using enum DivisionType;

class LeagueTest : public testing::Test {
 protected:
  std::optional<GetPlayerLeagueResult> Read(std::string body) {
    stage.Services.Add({.Path = "/league/player", .Status = 200, .Body = std::move(body)});
    return stage.Await(leagues.GetPlayerLeague(20));
  }
  // The player "me" in a division of 30, of which 5 go up and 5 down.
  GetPlayerLeagueResult Standing(const std::string& rows, const std::string& division = "Brass") {
    const std::string config = R"({"activeTimeHours": 1, "downTimeHours": 1, "lateRegisterUntilHours": 1, "divisions": [
      {"id": "Wood", "order": 0}, {"id": ")" +
                               division + R"(", "order": 1, "groupSize": 30, "promotes": 5, "demotes": 5, "prizes": [
        {"positionStart": 1, "positionEnd": 1, "rewards": [{"rewardId": "first"}]},
        {"positionStart": 2, "positionEnd": 3, "rewards": [{"rewardId": "podium"}]}]}]})";
    return Read(R"({"league": )" + JsonObject("id", "s7", "season", 2.5, "config", config) +
                R"(, "playerLeague": {"id": "me", "group": "brass-s7-1", "divisionOrder": 1, "scores": [)" + rows +
                "]}}")
        .value();
  }

  Testing::GameStage stage;
  LeagueController& leagues = stage.GetService<LeagueController>();
};

TEST_F(LeagueTest, ANewPlayerSeesTheSeasonAndIsInNoGroup) {
  const auto result = stage.Await(leagues.GetPlayerLeague(20)).value();
  EXPECT_TRUE(stage.Http.Requests.back().Url.ends_with("/league/player?topAvatars=20"));
  EXPECT_EQ((result.currentLeague.endDate - result.currentLeague.startDate).TotalHours(), 144);
  EXPECT_EQ(result.currentLeague.config.Divisions.at(0).Id, "Wood");
  EXPECT_FALSE(result.HasPlayerEverBeenInLeague() || result.IsPlayerInCurrentLeague() || result.GetDivision());
  EXPECT_FALSE(result.HasPlayerBeenPromoted());
  stage.ExpectLog("Error trying to obtain league rewards!");
  EXPECT_FALSE(stage.Await(leagues.GetLeagueReward(result)));
}

TEST(LeagueSeasons, StartOnMondayAndRestOnSunday) {
  DateTime now;
  LocalServices::Services services({.Now = [&] { return now; }});
  const auto seasonAt = [&](const char* time) {
    now = *DateTime::Parse(time);
    const JsonDocument response = LocalServices::TestPlayer(services).Get("/league/player?topAvatars=0");
    const JsonNode league = response["league"];
    return Format("{0} {1} {2}", league["id"].Text(), league["status"].Text(), league["startDate"].Text());
  };
  EXPECT_EQ(seasonAt("2024-01-01T00:00:00Z"), "season000001 ACTIVE 2024-01-01T00:00:00Z");
  EXPECT_EQ(seasonAt("2024-01-06T23:59:59Z"), "season000001 ACTIVE 2024-01-01T00:00:00Z");
  EXPECT_EQ(seasonAt("2024-01-07T00:00:00Z"), "season000002 SCHEDULED 2024-01-08T00:00:00Z");
  EXPECT_EQ(seasonAt("2024-03-04T00:00:00Z"), "season000010 ACTIVE 2024-03-04T00:00:00Z");
}

TEST_F(LeagueTest, TheSeasonEndsWhenTheServerSaysWhateverTheDeviceShows) {
  const DateTime now = System<Clock>().UtcNow();
  const std::string league = JsonObject("endDate", now + TimeSpan::FromHours(2));
  stage.Services.Add({.Path = "/league/player", .Status = 200, .Body = R"({"league": )" + league + "}", .Delay = 10});
  const auto request = leagues.GetPlayerLeague(0);
  stage.Pass(1);
  System<Clock>().SetUtcNow(now + TimeSpan::FromDays(3));
  const DateTime end = stage.Await(request)->currentLeague.endDate;
  EXPECT_NEAR((end - System<ServerClock>().UtcNow()).TotalHours(), 2, 0.01);
}

TEST_F(LeagueTest, ThePositionDecidesMoveAndPrize) {
  const struct {
    int position;
    bool isPromoted = false, isDemoted = false;
    std::string prize = {};
  } cases[] = {{1, true, false, "first"}, {3, true, false, "podium"}, {5, true, false}, {6}, {25}, {26, false, true}};
  for (const auto& [position, isPromoted, isDemoted, prize] : cases) {
    const auto result = Standing(JsonObject("userId", "me", "position", position));
    EXPECT_EQ(result.HasPlayerBeenPromoted(), isPromoted) << position;
    EXPECT_EQ(result.HasPlayerBeenDemoted(), isDemoted) << position;
    const auto rewards = RewardsOfPosition(*result.GetDivision(), result.GetPosition());
    EXPECT_EQ(rewards.empty() ? "" : rewards[0].rewardId, prize) << position;
  }
}

TEST_F(LeagueTest, BrokenAvatarsAndAMissingOwnRowStillGiveAResult) {
  const auto result = Standing(R"({"userId": "c", "position": 3, "avatar": {"data": "e30="}},
                                  {"userId": "b", "position": 1, "avatar": {"data": "no base64!"}},
                                  {"userId": "a", "position": 1, "avatar": 5})");
  std::string rows;
  for (const LeagueScore& row : result.playerLeague.scores) rows += row.userId + row.avatarJson;
  EXPECT_EQ(rows, "bac{}");
  EXPECT_EQ(result.currentLeague.season, 2);
  EXPECT_TRUE(result.IsPlayerInCurrentLeague());
  EXPECT_FALSE(result.HasPlayerBeenPromoted() || result.HasPlayerBeenDemoted());
}

TEST_F(LeagueTest, KnowsTheDivisionsAndTheirNeighbours) {
  for (const auto& [id, type] : {std::pair("Brass", Brass), {"metal", Wood}, {"2", Metal}})
    EXPECT_EQ(Standing("", id).GetPlayerDivisionType(), type) << id;
  for (const auto& [below, division, above] :
       {std::tuple(Wood, Wood, Brass), {Wood, Brass, Metal}, {Brass, Metal, Metal}, {Metal, Gold, Gold}}) {
    EXPECT_EQ(GetBellowLeagueDivisionType(division), below);
    EXPECT_EQ(GetAboveLeagueDivisionType(division), above);
  }
}

TEST_F(LeagueTest, NoLeagueIsAResultAndAnUnreadableOneIsAFailure) {
  for (const char* body : {"{}", R"({"league": {"id": "", "config": ""}, "playerLeague": {"group": "old"}})"})
    EXPECT_FALSE(Read(body).value().IsPlayerInCurrentLeague()) << body;
  for (const char* body : {"[]", R"({"league": {"config": "{"}})", R"({"league": {"endDate": "soon"}})"}) {
    stage.ExpectLog("The league's response can't be read");
    EXPECT_FALSE(Read(body)) << body;
  }
  stage.Http.Requests.clear();
  stage.Services.Add({.Path = "/league/player", .Times = 4, .Status = 500});
  for (int i = 0; i < 2; ++i) stage.ExpectLog("Error on request");
  EXPECT_FALSE(stage.Await(leagues.GetPlayerLeague(20)));
  EXPECT_EQ(stage.Http.Count("GET", "/league/player"), 3);
}

TEST_F(LeagueTest, AClaimListsItsRewards) {
  stage.Services.Add({.Path = "/league/reward", .Status = 200, .Body = R"({"playerLeague": {"rewarded": true},
    "rewards": [{"rewardId": "hardCurrency", "rewardType": "currency", "amount": "250"}]})"});
  const auto claim = stage.Await(leagues.GetLeagueReward({})).value();
  EXPECT_TRUE(claim.playerLeague.rewarded);
  EXPECT_EQ(claim.rewards.at(0).amount, 250);
}

TEST_F(LeagueTest, TheOnboardingIsDueOnceFromTheLeaguesRankOn) {
  KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::HAS_SHOWN_LEAGUE_ONBOARDING);
  const auto isDueAt = [&](int rank) {
    stage.GetService<CurrencyModel>().Put(SerializedCurrencies{.rank = rank});
    return stage.Await(leagues.ShouldShowLeagueOnboarding());
  };
  EXPECT_FALSE(isDueAt(99)) << "no milestone unlocks the league";
  stage.LoadConfiguration();
  EXPECT_FALSE(isDueAt(4));
  EXPECT_TRUE(isDueAt(5));
  stage.Services.Add({.Path = "/league/player", .Status = 404});
  EXPECT_FALSE(isDueAt(5));
  leagues.MarkLeagueOnboardingSeen();
  EXPECT_FALSE(isDueAt(5));
}

}  // namespace
}  // namespace Gavelon
