#include "framework/services/shop/CreditManager.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "framework/core/persistence/KvObjectSerializer.h"
#include "testing/GameStage.h"

namespace KvKit {
namespace {

using Texts = std::vector<std::string>;

class CreditManagerTest : public testing::Test {
 protected:
  CreditManagerTest() { credits.Initialize(); }

  // The balance of "coins" that the next start finds.
  static double SavedCoins() {
    CreditManager next(Configs);
    next.Initialize();
    return next.GetCreditValue("coins");
  }
  static std::vector<KvCreditConfig> Configs() { return {{.credits = {{"coins", 10}, {"keys", 0}}}}; }

  Testing::GameStage stage;
  CreditManager credits{Configs};
};

TEST_F(CreditManagerTest, SavedBalancesWinOverRemoteDefaultsAndThoseOverTheAssets) {
  EXPECT_EQ(SavedCoins(), 10);
  stage.RemoteValues["DefaultCredits"] = R"({"coins": 50, "stars": 3})";
  EXPECT_EQ(SavedCoins(), 50);

  credits.SetCredits("coins", 7, "Test");
  credits.SetCredits("moons", 1, "Test");
  credits.Shutdown();
  credits.Initialize();
  EXPECT_EQ(credits.GetCreditValue("coins"), 7);
  EXPECT_EQ(credits.CreditKeys(), (Texts{"coins", "keys"}));

  credits.LoadDefaultConfigs();
  EXPECT_EQ(credits.GetCreditValue("coins"), 50);
  credits.LoadAndWriteDatabaseValues();
  EXPECT_EQ(credits.GetCreditValue("coins"), 7);
}

TEST_F(CreditManagerTest, UnreadableValuesCostALogLine) {
  stage.RemoteValues["DefaultCredits"] = R"({"coins": "many"})";
  KvObjectSerializer::SerializeAndSave("_KvCreditManager", Texts{"coins"});
  stage.ExpectLog("The remote value DefaultCredits can't be read");
  stage.ExpectLog("The stored object _KvCreditManager can't be read");
  EXPECT_EQ(SavedCoins(), 10);
}

TEST_F(CreditManagerTest, RefusesInvalidChangesAndKeepsThePairsBeforeThem) {
  EXPECT_THROW(credits.AddCredits("coins", 0, "Test"), std::out_of_range);
  EXPECT_THROW(credits.SetCredits("coins", -1, "Test"), std::out_of_range);
  EXPECT_THROW(credits.SubtractCredits("coins", 11, "Test"), std::logic_error);
  EXPECT_FALSE(credits.ExchangeCredits({{"coins", 11}}, {{"keys", 1}}, "Test"));
  EXPECT_EQ(credits.GetCreditValue("coins"), 10);
  EXPECT_EQ(credits.GetCreditValue("keys"), 0);

  stage.ExpectLog("invalid credit being added (stars)");
  EXPECT_THROW(credits.AddCredits({{"coins", 1}, {"stars", 1}, {"keys", 1}}, "Test"), std::out_of_range);
  EXPECT_EQ(credits.GetCreditValue("coins"), 11);
  EXPECT_EQ(credits.GetCreditValue("keys"), 0);
  EXPECT_FALSE(credits.HasDirtyData());
}

TEST_F(CreditManagerTest, AnExchangeAddsFirstAndIsOneTransaction) {
  Texts changed;
  const Subscription listening = credits.CreditChangedEvent.Listen([&](auto& name) { changed.push_back(name); });
  EXPECT_TRUE(credits.ExchangeCredits({{"coins", 10}}, {{"keys", 1}, {"coins", 2}}, "Booth"));
  EXPECT_EQ(changed, (Texts{"keys", "coins", "coins"}));
  ASSERT_EQ(stage.Events.size(), 3u);
  const std::string transaction = stage.Events[0].substr(0, stage.Events[0].find(" transaction_credit"));
  EXPECT_TRUE(transaction.starts_with("kv_virtual_transaction transaction_id="));
  EXPECT_EQ(stage.Events[2],
            transaction + " transaction_credit=coins credit_current=12 credit_delta=-10 transaction_source=Booth");
}

TEST_F(CreditManagerTest, SavesTenSecondsAfterTheFirstChangeAndOnPause) {
  for (int change = 0; change < 5; ++change) {
    credits.AddCredits("coins", 1, "Test");
    stage.Pass(1.9, 0.1);
  }
  EXPECT_EQ(SavedCoins(), 10);
  stage.Pass(0.7, 0.1);
  EXPECT_EQ(SavedCoins(), 15);

  credits.SubtractCredits("coins", 15, "Test");
  credits.NotifyAppPause();
  EXPECT_EQ(SavedCoins(), 0);
  stage.Pass(11, 1);
  EXPECT_EQ(std::ranges::count_if(stage.Log(), [](auto& line) { return line.contains("Saving credits"); }), 2);
}

}  // namespace
}  // namespace KvKit
