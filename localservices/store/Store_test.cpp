/*
 * Buys made-up offers through the real route and checks prices, refusals and the daily limit.
 * WriteContent puts the offers into a copy of the content, and the fixture gives the player
 * balances and a rank that lie right at the offers' limits. As each offer with rewards gives one
 * energy, the change in energy shows whether a purchase went through.
 */
#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "localservices/Players.h"
#include "localservices/TestPlayer.h"
#include "testing/Folders.h"

namespace LocalServices {
namespace {

// Each offer gives one energy.
std::filesystem::path WriteContent(const std::filesystem::path& folder) {
  std::filesystem::copy(FindContentFolder(), folder, std::filesystem::copy_options::recursive);
  // The only offer without rewards comes first, so each later one can be appended with a leading
  // comma.
  std::string offers = R"({"id": "empty", "active": true, "priceType": "iap", "rewards": []})";
  for (const char* members : {
           R"("id": "cheap", "active": true, "priceType": "hardCurrency", "price": 10)",
           R"("id": "dear", "active": true, "priceType": "softCurrency", "price": 101)",
           R"("id": "odd", "active": true, "priceType": "trophies", "price": 0)",
           R"("id": "inactive", "priceType": "ads")",
           R"("id": "ended", "active": true, "priceType": "ads", "endDate": "2026-06-01T23:00:00Z")",
           R"("id": "paid", "priceType": "IAP", "price": 99, "endDate": "2020-01-01T00:00:00Z")",
           R"("id": "from5", "active": true, "priceType": "ads",
              "activate": {"property": "rank", "value": 5, "condition": "above"})",
           R"("id": "from6", "active": true, "priceType": "ads",
              "activate": {"property": "rank", "value": 6, "condition": "above"})",
           R"("id": "over5", "active": true, "priceType": "ads",
              "deactivate": {"property": "rank", "value": 5, "condition": "below"})",
           R"("id": "sunday", "active": true, "priceType": "ads", "recurrenceWeekDays": [0])",
           R"("id": "daily", "active": true, "priceType": "ads", "purchaseDailyTimes": 2)",
       })
    offers += std::string(",{") + members +
              R"(, "rewards": [{"rewardId": "energy", "rewardType": "currency", "amount": 1}]})";
  // Replaces the copied store, while the rest of the content stays as it is.
  EXPECT_TRUE(WriteFile(folder / "store.json", R"({"storeItems": [)" + offers + "]}"));
  return folder;
}

struct StoreRoutesTest : testing::Test {
  StoreRoutesTest() {
    services.Transact("a test", [&](const Transaction& all) {
      // The 10 hard currency pay for "cheap" exactly, and the 100 coins are one short of "dear".
      // Rank 5 meets "from5", misses "from6" and is still shut out of "over5".
      all.Players.Get(player.Id).currencies = {.softCurrency = 100, .hardCurrency = 10, .rank = 5};
    });
  }
  const JsonDocument& Buy(std::string_view id) {
    return player.Post("/purchases", JsonObject("store", "google", "storeItemId", id));
  }
  int Energy() { return player.Get("/me")["currencies"]["energy"].Int(); }

  // The order of the members matters: the services need the folder and the player needs the
  // services. They are destroyed in reverse, so the folder goes last.
  Testing::TemporaryFolder folder;
  DateTime now{2026, 6, 1, 23, 59, 0, DateTimeKind::Utc};  // a Monday
  // The clock reads the member at each call, so a test moves the services' time by changing it.
  Services services{{.Content = WriteContent(folder.Path()), .Now = [this] { return now; }}};
  TestPlayer player{services};
};

TEST_F(StoreRoutesTest, TakeThePriceAndRespondWithRewardsAndBalances) {
  const JsonDocument& response = Buy("cheap");
  EXPECT_EQ(ToJson(response["rewards"]), R"([{"rewardId":"energy","rewardType":"currency","amount":1}])");
  // The default of -1 tells a missing balance from one that is really 0.
  EXPECT_EQ(response["currencies"]["hardCurrency"].Int(-1), 0);
  EXPECT_EQ(response["currencies"]["energy"].Int(), 1);
}

TEST_F(StoreRoutesTest, GrantOnlyWhatIsOnSaleOrPaidWithRealMoney) {
  // An empty error means success. "paid" goes through although it has ended and isn't active,
  // since it costs real money; "sunday" goes through on a Monday.
  const std::pair<const char*, const char*> cases[] = {
      {"missing", "errors/40400"},
      {"empty", "errors/42200"},
      {"odd", "errors/42200"},
      {"dear", "errors/42259"},
      {"inactive", "errors/40300"},
      {"ended", "errors/40300"},
      {"from6", "errors/40300"},
      {"over5", "errors/40300"},
      {"from5", ""},
      {"sunday", ""},
      {"paid", ""},
  };
  for (const auto& [offer, error] : cases) {
    // Compared by difference, because earlier cases have already added energy.
    const int before = Energy();
    EXPECT_EQ(Buy(offer)["type"].Text(), error) << offer;
    EXPECT_EQ(Energy() - before, *error ? 0 : 1) << offer;
  }
}

TEST_F(StoreRoutesTest, TheDailyLimitTurnsAtMidnightUtc) {
  for (int i = 0; i < 3; ++i) Buy("daily");
  // The status is that of the third purchase, so it is checked before Energy sends a request of
  // its own.
  EXPECT_EQ(player.Status, 403);
  EXPECT_EQ(Energy(), 2);
  // From 23:59 to 00:00 of the next day. Two of the next three purchases succeed, which makes 2 +
  // 2 = 4.
  now += TimeSpan::FromMinutes(1);
  for (int i = 0; i < 3; ++i) Buy("daily");
  EXPECT_EQ(Energy(), 4);
}

}  // namespace
}  // namespace LocalServices
