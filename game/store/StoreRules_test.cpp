#include "game/store/StoreRules.h"

#include <gtest/gtest.h>

#include "game/database.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

DateTime June(int day, int hour, int minute = 0) { return {2026, 6, day, hour, minute, 0, DateTimeKind::Utc}; }
const TimeSpan Tick = TimeSpan::FromTicks(1);

// The 1st of June is a Monday.
class StoreRulesTest : public testing::Test {
 protected:
  StoreRulesTest() { SetLocalOffset(TimeSpan()); }
  ~StoreRulesTest() override { SetLocalOffset(std::nullopt); }

  const StoreItemConfig& Offer(const std::string& members) {
    const JsonDocument section(R"([{"id": "offer", )" + members + "}]");
    offers.ReadSection(section.Root());
    return *offers.GetConfig("offer");
  }
  std::optional<StoreItemConfig> Listed(DateTime now, std::optional<int> rank = 5) {
    const auto listed = ListOffers(offers, rank, now, rows);
    return listed.empty() ? std::nullopt : std::optional(listed.front());
  }

  Testing::Stage stage;
  std::unique_ptr<SQLDatabase> database = OpenClientDatabase();
  StoreDao rows{*database};
  StoreRepository offers;
};

TEST_F(StoreRulesTest, WithdrawsWhatTheNewestConfigurationHasDropped) {
  Offer(R"("active": true)");
  const JsonDocument newer(std::string_view(R"([{"id": "other", "active": true}])"));
  offers.ReadSection(newer.Root());
  EXPECT_EQ(Listed(June(1, 10))->Id, "other");
  EXPECT_FALSE(offers.FindOffer("offer"));
  EXPECT_TRUE(offers.FindConfig("offer")) << "for payments under way";
  offers.ReadSection(newer["missing"]);
  EXPECT_TRUE(offers.FindOffer("other"));
}

TEST_F(StoreRulesTest, ListsByStateWeekdayRankAndEndDate) {
  const auto rule = [](const char* kind, const char* property, const char* condition) {
    return Format(R"("active": true, "{0}": {{"property": "{1}", "value": 5, "condition": "{2}"}})", kind, property,
                  condition);
  };
  const std::tuple<std::string, std::optional<int>, bool> cases[] = {
      {R"("active": false)", 5, false},
      {R"("active": true, "recurrenceWeekDays": [0, 6])", 5, false},
      {R"("active": true, "recurrenceWeekDays": [1])", std::nullopt, true},
      {rule("activate", "rank", "above"), 5, true},
      {rule("activate", "rank", "above"), 4, false},
      {rule("activate", "rank", "below"), std::nullopt, false},
      {rule("deactivate", "rank", "below"), 5, false},
      {rule("deactivate", "rank", "below"), 6, true},
      {rule("deactivate", "rank", "above"), std::nullopt, false},
      {rule("activate", "trophies", "above"), std::nullopt, true},
  };
  for (const auto& [members, rank, isListed] : cases) {
    Offer(members);
    EXPECT_EQ(Listed(June(1, 10), rank).has_value(), isListed) << members << " at rank " << rank.value_or(-1);
  }
  Offer(R"("active": true, "endDate": "2026-06-01T10:00:00Z")");
  EXPECT_TRUE(Listed(June(1, 10)));
  EXPECT_FALSE(Listed(June(1, 10) + Tick));
}

