#include "game/store/screens/StoreUI.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/WidgetTree.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/ads/IAdsService.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/store/StoreController.h"
#include "testing/ChestReveal.h"
#include "testing/GameStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

using Vendors::ScriptedBilling;
using Outcome = ScriptedBilling::Outcome;

// A player of rank 2 who has finished the tutorial, on a Friday morning.
class StoreScreen : public testing::Test {
 protected:
  StoreScreen() {
    SetLocalOffset(TimeSpan::FromHours(-5));
    System<Clock>().SetUtcNow(DateTime(2027, 1, 1, 13));
    Become(2, 1000, 100);
    Play();
  }
  ~StoreScreen() override { SetLocalOffset({}); }

  void Play() {
    OpenLobby();
    PassUntilUnlocked();
  }
  void OpenLobby() {
    stage.LoadConfiguration();
    // The content may have more bundles, which would take the place of what a test looks at.
    for (const StoreItemConfig* offer : stage.GetService<StoreRepository>().GetAllConfigs())
      if (offer->Type == StoreTypes::BUNDLE && offer->Id != "bundle-starter" && offer->Id != "bundle-weekend")
        const_cast<StoreItemConfig*>(offer)->Active = false;
    stage.PassUntil([] { return KvShop::Shop().IsInitialized(); });
    AdLoader::RequestAds();
    stage.Await(stage.GetService<StoreController>().SendPendingDeliveries());
    stage.Open(SceneNameConstants::Lobby);
  }
  // The lobby first presents what is new.
  void PassUntilUnlocked() {
    stage.PassUntil([&] { return stage.Find("Store") && stage.Find("Store")->IsInteractable(); }, 60);
    stage.Pass(1);
  }
  void Become(int rank, int coins, int gems) {
    stage.ChangePlayer([=](auto& player) {
      player.currencies.rank = rank;
      player.currencies.softCurrency = coins;
      player.currencies.hardCurrency = gems;
    });
    stage.GetService<CurrencyModel>().InvalidateCache();
  }
  void OpenStore() {
    stage.Tap("Store");
    stage.PassUntil([&] { return stage.Find("Sections"); });
    stage.Pass(0.5);
  }
  void CloseStore() {
    stage.PressBack();
    stage.Pass(0.5);
  }
  int CountEvents(std::string_view start) const {
    return std::ranges::count_if(stage.Events, [&](const std::string& event) { return event.starts_with(start); });
  }
  static bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }
  static ScriptedBilling& AppStore() { return ScriptedBilling::Current(); }
  bool CanBuy(const char* offer) const { return stage.Find(std::string(offer) + "/Buy")->LooksInteractable(); }
  void Dismiss(std::string_view text) {
    stage.PassUntilShown(text, 70);
    stage.Pass(0.5);
    stage.PressBack();
    stage.Pass(1);
  }

  Testing::GameStage stage;
};

TEST_F(StoreScreen, ListsTheSectionsOfTheDayAndReportsEachOffer) {
  OpenStore();
  EXPECT_EQ(CountEvents("screen_store"), 1);
  for (const char* text : {"First Shelf Bundle", "-50%", "$1.99", "$2000", "180"}) EXPECT_TRUE(stage.Has(text)) << text;
  std::vector<StoreItemUI*> items;
  stage.Find("Sections")->GetObject().CollectInChildren(items);
  EXPECT_EQ(CountEvents("virtual_offer"), items.size());
  for (const char* type : {"bundle", "daily", "hcpack", "scpack"})
    EXPECT_TRUE(std::ranges::any_of(items, [&](auto* item) { return item->ItemConfig.Type == type; })) << type;
}

TEST_F(StoreScreen, PicturesFollowTheAmountAndTheOffersAsset) {
  const auto offer = [&](const char* id) -> StoreItemConfig& {
    return const_cast<StoreItemConfig&>(*stage.GetService<StoreRepository>().GetConfig(id));
  };
  offer("bundle-starter").Rewards = {
      {"softCurrency", "currency", 5000}, {"hardCurrency", "currency", 5001}, {"char2", "characterToken", 5}};
  offer("daily-blindbag").Asset = "storelegend";
  OpenStore();
  EXPECT_EQ(stage.Get<Image>("currency softCurrency/Picture").Style.picture->Key, "Store/Textures/scpack3");
  EXPECT_EQ(stage.Get<Image>("currency hardCurrency/Picture").Style.picture->Key, "Store/Textures/hcpack5");
  EXPECT_EQ(stage.TextOf("characterToken char2/Name"), "Gus Grumbold");
  EXPECT_EQ(stage.Get<Image>("daily-blindbag/Picture").Style.picture->Key, "Gacha/UI/storelegend_icon");
}

