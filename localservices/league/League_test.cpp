/*
 * Plays a player through weeks of the league by moving a clock that the test owns. Change and
 * FinishMatch act on the stored player directly, while League, Own, FirstPrize and Claim go
 * through requests, so the tests compare what was done with what the game is shown. The clock
 * begins at the start of a season, so the waits in a test add up to a place in the week: at 5.99
 * days the season still runs, at 6 it has ended, and at 7 the next one starts.
 */
#include "localservices/league/League.h"

#include <climits>
#include <gtest/gtest.h>
#include <set>

#include "engine/data/Format.h"
#include "localservices/TestPlayer.h"

namespace LocalServices {
namespace {

// A player of the league's rank, from a Monday on.
class LeagueTest : public testing::Test {
 protected:
  LeagueTest() {
    services.Seed(1);  // for the rivals
    SetRank(5);
    OpenCity("City03");
  }

  void SetRank(int rank) {
    Change([=](Player& player) { player.currencies.rank = rank; });
  }
  void OpenCity(const std::string& city) {
    Change([=](Player& player) { player.currencies.cities.push_back(city); });
  }
  void Change(const std::function<void(Player&)>& change) {
    services.Transact("a test", [&](const Transaction& all) { change(all.Players.Get(ann.Id)); });
  }
  Player Stored() {
    Player stored;
    Change([&](const Player& player) { stored = player; });
    return stored;
  }
  void FinishMatch(int profit) {
    services.Transact("a match", [&](const Transaction& all) { ScoreInLeague(all.Players.Get(ann.Id), profit, all); });
  }
  JsonNode League() { return ann.Get("/league/player?topAvatars=3")["playerLeague"]; }
  // Empty when the player is in no group.
  JsonNode Own() {
    for (const JsonNode row : League()["scores"].Items())
      if (row["userId"].Text() == ann.Id) return row;
    return {};
  }
  // As the game shows it in the lowest division.
  JsonNode FirstPrize() {
    // The config arrives as text inside the JSON. Its document is kept in a member, so that it
    // outlives this call along with the returned node.
    config = JsonDocument(ann.Get("/league/player")["league"]["config"].Text());
    return config["divisions"][0]["prizes"][0]["rewards"];
  }
  int Claim() {
    ann.Get("/league/reward");
    return ann.Status;
  }
  void Wait(double days) {
    // ID tokens last for an hour, so after a wait the player needs a new one.
    now = now + TimeSpan::FromDays(days);
    ann.Renew();
  }

