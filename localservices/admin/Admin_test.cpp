#include <gtest/gtest.h>

#include "localservices/TestPlayer.h"
#include "localservices/rooms/TestBidder.h"

namespace LocalServices {
namespace {

struct AdminTest : testing::Test {
  Player Stored() {
    Player stored;
    services.Transact("a test", [&](const Transaction& all) { stored = all.Players.Get(player.Id); });
    return stored;
  }
  int PostRewards(const std::string& id, const std::string& rewards) {
    player.Post("/admin/rewards", "{\"" + id + "\":" + rewards + "}");
    return player.Status;
  }

  double seconds = 0;
  Services services{{.Admin = true, .SteadySeconds = [this] { return seconds; }}};
  TestPlayer player{services};
};

TEST_F(AdminTest, RewardsSettleAsAMatchDoes) {
  const Player before = Stored();
  const std::string rewards =
      R"({"trophies":50,"price":300,"items":{"item101-OLD":{"itemId":"item101","quantity":7,"state":"OLD"}},)"
      R"("position":1})";
  ASSERT_EQ(PostRewards(player.Id, rewards), 200);
  const Player after = Stored();
  EXPECT_EQ(after.currencies.trophies, before.currencies.trophies + 50);
  EXPECT_GT(after.currencies.rank, before.currencies.rank) << "trophies bring their ranks";
  ASSERT_EQ(after.storage.size(), before.storage.size() + 1);
  EXPECT_EQ(after.storage.back().state, "OLD");
  EXPECT_EQ(after.storage.back().haulQuantity, 7);

  ASSERT_EQ(PostRewards(player.Id, R"({"price":300})"), 200);
  EXPECT_EQ(Stored().currencies.softCurrency, after.currencies.softCurrency - 300);
}

TEST_F(AdminTest, UnknownIdsNegativeAmountsAndOtherPlayersAreRefusedAndChangeNothing) {
  TestPlayer rival(services);
  EXPECT_EQ(PostRewards(rival.Id, R"({"trophies":5})"), 403);
  EXPECT_EQ(PostRewards(player.Id, R"({"trophies":-5})"), 422);
  EXPECT_EQ(PostRewards(player.Id, R"({"price":-5})"), 422);
  EXPECT_EQ(PostRewards(player.Id, R"({"items":{"a":{"itemId":"nothing","quantity":1,"state":"NEW"}}})"), 404);
  EXPECT_EQ(PostRewards(player.Id, R"({"items":{"a":{"itemId":"item101","quantity":-1,"state":"NEW"}}})"), 422);
  EXPECT_EQ(PostRewards(player.Id, R"({"items":{"a":{"itemId":"item101","quantity":0,"state":"NEW"}}})"), 422)
      << "an empty stack";
  for (const auto& [tokens, status] :
       {std::pair(R"({"char1":5,"nobody":5})", 404), std::pair(R"({"char1":-5})", 422)}) {
    player.Post("/admin/character/tokens", tokens);
    EXPECT_EQ(player.Status, status) << tokens;
  }
  player.Get("/gavelon-alpha-api/v1/admin/profiles?ids=" + rival.Id);
  EXPECT_EQ(player.Status, 403);
  EXPECT_EQ(Stored().characters["char1"].tokens, 0);
  EXPECT_TRUE(Stored().storage.empty());
}

TEST_F(AdminTest, UnlocksEveryCharacterAndAddsTokens) {
  player.Post("/admin/character/unlock", "{}");
  player.Post("/admin/character/tokens", R"({"char2":5,"char1":2})");
  const JsonDocument& characters = player.Get("/characters");
  for (const auto& [id, progress] : characters.Root().Members()) EXPECT_EQ(progress["level"].Int(), 1) << id;
  EXPECT_EQ(characters["char2"]["tokens"].Int(), 5);
  EXPECT_EQ(characters["char1"]["tokens"].Int(), 2) << "a character that is owned already brings none";
}

TEST_F(AdminTest, APowerThatIsBoughtInAMatchCanBeUsedInIt) {
  TestBidder bidder(services, JoinFrame(player.RequestRoom()));
  while (bidder.State.lots.empty() || bidder.Lot().status != "PLAY") {
    seconds += 1;
    bidder.Command("AUCTION_LOT_READY");
  }
  const auto calculators = [&] { return Stored().currencies.calculatorPower; };
  const int gems = Stored().currencies.hardCurrency, before = calculators();
  const auto uses = [&] { return bidder.Self().powers.Find("calculator")->amount; };
  ASSERT_EQ(bidder.Self().powers.size(), 0);
  bidder.Command("BUY_POWER", R"({"powerId":"calculator"})");
  const int bought = calculators() - before;
  EXPECT_GT(bought, 0);
  EXPECT_LT(Stored().currencies.hardCurrency, gems);
  EXPECT_EQ(uses(), bought);
  bidder.Command("POWER", R"({"powerId":"calculator"})");
  EXPECT_EQ(bidder.Self().effects.size(), 1);
  EXPECT_EQ(uses(), bought - 1);

  services.Transact("a test", [&](const Transaction& all) { all.Players.Get(player.Id).currencies.hardCurrency = 0; });
  bidder.Command("BUY_POWER", R"({"powerId":"calculator"})");
  bidder.Command("BUY_POWER", R"({"powerId":"luck"})");
  EXPECT_EQ(uses(), bought - 1) << "without gems there is none";

  while (bidder.State.status != "REWARDS_SENT") {
    seconds += 1;
    bidder.Command("AUCTION_LOT_READY");
  }
  EXPECT_EQ(calculators(), before + bought - 1) << "the use is charged at the end";
}

TEST(Admin, WithoutTheSwitchEveryCallIsRefused) {
  Services services({});
  TestPlayer player(services);
  for (const char* path : {"/admin/rewards", "/admin/character/unlock", "/admin/character/tokens"}) {
    player.Post(path, "{}");
    EXPECT_EQ(player.Status, 403) << path;
  }
  player.Get("/gavelon-alpha-api/v1/admin/profiles?ids=" + player.Id);
  EXPECT_EQ(player.Status, 403);

  TestBidder bidder(services, JoinFrame(player.RequestRoom()));
  bidder.Command("BUY_POWER", R"({"powerId":"calculator"})");
  EXPECT_EQ(bidder.Self().powers.size(), 0);
}

}  // namespace
}  // namespace LocalServices