TEST_F(StoreScreen, ShowsABundlesPriceInGems) {
  Become(5, 0, 0);
  OpenStore();
  EXPECT_EQ(stage.TextOf("bundle-weekend/Buy"), "120");
}

TEST_F(StoreScreen, AnInfoButtonListsTheOddsOfABundlesChest) {
  OpenStore();
  stage.Tap("bundle-starter/Info");
  stage.PassUntilShown("Rewards inside: 3.");
  stage.Pass(0.5);
  EXPECT_TRUE(stage.Has("16.7%")) << "half of one of three tables";
  EXPECT_TRUE(stage.Has("250"));
  stage.PressBack();
  stage.Pass(1);
  EXPECT_TRUE(stage.Find("Sections"));
}

TEST_F(StoreScreen, ABoughtPackIsShownAndCountedUp) {
  OpenStore();
  stage.Services.Add({.Path = "/purchases", .Delay = 1});
  stage.Tap("coins1/Buy");
  stage.Get<Button>("coins2/Buy").Click();  // a second finger
  stage.PressBack();
  Dismiss("It's yours");
  EXPECT_TRUE(stage.Find("Sections")) << "the back key belongs to the popup";
  EXPECT_EQ(stage.TextOf("Hud/SoftCurrency"), "2000");
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 90);

  stage.Tap("coins4/Buy");
  Dismiss("You don't have enough");
  CloseStore();
  EXPECT_FALSE(stage.Find("Sections"));
}

TEST_F(StoreScreen, ASilentServerKeepsNobodyInTheStore) {
  OpenStore();
  stage.Services.Add({.Path = "/purchases", .Delay = 20});
  stage.Tap("coins1/Buy");
  stage.Pass(11);
  CloseStore();
  EXPECT_FALSE(stage.Find("Sections"));
  Dismiss("It's yours");
}

TEST_F(StoreScreen, AnOfferBeyondItsDailyLimitIsDimmedAlsoAfterARestart) {
  OpenStore();
  auto& ads = Vendors::ScriptedAdNetwork::Current();
  ads.Script = Vendors::AdScript{};
  stage.Tap("daily-coins/Buy");
  Dismiss("has to play to the end");
  ads.Script = Vendors::AdScript{.RewardAt = 0.1};
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(CanBuy("daily-coins"));
    stage.Tap("daily-coins/Buy");
    Dismiss("It's yours");
  }
  EXPECT_FALSE(CanBuy("daily-coins"));
  EXPECT_EQ(stage.TextOf("daily-coins/Buy"), "Bought today");
  EXPECT_TRUE(CanBuy("daily-gems"));
  const DateTime now = System<Clock>().UtcNow();
  stage.Restart();
  System<Clock>().SetUtcNow(now);
  Play();
  OpenStore();
  EXPECT_FALSE(CanBuy("daily-coins"));
  System<Clock>().Sleep(TimeSpan::FromDays(1) - System<Clock>().UtcNow().TimeOfDay());
  stage.Pass(0.1);
  EXPECT_TRUE(CanBuy("daily-coins")) << "after midnight UTC, on the same page";
  EXPECT_EQ(stage.TextOf("daily-coins/Buy"), "Watch");
}

TEST_F(StoreScreen, ABundlesChestIsRevealedInPlaceOfASuccessPopup) {
  OpenStore();
  AppStore().NextOutcome = Outcome::Cancel;
  stage.Tap("bundle-starter/Buy");
  Dismiss("The app store didn't complete");

  AppStore().NextOutcome = Outcome::Pay;
  stage.ChangePlayer([](auto& player) { player.chests["storelarge"] = 1; });  // the lobby opens it
  stage.Tap("bundle-starter/Buy");
  Testing::TapThroughReveal(stage);
  EXPECT_FALSE(IsOpen(SceneNameConstants::PopupStoreSuccess));
  EXPECT_FALSE(CanBuy("bundle-starter")) << "once a day";
  EXPECT_EQ(stage.StoredPlayer().chests["storelarge"], 1);

  stage.Services.Add({.Path = "/gacha", .Times = 9, .Status = 400});
  stage.AllowLog("HTTP status 400");
  for (const char* offer : {"daily-blindbag/Buy", "coins1/Buy"}) {
    stage.Tap(offer);
    Dismiss("It's yours");
  }
}

TEST_F(StoreScreen, ALatePaymentCountsForTheDaysLimitOfTheOpenStore) {
  OpenStore();
  EXPECT_TRUE(CanBuy("bundle-starter"));
  AppStore().PayUnasked("bundle-starter");
  stage.PassUntil([&] { return !CanBuy("bundle-starter"); });
}

