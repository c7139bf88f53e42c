#include "game/core/items/InventoryModel.h"

#include <gtest/gtest.h>

#include "engine/data/Format.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/items/IInventoryModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

struct InventoryTest : testing::Test {
  Testing::GameStage stage;
  IInventoryModel& inventory = stage.GetService<IInventoryModel>();
  SignalDispatcher& signals = stage.GetService<SignalDispatcher>();

  // The items as "id amount+haul state".
  std::string Items() {
    std::string text;
    for (const auto& [id, amount, haul, state] : stage.Await(inventory.GetInventoryItems()))
      text += Format("{0}{1} {2}+{3} {4}", text.empty() ? "" : ", ", id, amount, haul, EnumName(state));
    return text;
  }
  static std::string Response(std::string_view storage) {
    return Format(R"({"currencies": {}, "storage": [{0}]})", storage);
  }
  int Requests() const { return stage.Http.Count("GET", "/me"); }
};

TEST_F(InventoryTest, FollowsTheResponses) {
  EXPECT_EQ(Items(), "");
  signals.Dispatch<InvalidateInventoryItems>();
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = Response(R"(
      {"itemId": "sofa", "quantity": 2, "haulQuantity": 1, "state": "WORN"},
      {"itemId": "sold", "quantity": 0, "state": "NEW"},
      {"itemId": "lamp", "quantity": 1, "state": 1},
      {"itemId": "vase", "quantity": 1, "state": "MINT"})")});
  stage.ExpectLog(R"(Left out "vase" of the inventory: "state" should be)");
  EXPECT_EQ(Items(), "sofa 2+1 WORN, lamp 1+0 OLD");
  EXPECT_EQ(Items(), "sofa 2+1 WORN, lamp 1+0 OLD");
  EXPECT_EQ(Requests(), 2);

  // A response that lists the remaining items saves a request; one with only balances changes nothing.
  signals.Dispatch<InvalidateInventoryItems>();
  signals.Dispatch(
      InventoryAndCurrenciesSignal{JsonDocument(Response(R"({"itemId": "sofa", "quantity": 1, "state": "NEW"})"))});
  signals.Dispatch(InventoryAndCurrenciesSignal{JsonDocument(R"({"currencies": {}})")});
  EXPECT_EQ(Items(), "sofa 1+0 NEW");
  EXPECT_EQ(Requests(), 2);
}

TEST_F(InventoryTest, IsEmptyWhenTheServerListsNoStorage) {
  int failures = 0;
  const Subscription listening = inventory.OnRequestFailure.Listen([&](const auto&) { ++failures; });
  signals.Dispatch(InventoryAndCurrenciesSignal{JsonDocument(Response(R"({"itemId": "lamp", "quantity": 3})"))});
  stage.Services.Add({.Path = "/me", .Times = 2, .Status = 200, .Body = R"({"currencies": {}})"});
  stage.Await(stage.GetService<GameApiClient>().GetProfile());
  EXPECT_EQ(Items(), "lamp 3+0 WORN") << "another model's request leaves fresh items alone";

  signals.Dispatch<InvalidateInventoryItems>();
  EXPECT_EQ(Items(), "");
  EXPECT_EQ(Items(), "");
  EXPECT_EQ(Requests(), 2);
  EXPECT_EQ(failures, 0);
}

TEST_F(InventoryTest, IsEmptyWhileTheServerIsAwayAndRequestsAgain) {
  int failures = 0;
  const Subscription listening = inventory.OnRequestFailure.Listen([&](const auto&) { ++failures; });
  stage.Services.Add({.Path = "/me", .Times = 5, .Status = 500});
  for (int attempt = 1; attempt < 5; ++attempt) stage.ExpectLog("Error on request: retrying.");
  EXPECT_EQ(Items(), "");
  EXPECT_EQ(failures, 1);
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = Response(R"({"itemId": "lamp", "quantity": 3})")});
  EXPECT_EQ(Items(), "lamp 3+0 WORN");
}

}  // namespace
}  // namespace Gavelon
