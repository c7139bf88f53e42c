#include "localservices/chests/Chests.h"

#include <gtest/gtest.h>

#include "localservices/TestPlayer.h"

namespace LocalServices {
namespace {

struct ChestRoutesTest : testing::Test {
  void Change(const std::function<void(Player&, const Transaction&)>& change) {
    services.Transact("a test", [&](const Transaction& all) { change(all.Players.Get(player.Id), all); });
  }
  void Win(int chests) {
    for (int i = 0; i < chests; ++i) Change(GrantTimedChest);
  }
  // "basic LOCKED, wooden OPENING | 2", with the index of the pending chest.
  std::string Slots() {
    const JsonDocument list = player.Get("/gacha-timer");
    std::string text;
    for (const JsonNode timer : list["gachaTimers"].Items())
      text += (text.empty() ? "" : ", ") + timer["chest"].Text() + " " + timer["state"].Text();
    return text + " | " + list["gachaProgression"]["gachaChestPendingIndex"].Text();
  }
  const JsonDocument& Unlock(const std::string& id) {
    return player.Post("/gacha-timer/" + id + "/actions/unlock", "{}");
  }
  const JsonDocument& Open(const std::string& id, bool isPaying) {
    return player.Post("/gacha-timer/" + id + "/actions/open", JsonObject("paying", isPaying));
  }
  int Gems() { return player.Get("/me")["currencies"]["hardCurrency"].Int(); }