TEST_F(StoreScreen, ASecondTapOnOkBuysNothing) {
  OpenStore();
  stage.Tap("coins1/Buy");
  stage.PassUntilShown("It's yours");
  stage.Pass(0.5);
  const Vector2 ok = stage.Find("PopupStoreSuccess/Ok")->ScreenBounds().Center();
  auto& offers = stage.Get<ScrollView>("Offers");
  offers.SetOffset(offers.Offset() + ok.y - stage.Find("coins2/Buy")->ScreenBounds().Center().y);
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  for (int tap = 0; tap < 2; ++tap) {
    stage.TapAt(ok);
    stage.Pass(0.6);
  }
  EXPECT_EQ(TopmostAt(ok), stage.Find("coins2/Buy"));
  stage.Pass(2);
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, coins);
}

TEST_F(StoreScreen, ASilentChestServiceDoesNotHoldUpTheStore) {
  OpenStore();
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/gacha", .Times = LocalServices::Trouble::Always, .Delay = 1000});
  stage.Tap("bundle-starter/Buy");
  stage.PassUntilShown("It's yours", 5);
}

TEST_F(StoreScreen, AChestThatOpensLateIsNotRevealedOverAMatch) {
  System<Scenes>().Register("Match", [](Object&) {});
  AppStore().NextOutcome = Outcome::Pay;
  OpenStore();
  stage.Services.Add({.Path = "/actions/open", .Delay = 5});
  stage.Tap("bundle-starter/Buy");
  stage.Pass(2);
  stage.Open("Match");
  stage.Pass(5);
  EXPECT_FALSE(IsOpen(SceneNameConstants::GachaOpen));
}

TEST_F(StoreScreen, ABidderLeavesTheStoreAsSoonAsSheIsSold) {
  Become(3, 1000, 100);
  OpenStore();
  AppStore().NextOutcome = Outcome::Pay;
  stage.Get<ScrollView>("Offers").Show(stage.Get<Widget>("hero-char6"));
  stage.Services.Add({.Path = "/characters", .Times = LocalServices::Trouble::Always, .Delay = 9});
  stage.Tap("hero-char6/Buy");
  Dismiss("It's yours");
  EXPECT_FALSE(stage.Find("hero-char6"));
  EXPECT_TRUE(stage.Find("bundle-starter"));
  EXPECT_EQ(stage.StoredPlayer().characters["char6"].level, 1);
}

TEST_F(StoreScreen, ABidderWhoIsPaidForLateLeavesTheOpenStore) {
  Become(3, 1000, 100);
  OpenStore();
  EXPECT_TRUE(stage.Find("hero-char6"));
  AppStore().PayUnasked("hero-char6");
  Dismiss("It's yours");
  EXPECT_FALSE(stage.Find("hero-char6"));
}

TEST_F(StoreScreen, APaymentThatComesLateIsShownAsAFailureAndThenAsASuccess) {
  OpenStore();
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 70;
  stage.ExpectLog("lock purchase timeout");
  stage.Tap("gems1/Buy");
  Dismiss("The app store didn't complete");
  Dismiss("It's yours");
  EXPECT_EQ(stage.TextOf("Hud/HardCurrency"), "150");
  EXPECT_FALSE(IsOpen(SceneNameConstants::PopupStoreSuccess)) << "once";
}

TEST_F(StoreScreen, GoodsThatWereDeliveredWhileTheGameWasLoadingAreShownInTheLobby) {
  OpenStore();
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/purchases", .Status = 400});
  stage.ExpectLog("[StoreModel] StatusCode=400");
  stage.Tap("gems1/Buy");
  Dismiss("the game keeps trying by itself");
  stage.Restart();
  OpenLobby();
  Dismiss("It's yours");
  PassUntilUnlocked();
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 150);
}

TEST_F(StoreScreen, ABundleThatIsPaidForInTheOpenLobbyHasItsChestRevealedThere) {
  AppStore().PayUnasked("bundle-starter");
  Dismiss("It's yours");
  Testing::TapThroughReveal(stage);
  PassUntilUnlocked();
  EXPECT_EQ(stage.StoredPlayer().chests["storesmall"], 0);
}

TEST_F(StoreScreen, AChestThatCannotBeOpenedKeepsNoOtherClosed) {
  stage.ChangePlayer([](auto& player) { player.chests = {{"storelarge", 1}, {"storesmall", 1}}; });
  stage.Services.Add(
      {.Path = "/gacha/storelarge/actions/open", .Times = LocalServices::Trouble::Always, .Status = 500});
  stage.AllowLog("HTTP status 500");
  stage.Restart();
  OpenLobby();
  Testing::TapThroughReveal(stage);
  EXPECT_EQ(stage.StoredPlayer().chests["storesmall"], 0);
  PassUntilUnlocked();
}

