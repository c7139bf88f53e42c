#include "game/store/StoreSections.h"

#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "game/store/OfferAnalytics.h"
#include "game/store/RewardOdds.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

const RewardConfig Coins{"softCurrency", "currency", 100};
const DateTime Now(2027, 1, 1, 12, 0, 0, DateTimeKind::Utc);

StoreItemConfig Offer(std::string id, std::string type, DateTime end = DateTime::Maximum()) {
  StoreItemConfig offer;
  offer.Id = std::move(id);
  offer.Type = std::move(type);
  offer.EndDate = end;
  offer.Rewards = {Coins};
  return offer;
}

class StoreSectionsTest : public testing::Test {
 protected:
  StoreSectionsTest() { SetLocalOffset(TimeSpan::FromHours(-5)); }
  ~StoreSectionsTest() override { SetLocalOffset({}); }
};

TEST_F(StoreSectionsTest, FollowTheOrderOfThePageAndLeaveOutWhatItDoesNotSell) {
  StoreItemConfig empty = Offer("empty", "bundle");
  empty.Rewards.clear();
  std::string page;
  for (const StoreSection& section :
       SectionsOf({Offer("c1", "scpack"), Offer("d1", "daily"), Offer("b1", "bundle"), Offer("video", "lobby"),
                   Offer("d2", "daily"), Offer("b2", "bundle"), empty, Offer("h1", "charBundle")})) {
    for (const StoreItemConfig& offer : section.Offers) page += offer.Id + " ";
    page += "| ";
  }
  EXPECT_EQ(page, "b1 | b2 | h1 | d1 d2 | c1 | ");
}

TEST_F(StoreSectionsTest, ThePageIsBuiltAnewWhenAnOfferEndsOrAtLocalMidnight) {
  const auto in = [](double seconds) { return Now + TimeSpan::FromSeconds(seconds); };
  const DateTime midnight = in(17 * 3600);
  EXPECT_EQ(NextRebuildOf({}, Now), midnight);
  EXPECT_EQ(NextRebuildOf({Offer("a", "bundle", in(100'000)), Offer("b", "other", in(-5))}, Now), midnight);
  EXPECT_EQ(NextRebuildOf({Offer("a", "bundle", in(600)), Offer("b", "bundle", in(90))}, Now), in(90));

  const auto endOf = [](std::vector<StoreItemConfig> offers) { return SectionsOf(offers).front().End(Now); };
  EXPECT_EQ(endOf({Offer("a", "daily")}), midnight);
  EXPECT_EQ(endOf({Offer("a", "other")}), DateTime::Maximum());
  EXPECT_EQ(endOf({Offer("a", "other", in(60)), Offer("b", "other")}), in(60));
}

TEST(RewardOdds, AreSharesOfAllThatTheChestsCanGive) {
  GachaRepository chests;
  GachaQualityRepository tables;
  const auto addTable = [&](const char* id, std::vector<std::pair<RewardConfig, float>> rewards) {
    GachaQualityConfig table{.id = id, .rewards = {}};
    for (const auto& [reward, probability] : rewards) table.rewards.push_back({reward, probability});
    tables.AddConfig(table);
  };
  addTable("coins", {{Coins, 0.2f}, {Coins, 0.3f}});
  addTable("items", {{{"item101", "item", 1}, 0.5f}});
  addTable("nothing", {{Coins, 0}});
  const auto addChest = [&](const char* id, std::vector<std::string> qualities) {
    GachaChestConfig chest;
    chest.id = id;
    chest.rewardQualityId = std::move(qualities);
    chests.AddConfig(chest);
  };
  addChest("full", {"coins", "unknown", "items"});
  addChest("empty", {"nothing"});

  StoreItemConfig offer = Offer("bundle", "bundle");
  const auto odds = [&](const char* chest) {
    offer.Rewards = {Coins, {chest, "gacha", 1}};
    std::string text;
    for (const RewardOdds& each : OddsOf(offer, chests, tables))
      text += Format("{0} {1:F1}% ", each.Reward.rewardId, each.Percent);
    return text;
  };
  EXPECT_EQ(odds("full"), "softCurrency 50.0% item101 50.0% ");
  EXPECT_EQ(odds("empty"), "softCurrency 0.0% ");
}

TEST(OfferAnalytics, NamesAnOfferByTheLastPartOfItsProductId) {
  Testing::GameStage stage;
  LogOfferView(Offer("maker.game.coins", "daily"), Now + TimeSpan::FromSeconds(90.9), Now);
  LogOfferView(Offer("starter", "bundle"), DateTime::Maximum(), Now);
  ASSERT_EQ(stage.Events.size(), 2U);
  EXPECT_TRUE(stage.Events[0].contains("offer_id=daily-coins ") && stage.Events[0].ends_with("ends_in=90"));
  EXPECT_TRUE(stage.Events[1].contains("offer_id=starter ") && stage.Events[1].ends_with("ends_in="));
}

}  // namespace
}  // namespace Gavelon