  // Declared before the services that read it through the lambda, which in turn come before the
  // player made from them.
  DateTime now = *DateTime::Parse("2026-06-01T00:00:00Z");
  Services services{{.Now = [this] { return now; }}};
  TestPlayer ann{services};
  JsonDocument config;
};

TEST_F(LeagueTest, TheFirstMatchFromTheLeaguesRankOnJoinsAndProfitsAddUp) {
  SetRank(4);
  FinishMatch(100);
  EXPECT_EQ(League()["id"].Text(), "");
  SetRank(5);
  Wait(5.9);
  // The first match joins even with a loss, which counts as 0, and 300 + 50 make the 350.
  for (const int profit : {-500, 300, -200, 50}) FinishMatch(profit);
  EXPECT_EQ(Own()["score"].Int(), 350);
  EXPECT_TRUE(League()["group"].Text().contains(ann.Get("/league/player")["league"]["id"].Text()));

  Wait(0.5);  // between two seasons
  FinishMatch(1000);
  EXPECT_EQ(Own()["score"].Int(), 350);
}

TEST_F(LeagueTest, AGroupHasTwentyRowsAndAvatarsOnlyAtItsTop) {
  FinishMatch(0);
  std::set<std::string> ids, avatars;
  int position = 0, above = INT_MAX;
  for (const JsonNode row : League()["scores"].Items()) {
    EXPECT_EQ(row["position"].Int(), ++position);
    EXPECT_LE(row["score"].Int(), above);
    above = row["score"].Int();
    ids.insert(row["userId"].Text());
    if (const std::string avatar = row["avatar"]["data"].Text(); !avatar.empty()) avatars.insert(avatar);
    // Rows below the third carry no avatar, and neither does the player's own, since they have set
    // none.
    EXPECT_EQ(row["avatar"]["data"].Text().empty(), position > 3 || row["userId"].Text() == ann.Id);
  }
  EXPECT_EQ(ids.size(), 20);
  EXPECT_GE(avatars.size(), 2) << "each has their own";
}

TEST_F(LeagueTest, RivalsScoreAllWeekAndHalfAnHourADayReachesTheFirstFive) {
  constexpr int matches = 8, goodMatch = 400;  // what a careful bidder makes in City03, on average
  FinishMatch(0);
  int total = 0;
  for (int day = 1; day <= 6; ++day) {
    // The waits add up to 5.99 days, so the last matches still count.
    Wait(day < 6 ? 1 : 0.99);
    int scores = 0;
    for (const JsonNode row : League()["scores"].Items()) scores += row["score"].Int();
    EXPECT_GT(scores, total) << day;
    total = scores;
    for (int match = 0; match < matches; ++match) FinishMatch(goodMatch);
  }
  EXPECT_LE(Own()["position"].Int(), 5);
  EXPECT_GT(Own()["position"].Int(), 1);
}

TEST_F(LeagueTest, APrizeIsPaidOnceAfterTheSeason) {
  FinishMatch(1'000'000);
  EXPECT_EQ(Claim(), 409) << "the season is running";
  Wait(6);
  const std::string standings = ToJson(League()["scores"]);
  // The rivals must not score any more once the season is over.
  Wait(10);
  EXPECT_EQ(ToJson(League()["scores"]), standings);
  const int gems = Stored().currencies.hardCurrency;
  // The second round proves that a repeated claim gets the same answer and adds neither gems nor a
  // chest.
  for (int repeat = 0; repeat < 2; ++repeat) {
    const JsonDocument& claim = ann.Get("/league/reward");
    EXPECT_TRUE(claim["playerLeague"]["rewarded"].Bool());
    EXPECT_EQ(ToJson(claim["rewards"][2]), R"({"rewardId":"hardCurrency","rewardType":"currency","amount":"30"})");
    EXPECT_EQ(Stored().currencies.hardCurrency, gems + 30);
    EXPECT_EQ(Stored().chests["storelarge"], 1);
  }
}

TEST_F(LeagueTest, RivalsAndPrizesStayThoseOfTheCityInWhichThePlayerJoined) {
  EXPECT_EQ(FirstPrize()[0]["rewardId"].Text(), "storelarge");
  FinishMatch(0);
  Wait(3);
  const std::string standings = ToJson(League()["scores"]);
  const int best = League()["scores"][0]["score"].Int();
  OpenCity("City08");
  EXPECT_EQ(ToJson(League()["scores"]), standings);
  EXPECT_EQ(FirstPrize()[0]["rewardId"].Text(), "storelarge");

  // Seven days in all lead to the next season, which the player can join with City08 once the
  // prize is claimed.
  Wait(4);
  EXPECT_EQ(Claim(), 200);
  EXPECT_EQ(FirstPrize()[0]["rewardId"].Text(), "storelarge-x16");
  FinishMatch(0);
  Wait(3);
  // Read three days into the season, like best, so the two can be compared.
  EXPECT_GT(League()["scores"][0]["score"].Int(), 20 * best);
}

TEST_F(LeagueTest, ACrownThatThePlayerHasIsShownAsTheGemsThatComeInItsPlace) {
  EXPECT_EQ(FirstPrize()[1]["rewardId"].Text(), "crown-wood");
  Change([](Player& player) { player.currencies.avatarItems.emplace_back("crown-wood"); });
  EXPECT_EQ(FirstPrize()[1]["rewardId"].Text(), "hardCurrency");
}

TEST_F(LeagueTest, TheDivisionMovesWithTheNextSeasonAndOnlyAfterTheClaim) {
  const auto playSeason = [this](int profit) {
    FinishMatch(profit);
    const int division = League()["divisionOrder"].Int();
    // Six days end the season, and one more reaches the next Monday.
    Wait(6);
    EXPECT_TRUE(League()["ended"].Bool());
    EXPECT_EQ(League()["divisionOrder"].Int(), division) << "the game shows the move";
    Wait(1);
    return division;
  };
  EXPECT_EQ(playSeason(1'000'000), 0);
  FinishMatch(7);
  EXPECT_TRUE(League()["ended"].Bool()) << "the prize of the last season is still to be claimed";
  std::vector<int> divisions;
  // A season's result shows one place later in the list. The win before the loop gives 1, the next
  // win gives 2, and further wins stay there, as it is the top division. The first 0 is still
  // played in 2 and leads to 1, and the second leads to 0.
  for (const int profit : {1'000'000, 1'000'000, 1'000'000, 0, 0, 0}) {
    EXPECT_EQ(Claim(), 200);
    divisions.push_back(playSeason(profit));
  }
  EXPECT_EQ(divisions, (std::vector{1, 2, 2, 2, 1, 0}));
}

}  // namespace
}  // namespace LocalServices