TEST_F(StoreScreen, ShowsPricesThatComeLate) {
  stage.Restart();
  AppStore().IsReachable = false;
  stage.LoadConfiguration();
  stage.Open(SceneNameConstants::Lobby);
  PassUntilUnlocked();
  OpenStore();
  EXPECT_NE(stage.TextOf("bundle-starter/Buy"), "$1.99");
  AppStore().IsReachable = true;
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("bundle-starter/Buy"), "$1.99");
}

TEST_F(StoreScreen, LateGoodsAreShownBeforeTheTutorialGoesOn) {
  const auto isGuided = [] { return LobbyController::GetInstance()->onboardingController->IsOnboarding(); };
  Become(8, 1000, 100);
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, false);
  OnboardingDAO().SetCurrentStep(OnboardingSteps::Finished);
  AppStore().PayUnasked("gems1");
  stage.Restart();
  OpenLobby();
  stage.PassUntilShown("It's yours", 60);
  EXPECT_FALSE(isGuided());
  Dismiss("It's yours");
  stage.PassUntil(isGuided);

  AppStore().PayUnasked("gems1");
  stage.Pass(3);
  EXPECT_FALSE(stage.Has("It's yours")) << "the guide would cover it";
}

TEST_F(StoreScreen, RebuildsWhenAnOfferEndsAndAtLocalMidnight) {
  const auto skip = [&](TimeSpan time) {
    System<Clock>().Sleep(time);
    stage.Pass(1);
  };
  OpenStore();
  EXPECT_EQ(stage.TextOf("Sign bundle/TimeLeft"), "2d 23h 59m");
  EXPECT_TRUE(stage.Find("daily-char10"));
  const int offers = CountEvents("virtual_offer");
  skip(TimeSpan::FromHours(15.9));
  EXPECT_EQ(CountEvents("virtual_offer"), offers);
  skip(TimeSpan::FromHours(0.2));
  EXPECT_EQ(CountEvents("virtual_offer"), 2 * offers) << "one rebuild";
  EXPECT_FALSE(stage.Find("daily-char10")) << "it is Saturday";
  EXPECT_TRUE(stage.Find("bundle-starter"));
  skip(TimeSpan::FromHours(24));
  skip(TimeSpan::FromHours(24));
  skip(TimeSpan::FromHours(8));
  EXPECT_FALSE(stage.Find("bundle-starter"));
}

TEST_F(StoreScreen, TheTabsBadgeGoesWhenEveryNewOfferHasBeenInSightForASecond) {
  const auto hasBadge = [&] { return stage.Find("Store/NewOffer") != nullptr; };
  EXPECT_TRUE(hasBadge());
  Become(8, 0, 0);  // several bundles
  OpenStore();
  const auto scroll = [&](double pause) {
    ScrollView& page = stage.Get<ScrollView>("Offers");
    for (page.ScrollToStart(); page.Offset() < page.MaxOffset(); page.SetOffset(page.Offset() + 600)) stage.Pass(pause);
  };
  scroll(0.3);
  EXPECT_TRUE(hasBadge()) << "they were scrolled past";
  scroll(1.2);
  EXPECT_FALSE(hasBadge());
  const auto seenAgain = stage.GetService<SignalDispatcher>().AddListener<OnProductOfferViewSignal>([] { FAIL(); });
  stage.Get<ScrollView>("Offers").ScrollToStart();
  stage.Pass(1.2);
  const DateTime now = System<Clock>().UtcNow();
  stage.Restart();
  System<Clock>().SetUtcNow(now);
  Play();
  EXPECT_FALSE(hasBadge());
}

// The lobby then opens the chest, and shows the success, that the store no longer can.
TEST_F(StoreScreen, TheRouterMayOpenInTheMiddleOfAPurchaseOrAReveal) {
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/purchases", .Times = LocalServices::Trouble::Always, .Delay = 0.5});
  for (const double wait : {0.0, 0.3, 1.0, 3.0}) {
    SCOPED_TRACE(wait);
    OpenStore();
    stage.Tap("bundle-starter/Buy");
    stage.Pass(wait);
    stage.GetService<RouterService>().OpenRouter(RoutingSource::Disconnected);
    stage.Pass(0.1);
    Testing::TapThroughReveal(stage);
    if (wait < 0.5) Dismiss("It's yours");
    PassUntilUnlocked();
    EXPECT_FALSE(IsOpen(SceneNameConstants::PopupStoreSuccess));
    System<Clock>().Sleep(TimeSpan::FromHours(20));  // the bundle is sold once a day
  }
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 100 + 4 * 180);
}

}  // namespace
}  // namespace Gavelon