TEST_F(StoreRulesTest, NoBidderIsSoldTwiceAndNoTokensThatNoLevelNeeds) {
  CharacterRepository characters;
  characters.AddConfig({.Id = "gus", .LevelProgression = {{.level = 1, .tokens = 9}, {.level = 2, .tokens = 5}}});
  const std::string bidder = R"({"rewardId": "gus", "rewardType": "character"})";
  const std::string tokens = R"({"rewardId": "gus", "rewardType": "characterToken"})";
  const std::string coins = R"({"rewardId": "softCurrency", "rewardType": "currency"})";
  const struct {
    std::string rewards;
    bool isUseful[4];  // without a roster, and at the levels 0 to 2
  } cases[] = {
      {bidder + "," + coins, {false, true, false, false}},
      {tokens + "," + coins, {true, true, true, false}},
      {coins, {true, true, true, true}},
  };
  for (const auto& [rewards, isUseful] : cases) {
    const StoreItemConfig& offer = Offer(R"("rewards": [)" + rewards + "]");
    EXPECT_EQ(IsUseful(offer, nullptr, characters), isUseful[0]) << rewards;
    for (int level = 0; level <= 2; ++level) {
      const Roster roster{{.id = "gus", .level = level}};
      EXPECT_EQ(IsUseful(offer, &roster, characters), isUseful[level + 1]) << rewards << " at level " << level;
    }
  }
  const StoreItemConfig& offer = Offer(R"("rewards": [)" + tokens + "]");
  for (const int owned : {4, 5}) {
    const Roster roster{{.id = "gus", .level = 1, .tokens = owned}};
    EXPECT_EQ(IsUseful(offer, &roster, characters), owned < 5) << owned;
  }
}

TEST_F(StoreRulesTest, ATimeWindowStartsWithTheFirstListingAndRunsOnce) {
  const StoreItemConfig& record = Offer(R"("active": true, "availableTimeHours": 24,
                                           "activate": {"property": "rank", "value": 5, "condition": "above"})");
  SetLocalOffset(TimeSpan::FromHours(-9));
  EXPECT_FALSE(Listed(June(1, 8), 4));
  EXPECT_EQ(Listed(June(1, 10))->EndDate, June(2, 10));
  EXPECT_EQ(record.EndDate, DateTime::Maximum());

  database->CloseConnection();
  database->OpenConnection();
  EXPECT_EQ(Listed(June(2, 10))->EndDate.ToUtc(), June(2, 10));
  EXPECT_FALSE(Listed(June(2, 10) + Tick));
  EXPECT_FALSE(Listed(June(20, 10)));
}

TEST_F(StoreRulesTest, AnOfferIsNewUntilItIsSeenAndAgainWhenItsEndMovesToAnotherDay) {
  const auto isNew = [&](const char* type, const char* end) {
    Offer(Format(R"("active": true, "type": "{0}", "endDate": "{1}")", type, end));
    return Listed(June(1, 10))->IsNewProduct;
  };
  EXPECT_FALSE(isNew("hcpack", ""));
  for (const char* type : {"bundle", "charBundle", "daily"}) EXPECT_TRUE(isNew(type, "")) << type;
  rows.SetProductView("offer", Listed(June(1, 10))->EndDate);
  EXPECT_FALSE(isNew("daily", ""));

  rows.SetProductView("offer", June(5, 1));
  EXPECT_FALSE(isNew("bundle", "2026-06-05T23:00:00Z"));
  EXPECT_TRUE(isNew("bundle", "2026-06-06T01:00:00Z"));
}

TEST_F(StoreRulesTest, FarFromUtcTheWeekdayFollowsTheDeviceAndTheDailyLimitDoesNot) {
  SetLocalOffset(TimeSpan::FromHours(13));
  const StoreItemConfig& offer = Offer(R"("active": true, "recurrenceWeekDays": [2], "purchaseDailyTimes": 2)");
  EXPECT_FALSE(Listed(June(1, 10, 59)));
  EXPECT_TRUE(Listed(June(1, 11)));

  CountPurchase(offer, June(1, 10), rows);
  EXPECT_TRUE(IsAvailableToPurchase(offer, June(1, 12), rows));
  CountPurchase(offer, June(1, 12), rows);
  EXPECT_FALSE(IsAvailableToPurchase(offer, June(2, 0) - Tick, rows));
  EXPECT_FALSE(IsAvailableToPurchase(offer, June(1, 0) - Tick, rows)) << "the clock was set back";
  EXPECT_TRUE(IsAvailableToPurchase(offer, June(2, 0), rows));
  CountPurchase(offer, June(2, 0), rows);
  EXPECT_EQ(rows.GetProductDailyCount("offer")->PurchaseCount, 1);
}

}  // namespace
}  // namespace Gavelon