  DateTime now{2026, 6, 1, 12, 0, 0, DateTimeKind::Utc};
  Services services{{.Now = [this] { return now; }}};
  TestPlayer player{services};
};

TEST_F(ChestRoutesTest, ChestsFillTheSlotsAndThenTheNewestIsPending) {
  EXPECT_EQ(Slots(), "basic LOCKED | -1");
  Win(3);
  EXPECT_EQ(Slots(), "basic LOCKED, wooden LOCKED, basic LOCKED, basic LOCKED | -1");
  Win(2);
  EXPECT_EQ(Slots(), "basic LOCKED, wooden LOCKED, basic LOCKED, basic LOCKED | 5");
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(player.Post("/gacha-timer/pending/discard", "{}")["gachaProgression"]["gachaChestPendingIndex"].Int(),
              -1);
}

TEST_F(ChestRoutesTest, ThePendingChestTakesTheSlotThatGetsFree) {
  Win(4);
  const JsonDocument opened = Open("chest1", true);
  EXPECT_EQ(opened["gachaProgression"]["gachaChestPendingIndex"].Int(), -1);
  EXPECT_EQ(Slots(), "wooden LOCKED, basic LOCKED, basic LOCKED, steamer LOCKED | -1");
  Win(1);
  EXPECT_EQ(Unlock("chest5")["gachaTimers"][3]["state"].Text(), "OPENING") << "it has an id of its own";
}

TEST_F(ChestRoutesTest, OneChestIsUnlockedAtATime) {
  Win(1);
  const std::string end = Unlock("chest1")["gachaTimers"][0]["expiration"].Text();
  EXPECT_EQ(end, "2026-06-01T12:03:00Z");
  now += TimeSpan::FromMinutes(1);
  EXPECT_EQ(Unlock("chest1")["gachaTimers"][0]["expiration"].Text(), end) << "a retry doesn't start again";
  Unlock("chest2");
  EXPECT_EQ(player.Status, 409);
  EXPECT_EQ(Slots(), "basic OPENING, wooden LOCKED | -1");
}

TEST_F(ChestRoutesTest, AChestOpensFreeOfChargeOnceItsTimeHasPassed) {
  Open("chest1", false);
  EXPECT_EQ(player.Status, 403) << "locked";
  Unlock("chest1");
  now += TimeSpan::FromSeconds(3 * 60 - 1);
  Open("chest1", false);
  EXPECT_EQ(player.Status, 403) << "a second is left";
  now += TimeSpan::FromSeconds(1);
  const JsonDocument opened = Open("chest1", false);
  EXPECT_EQ(opened["gachaRewards"].Size(), 2u) << "one of each table";
  EXPECT_EQ(opened["gachaTimers"].Size(), 0u);
  EXPECT_EQ(ToJson(opened["currencies"]), ToJson(player.Get("/me")["currencies"]));
  Open("chest1", false);
  EXPECT_EQ(player.Status, 403) << "a chest opens once";
}

TEST_F(ChestRoutesTest, HurryingCostsAGemForTenMinutes) {
  Win(3);
  Open("chest1", true);
  Win(1);  // the fifth of the round is a trunk
  Change([](Player& rich, const Transaction&) { rich.currencies.hardCurrency = 5; });
  EXPECT_EQ(Open("chest5", true)["type"].Text(), "errors/42259") << "an hour costs 6";
  Unlock("chest5");
  now += TimeSpan::FromMinutes(50);
  int gems = 5 - 1;  // for ten minutes
  const JsonDocument opened = Open("chest5", true);
  for (const JsonNode reward : opened["gachaRewards"].Items())
    if (reward["rewardId"].Text() == "hardCurrency") gems += reward["amount"].Int();
  EXPECT_EQ(Gems(), gems);
}

TEST_F(ChestRoutesTest, ThePendingChestCostsAsMuchAsALockedOne) {
  Win(4);  // the fifth of the round is a trunk
  const JsonDocument opened = player.Post("/gacha-timer/pending/open", "{}");
  EXPECT_EQ(opened["gachaProgression"]["gachaChestPendingIndex"].Int(), -1);
  int gems = 30 - 6;
  for (const JsonNode reward : opened["gachaRewards"].Items())
    if (reward["rewardId"].Text() == "hardCurrency") gems += reward["amount"].Int();
  EXPECT_EQ(Gems(), gems);
  player.Post("/gacha-timer/pending/open", "{}");
  EXPECT_EQ(player.Status, 403) << "it has been opened";
  Win(1);
  player.Post("/gacha-timer/pending/discard", "{}");
  player.Post("/gacha-timer/pending/open", "{}");
  EXPECT_EQ(player.Status, 403);
}

TEST_F(ChestRoutesTest, CountedChestsOpenOneByOneAndTheirItemsGoIntoStorage) {
  Change([](Player& lucky, const Transaction&) { lucky.chests["storesmall"] = 1; });
  EXPECT_EQ(player.Get("/gacha")["storesmall"].Int(), 1);
  player.Post("/gacha/storesmall/actions/open", "{}");
  const JsonDocument storage = player.Get("/me");
  ASSERT_EQ(storage["storage"].Size(), 1u);
  EXPECT_EQ(storage["storage"][0]["haulQuantity"].Int(), 0);
  player.Post("/gacha/storesmall/actions/open", "{}");
  EXPECT_EQ(player.Status, 403);
}

TEST_F(ChestRoutesTest, LaterCitiesPutMoreCoinsIntoTheChestsThatAreWon) {
  Change([](Player& rich, const Transaction&) { rich.currencies.cities.push_back("City06"); });
  Win(4);
  EXPECT_EQ(Slots(), "basic LOCKED, wooden-x4 LOCKED, basic-x4 LOCKED, basic-x4 LOCKED | 4");
  EXPECT_EQ(player.Get("/gacha-timer")["gachaProgression"]["gachaChestArray"][4].Text(), "steamer-x4");
}

TEST_F(ChestRoutesTest, ASafeGivesEachHatOnceAndThenGems) {
  Change([](Player& lucky, const Transaction&) { lucky.chests["storelegend"] = 4; });
  std::string last;
  for (int i = 0; i < 4; ++i) last = ToJson(player.Post("/gacha/storelegend/actions/open", "{}")["gachaRewards"][4]);
  EXPECT_EQ(player.Get("/me")["currencies"]["avatarItems"].Size(), 3u);
  EXPECT_EQ(last, R"({"rewardId":"hardCurrency","rewardType":"currency","amount":"20"})");
}

TEST_F(ChestRoutesTest, RewardsFollowTheOdds) {
  Change([](Player& lucky, const Transaction&) { lucky.chests["pawnbag"] = 1000; });
  std::map<std::string, int> drawn;
  for (int i = 0; i < 1000; ++i)
    ++drawn[player.Post("/gacha/pawnbag/actions/open", "{}")["gachaRewards"][0]["amount"].Text()];
  const std::pair<const char*, int> expected[] = {{"250", 500}, {"375", 300}, {"500", 150}, {"1000", 50}};
  for (const auto& [amount, count] : expected) EXPECT_NEAR(drawn[amount], count, 60) << amount;
}

}  // namespace
}  // namespace LocalServices
