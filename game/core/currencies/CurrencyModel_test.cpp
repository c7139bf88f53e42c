#include "game/core/currencies/CurrencyModel.h"

#include <gtest/gtest.h>

#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencySignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

constexpr GameCall<RewardResponse> ClaimVideo = {.Method = "POST", .Path = "/ads/rewarded"};

class CurrencyModelTest : public testing::Test, public Owner {
 protected:
  CurrencyModelTest() {
    stage.GetService<CurrencyModel>().OnUpdateCache.Listen(*this, [this] { ++updates; });
  }
  std::shared_ptr<const CurrencyAmounts> Get() { return stage.Await(stage.GetService<CurrencyModel>().Get()); }
  int Questions() const { return stage.Http.Count("GET", "/me"); }

  Testing::GameStage stage;
  int updates = 0;
};

TEST_F(CurrencyModelTest, AsksOnceForAllWhoRead) {
  const auto first = stage.GetService<CurrencyModel>().Get(), second = stage.GetService<CurrencyModel>().Get();
  EXPECT_EQ(stage.Await(first), stage.Await(second));
  EXPECT_EQ(first.Result()->SoftCurrency, 1000);
  EXPECT_FALSE(first.Result()->Cities.empty());
  EXPECT_EQ(Questions(), 1);
  EXPECT_EQ(updates, 1);

  stage.GetService<CurrencyModel>().InvalidateCache();
  EXPECT_NE(Get(), first.Result());
  Get();
  EXPECT_EQ(Questions(), 2);
}

TEST_F(CurrencyModelTest, FollowsTheAnswersOfTransactions) {
  const auto before = Get();
  const auto answer = stage.Await(stage.GetService<GameApiClient>().Transact("Video", ClaimVideo));
  const auto after = Get();
  EXPECT_GT(answer->currencies.softCurrency, before->SoftCurrency);
  EXPECT_EQ(after->SoftCurrency, answer->currencies.softCurrency);
  EXPECT_EQ(Questions(), 1);
  EXPECT_EQ(updates, 2);
  ASSERT_EQ(stage.Events.size(), 1u);
  EXPECT_TRUE(stage.Events[0].starts_with("kv_virtual_transaction credit_current=1000 credit_delta="));
  EXPECT_TRUE(stage.Events[0].ends_with(" transaction_source=Video"));
}

TEST_F(CurrencyModelTest, ASlowAnswerDoesNotTakeBackWhatWasWonMeanwhile) {
  stage.Services.Add({.Path = "/me", .Times = 1, .Delay = 2});
  const auto slow = stage.GetService<CurrencyModel>().Get();
  const auto won = stage.Await(stage.GetService<GameApiClient>().Transact("Video", ClaimVideo));
  EXPECT_FALSE(slow.IsFinished());
  EXPECT_EQ(stage.Await(slow)->SoftCurrency, won->currencies.softCurrency);
  EXPECT_EQ(Get()->SoftCurrency, won->currencies.softCurrency);
}

TEST_F(CurrencyModelTest, AnAnswerWithoutBalancesNeitherUpdatesNorStartsALoop) {
  stage.GetService<CurrencyModel>().OnUpdateCache.Listen(*this, [this] { stage.GetService<CurrencyModel>().Get(); });
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = "{}"});
  stage.ExpectLog("Could not parse storage json");
  EXPECT_EQ(Get(), nullptr);
  stage.Pass(5);
  EXPECT_EQ(Questions(), 1);
  EXPECT_EQ(updates, 0);
  EXPECT_EQ(Get()->SoftCurrency, 1000);
}

TEST_F(CurrencyModelTest, KeepsWhatItKnewWhenTheServerIsAway) {
  int failures = 0;
  stage.GetService<CurrencyModel>().OnRequestFailure.Listen(*this, [&] { ++failures; });
  const auto known = Get();
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Services.Add({.Path = "/me", .Status = 404});
  EXPECT_EQ(Get(), known);
  EXPECT_EQ(failures, 1);
}

TEST_F(CurrencyModelTest, FollowsTheTutorialWhileItPlays) {
  int switches = 0;
  stage.GetService<SignalDispatcher>().AddListener<OnCurrencyModelDaoSignal>(*this, [&] { ++switches; });
  stage.GetService<CurrencyModel>().SwitchToOfflineDao();
  EXPECT_EQ(Get()->SoftCurrency, 0);
  stage.GetService<SignalDispatcher>().Dispatch(
      OnCurrencyOfflineSetValuesSignal{{{"softCurrency", 300}, {"energy", 5}, {"energy", 7}, {"gold", 1}}});
  stage.GetService<SignalDispatcher>().Dispatch(OnCurrencyOfflineChangeValueSignal{{"softCurrency", -50}});
  EXPECT_EQ(Get()->SoftCurrency, 250);
  EXPECT_EQ(Get()->Energy, 7);
  EXPECT_EQ(Get()->Cities, std::vector<std::string>{"City01"});
  EXPECT_THROW(stage.GetService<CurrencyModel>().Put(SerializedCurrencies()), std::logic_error);
  EXPECT_EQ(Questions(), 0);

  stage.GetService<CurrencyModel>().SwitchToOnlineDao();
  EXPECT_EQ(Get()->SoftCurrency, 1000);
  EXPECT_EQ(switches, 2);
}

TEST(CurrencyAmounts, TellsWhatHasChanged) {
  const CurrencyAmounts before(SerializedCurrencies{.trophies = 3, .softCurrency = 100});
  const CurrencyAmounts after(SerializedCurrencies{.trophies = 3, .softCurrency = 80, .energy = 1});
  std::string changes;
  for (const BalanceChange& change : after.GetDelta(before))
    changes += Format("{0} {1} {2}\n", change.key, change.current, change.delta);
  EXPECT_EQ(
      changes,
      "softCurrency 80 -20\nhardCurrency 0 0\ntrophies 3 0\nrank 0 0\nstorageSlots 0 0\nstorageSlotsTemporary 0 0\n"
      "haulSlotsTemporary 0 0\ncalculatorPower 0 0\nstopPower 0 0\nenergy 1 1\n");
}

TEST(CurrencyAmounts, ShowsInTheLog) {
  EXPECT_EQ(ToString({.trophies = 1, .softCurrency = 2, .cities = {"a", "b"}, .calculatorPower = 4, .stopPower = 5}),
            "trophies=1 softCurrency=2 hardCurrency=0 storageSlots=0 rank=0 storageSlotsTemporary=0 "
            "haulSlotsTemporary=0 calculatorPower4stopPower=5 energy=0 cities=a,b,");
}

}  // namespace
}  // namespace Gavelon
