// The counter and the wheel against the local services, over the lobby.

#include <gtest/gtest.h>

#include "framework/core/persistence/SQLDatabase.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/pawnshop/counter/screens/PawnShopLobbyUI.h"
#include "game/pawnshop/shop/PawnShopModel.h"
#include "game/pawnshop/shop/PawnShopTimersDAO.h"
#include "testing/GameStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"

namespace Gavelon {
namespace {

class PawnShopVisit : public testing::Test {
 protected:
  PawnShopVisit() {
    stage.LoadConfiguration();
    stage.ChangePlayer([](auto& player) {
      auto& balances = player.currencies;
      balances.softCurrency = 1000;
      balances.hardCurrency = 10;
      balances.storageSlots = 5;
      balances.energy = 5;
      balances.rank = 2;
      balances.trophies = 98;  // two less than the next rank needs
      player.pawned = {Stack("first", -60, 125), Stack("second", 400, 90), Stack("third", 900, 100)};
    });
    stage.Await(stage.GetService<PawnShopModel>().Init());
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); });
    System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopController);
    System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopLobby);
    stage.PassUntil([&] { return stage.Find("Customer") != nullptr; });
    stage.Pass(1);
  }

  // Its list price is 100.
  static LocalServices::PawnedStack Stack(const char* id, double seconds, int offer) {
    return {.id = id,
            .itemId = "item102",
            .quantity = 5,
            .state = "WORN",
            .slotType = "permanent",
            .ends = System<Clock>().UtcNow() + TimeSpan::FromSeconds(seconds),
            .customerId = "customer02",
            .offer = offer};
  }
  void Choose(const char* button) {
    stage.Tap("Customer");
    stage.Pass(0.6);
    stage.Tap(button);
  }
  std::vector<std::string> StoredTimers() {
    std::vector<std::string> ids;
    for (const auto& row : stage.GetService<SQLDatabase>().GetTable<PawnShopTimersDAO>()) ids.push_back(row.TimerId);
    return ids;
  }

  Testing::GameStage stage;
};

TEST_F(PawnShopVisit, ASalePaysOnceAndItsNewRankIsCelebratedOverTheShop) {
  stage.Services.Add({.Path = "/pawnshop/first/actions/claim", .Drop = true});
  stage.AllowLog("The connection was dropped");
  EXPECT_EQ(StoredTimers().size(), 3);
  Choose("Accept");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::MilestoneAchievedPopUp); }, 30);
  EXPECT_TRUE(System<Scenes>().IsLoaded(SceneNameConstants::PawnShopLobby));
  EXPECT_EQ(StoredTimers().size(), 2);
  const LocalServices::Player player = stage.StoredPlayer();
  EXPECT_EQ(player.pawned.size(), 2);
  EXPECT_EQ(player.currencies.energy, 6);
  EXPECT_EQ(player.currencies.rank, 3);
}

TEST_F(PawnShopVisit, AVideoBringsTheNextCustomerFiveMinutesSooner) {
  Vendors::ScriptedAdNetwork::Current().Script = {.RewardAt = 0.1};
  const TimeSpan before = stage.StoredPlayer().pawned[1].ends - System<Clock>().UtcNow();
  EXPECT_TRUE(stage.TextOf("Clock").starts_with("06 : 3")) << before.ToText();
  stage.Tap("Hurry");
  stage.PassUntilShown("Here they come!");
  stage.Tap("Ok");
  stage.Pass(1);
  EXPECT_TRUE(stage.TextOf("Clock").starts_with("01 : 3"));
  EXPECT_EQ(System<Scenes>().FindAll<PawnShopCustomerUI>().size(), 1);

  stage.Pass(100, 0.1);
  EXPECT_EQ(System<Scenes>().FindAll<PawnShopCustomerUI>().size(), 2) << "the countdown has ended";
  Choose("Refuse");
  stage.Pass(4);
  EXPECT_EQ(System<Scenes>().FindAll<PawnShopCustomerUI>().size(), 1);
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, 1000);
}

TEST_F(PawnShopVisit, ASecondTapOnADecisionDecidesNothingElse) {
  const auto tapTwice = [&](const char* button, float place, double pause) {
    stage.Pass(1);
    stage.Tap("Customer");
    stage.Pass(1);
    const Rect bounds = stage.Find(button)->ScreenBounds();
    for (int tap = 0; tap < 2; ++tap) {
      stage.TapAt({bounds.x + place * bounds.width, bounds.Center().y});
      stage.Pass(pause);
    }
    stage.Pass(1);
  };
  tapTwice("Refuse", 0.5f, 0.5);
  EXPECT_FALSE(stage.Find("Ad")) << "the video that hurries the next customer";

  stage.Pass(400, 0.1);
  const int energy = stage.StoredPlayer().currencies.energy;
  tapTwice("Haggle", 0.1f, 0.2);
  EXPECT_EQ(stage.StoredPlayer().currencies.energy, energy) << "the wheel's panel slides past with its buttons";
}

