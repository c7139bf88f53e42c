#include <gtest/gtest.h>

#include "engine/ui/Label.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/pawnshop/directsale/DirectSaleModel.h"
#include "game/progression/gacha/GachaController.h"
#include "testing/GameStage.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

// Plays the pawn shop by taps, from the lobby on, against the local services.
class PawnShopJourney : public testing::Test {
 protected:
  PawnShopJourney() {
    stage.PlayToLobby();
    stage.Credit("trophies", 79);  // the next one brings the next level
    stage.ChangePlayer([](auto& player) {
      player.chests.clear();
      player.storage = {{.itemId = "item101", .quantity = 7, .state = "WORN"}};
    });
    stage.GetService<GachaController>().MarkGachaIntroSeen();
    stage.Restart();
    stage.PlayToLobby();
    OpenShop();
  }

  void OpenShop() {
    stage.Pass(3);
    stage.Tap("Tabs/PawnShop");
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::PawnShopLobby); });
    stage.Pass(1);
  }
  // Puts the first stack of the picker on a shelf.
  void Stock(const std::string& slot) {
    stage.Tap("Buttons/Shelves");
    stage.Pass(1);
    stage.Tap(slot);
    stage.Pass(1);
    stage.Tap("Item 0");
    stage.Tap("Sell");
    stage.Pass(2);
    stage.PressBack();
    stage.Pass(1);
  }
  void PassUntilCustomer() {
    stage.PassUntil([&] { return stage.Find("Customer") != nullptr; }, 200);
    stage.Pass(1);
  }
  // The app store reports the payment when nobody waits for it any more.
  void PayForQuickSale() {
    stage.GetService<SQLDatabase>().InsertData(
        AgreedDirectSale{GameApiClient::SignedInUser(), ToJson(std::vector<ItemMove>{{"item101", 2, "WORN"}})});
    Vendors::ScriptedBilling::Current().PayUnasked("pawnshop-sell-items");
  }
  int CoinsInTopBar() { return std::stoi(stage.Get<Label>("SoftCurrency/Amount").Text()); }

  Testing::GameStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(PawnShopJourney, AStackIsSoldForItsOfferAndRaisesTheLevel) {
  const int coins = CoinsInTopBar();
  Stock("Slot 0");
  PassUntilCustomer();
  const int offer = stage.StoredPlayer().pawned.front().offer;
  stage.Tap("Customer");
  stage.Pass(1);
  stage.Tap("Accept");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::MilestoneAchievedPopUp); }, 20);
  EXPECT_TRUE(System<Scenes>().IsLoaded(SceneNameConstants::PawnShopLobby)) << "the level-up lies over the shop";
  EXPECT_EQ(CoinsInTopBar(), stage.StoredPlayer().currencies.softCurrency);
  EXPECT_GE(CoinsInTopBar(), coins + offer);
}

TEST_F(PawnShopJourney, TheTrophyBarWaitsForTheTrophiesOfASaleThatThePlayerHasLeft) {
  const auto shownTrophies = [&] { return stage.Get<Label>("TrophyBar/Trophies").Text(); };
  const std::string before = shownTrophies();
  Stock("Slot 0");
  PassUntilCustomer();
  const int trophies = stage.StoredPlayer().currencies.trophies;
  stage.Tap("Customer");
  stage.Pass(1);
  stage.Tap("Accept");
  stage.PassUntil([&] { return stage.StoredPlayer().currencies.trophies > trophies; });
  stage.Pass(0.3);
  stage.Tap("Tabs/Home");
  stage.Pass(0.5);
  EXPECT_EQ(shownTrophies(), before);
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::MilestoneAchievedPopUp); }, 20);
}

TEST_F(PawnShopJourney, TheTrophiesOfASaleThatALoadingOvertakesCountOnce) {
  Stock("Slot 0");
  PassUntilCustomer();
  stage.Services.Add({.Path = "/claim", .Delay = 25});
  stage.Tap("Customer");
  stage.Pass(1);
  stage.Tap("Accept");
  stage.Pass(1);
  stage.GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
  stage.Pass(20);
  EXPECT_TRUE(System<Scenes>().IsLoaded(SceneNameConstants::Lobby));
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::MilestoneAchievedPopUp));
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::MilestoneAchievedPopUp); }, 20);
}

TEST_F(PawnShopJourney, ALateQuickSaleShowsItsLevelInTheLobby) {
  stage.Tap("Tabs/Home");
  stage.Pass(1);
  PayForQuickSale();
  stage.PassUntil([&] { return stage.CanTap("PopupStoreSuccess/Ok"); });
  stage.Tap("PopupStoreSuccess/Ok");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::MilestoneAchievedPopUp); }, 20);
}

TEST_F(PawnShopJourney, ALateQuickSaleClosesThePickerThatListsItsItems) {
  for (const char* widget : {"Buttons/Shelves", "Slot 0"}) {
    stage.Tap(widget);
    stage.Pass(1);
  }
  EXPECT_TRUE(stage.Find("Item 0"));
  PayForQuickSale();
  stage.PassUntil([&] { return stage.CanTap("PopupStoreSuccess/Ok"); });
  stage.Pass(1);
  EXPECT_FALSE(stage.Find("Item 0"));
}

TEST_F(PawnShopJourney, AShopThatLosesItsServerIsOpenedAgain) {
  stage.Services.Add({.Path = "/pawnshop", .Times = 5, .Status = 503});
  stage.AllowLog("503");
  Stock("Slot 0");
  stage.PassUntilShown("Cod.0001:PawnShopScreenFail - ", 60);
  stage.Tap("Ok");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::PawnShopLobby); }, 60);
  PassUntilCustomer();
}

TEST_F(PawnShopJourney, AShopThatStaysOutOfReachLeavesThePlayerInTheLobby) {
  stage.Services.Add({.Path = "/pawnshop", .Times = LocalServices::Trouble::Always, .Status = 503});
  stage.AllowLog("503");
  Stock("Slot 0");
  for (int closing = 0; closing < 2; ++closing) {
    stage.PassUntilShown("Cod.0001:PawnShopScreenFail - ", 60);
    stage.Tap("Ok");
    stage.Pass(1);
  }
  stage.PassUntil([&] { return stage.CanTap("Play"); }, 60);
  stage.Pass(1);
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PawnShopLobby));
}

}  // namespace
}  // namespace Gavelon