TEST_F(PawnShopVisit, AVideoCountsAlsoWhenTheCounterClosesMeanwhile) {
  Vendors::ScriptedAdNetwork::Current().Script = {.RewardAt = 1};
  stage.Tap("Hurry");
  stage.Pass(0.2);
  stage.Open(SceneNameConstants::Lobby);
  stage.Pass(4);
  EXPECT_EQ(stage.Http.Count("POST", "/pawnshop/actions/reduce-timer"), 1);
}

TEST_F(PawnShopVisit, TheWheelCostsEnergyThenGemsAndTheBackKeySells) {
  Choose("Haggle");
  stage.Pass(0.6);
  EXPECT_EQ(stage.TextOf("Spin/Line"), "5");
  stage.Tap("Spin");
  stage.PassUntil([&] { return stage.CanTap("SpinHc"); }, 12);
  EXPECT_EQ(stage.StoredPlayer().currencies.energy, 0);
  EXPECT_EQ(stage.TextOf("SpinHc/Line"), "4");
  stage.Tap("SpinHc");
  stage.Pass(8);
  const int offer = stage.StoredPlayer().pawned[0].offer;
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 6);
  EXPECT_EQ(stage.TextOf("Accept/Line"), "$" + std::to_string(offer));
  stage.PressBack();
  stage.Pass(4);
  EXPECT_EQ(stage.StoredPlayer().pawned.size(), 2);
  EXPECT_GE(stage.StoredPlayer().currencies.softCurrency, 1000 + offer);
}

TEST_F(PawnShopVisit, ASpinThatIsRepeatedBeforeItsResponseIsPaidOnce) {
  auto& shop = stage.GetService<PawnShopModel>();
  const auto spin = shop.RenewOfferV2("first");
  EXPECT_TRUE(stage.Await(shop.RenewOfferV2("first")));
  EXPECT_EQ(stage.StoredPlayer().currencies.energy, 0);
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 10) << "the price of a second spin";
}

TEST_F(PawnShopVisit, AfterLeavingASpinThePlayerDecidesOnTheNewOffer) {
  const auto canDecide = [&] {
    int buttons = 0;
    for (const char* button : {"Refuse", "Haggle", "Accept"}) buttons += stage.Find(button)->IsInteractable();
    return buttons;
  };
  for (const auto& [spin, delay] : {std::pair("Spin", 5.0), std::pair("SpinHc", 20.0)}) {  // the wheel turns, or waits
    SCOPED_TRACE(spin);
    stage.Services.Add({.Path = "/renewOffer", .Delay = delay});
    Choose("Haggle");
    stage.Pass(0.6);
    stage.Tap(spin);
    stage.Pass(10.2);
    delay > 10 ? stage.PressBack() : stage.Tap("Panel/Close");
    stage.Pass(0.8);
    EXPECT_EQ(canDecide(), delay > 10 ? 0 : 3);
    stage.PressBack();  // the tablet goes, and the same customer is asked again
    stage.Pass(0.6);
    stage.Tap("Customer");
    stage.Pass(0.6);
    EXPECT_EQ(canDecide(), delay > 10 ? 0 : 3);
    stage.PassUntil([&] { return canDecide() == 3; }, 20);
    stage.Pass(0.5);
    const int offer = stage.StoredPlayer().pawned[0].offer;
    EXPECT_EQ(stage.TextOf("Item/Profit"), Format("{0:+#;-#;0}%", offer - 100));
    EXPECT_TRUE(stage.TextOf("Speech").contains("$" + std::to_string(offer)));
    stage.PressBack();
    stage.Pass(0.6);
  }
  EXPECT_EQ(stage.TextOf("Energy/Amount"), "0");
  EXPECT_EQ(stage.TextOf("HardCurrency"), "6");
}

TEST_F(PawnShopVisit, TheTopBarShowsThePriceOfASpinAlsoAfterThePlayerHasLeftTheShop) {
  stage.Services.Add({.Path = "/renewOffer", .Delay = 15});
  Choose("Haggle");
  stage.Pass(0.6);
  stage.Tap("Spin");
  stage.Pass(10.2);
  stage.PressBack();
  stage.Pass(0.8);
  stage.Await(System<Scenes>().Unload(SceneNameConstants::PawnShopLobby));
  stage.Pass(6);
  EXPECT_EQ(stage.TextOf("Energy/Amount"), "0");
}

}  // namespace
}  // namespace Gavelon
