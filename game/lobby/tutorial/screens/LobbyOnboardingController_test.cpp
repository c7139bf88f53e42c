#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/onboarding/OnboardingSignals.h"
#include "game/onboarding/screens/OnboardingObjectToggle.h"
#include "game/pawnshop/shop/screens/PawnShopController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// The lobby of a player who hasn't finished the tutorial. The first auction and the tutorial's pawn shop are empty.
class TutorialInLobby : public testing::Test {
 protected:
  TutorialInLobby() {
    auto& scenes = System<Scenes>();
    if (!scenes.IsRegistered(SceneNameConstants::GameMainOffline))
      scenes.Register(SceneNameConstants::GameMainOffline, [](Object&) {});
    if (!scenes.IsRegistered(SceneNameConstants::PawnShopControllerOffline))
      scenes.Register(
          SceneNameConstants::PawnShopControllerOffline, [](Object& root) { root.Add<PawnShopController>(); },
          Layer::Panel);
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  }

  void OpenLobby(OnboardingSteps step, int rank = 1) {
    Progress().SetCurrentStep(step);
    stage.ChangePlayer([=](auto& player) { player.currencies.rank = rank; });
    stage.LoadConfiguration();
    stage.Await(stage.GetService<MilestoneProgressionModel>().GetMilestones());
    stage.Open(SceneNameConstants::Lobby);
    stage.Pass(1);
  }

  OnboardingDAO& Progress() const { return stage.GetService<OnboardingDAO>(); }
  static LobbyOnboardingController& Director() { return *LobbyController::GetInstance()->onboardingController; }
  std::shared_ptr<const CurrencyAmounts> Balances() { return stage.Await(stage.GetService<CurrencyModel>().Get()); }
  void TapOn(std::string_view text) {
    stage.PassUntilShown(text);
    stage.Pass(0.6);
    stage.TapAt({540, 1200});
  }

  Testing::GameStage stage;
};

TEST_F(TutorialInLobby, BeginsWithTheFirstAuctionAndItsOwnCoins) {
  OpenLobby(OnboardingSteps::FirstAuction);
  stage.PassUntil([] { return IsOpen(SceneNameConstants::GameMainOffline); });
  EXPECT_EQ(Balances()->SoftCurrency, 1000);
  EXPECT_EQ(Balances()->HardCurrency, stage.StoredPlayer().currencies.hardCurrency);
  EXPECT_EQ(stage.Http.Count("GET", "/actions/request-room"), 0);
}

TEST_F(TutorialInLobby, IntroducesTheLobbyOnceAndOnlyWhatItPointsAtTakesTaps) {
  OpenLobby(OnboardingSteps::LobbyIntroduction);
  TapOn("I'm Vesk");
  EXPECT_TRUE(Director().IsOnboarding());
  TapOn("Chests land here");
  stage.PassUntilShown("That's you!");
  stage.Pass(0.6);
  stage.PressBack();  // goes on like any tap, and doesn't ask whether to leave
  stage.PassUntilShown("patience");
  stage.Pass(0.6);
  stage.TapAt(stage.Find("Store")->ScreenBounds().Center());
  stage.Pass(0.6);
  EXPECT_FALSE(IsOpen(SceneNameConstants::StoreUI));
  EXPECT_FALSE(IsOpen(SceneNameConstants::LeaveGamePopup));
  TapOn("Trophies raise your level");
  stage.PassUntilShown("Ready for a real auction?");
  stage.Pass(0.6);
  stage.TapAt(stage.Find("Store")->ScreenBounds().Center());
  stage.Tap("Play");
  TapOn("Pick a city");
  stage.PassUntil([this] { return Progress().GetCurrentStep() == OnboardingSteps::Finished; }, 2);
  EXPECT_TRUE(IsOpen(SceneNameConstants::ProgressionUI));
  EXPECT_FALSE(IsOpen(SceneNameConstants::StoreUI));
  std::vector<std::string> steps;
  for (const std::string& event : stage.Events)
    if (event.starts_with("onboarding_step_finished step_number=")) steps.push_back(event.substr(37, 2));
  EXPECT_EQ(steps, (std::vector<std::string>{"33", "34", "35", "38", "39", "40"}));

  LobbyController::GetInstance()->ShowLobbyMainScreen();
  EXPECT_FALSE(Director().IsOnboarding()) << "the pawn shop is still closed";
}

TEST_F(TutorialInLobby, AKilledIntroductionBeginsAgain) {
  OpenLobby(OnboardingSteps::LobbyIntroduction);
  TapOn("I'm Vesk");
  TapOn("Chests land here");
  stage.Kill();
  stage.LoadConfiguration();
  stage.Open(SceneNameConstants::Lobby);
  stage.PassUntilShown("I'm Vesk");
}

TEST_F(TutorialInLobby, AFailureInItsPawnShopLeadsBackToTheInvitation) {
  OpenLobby(OnboardingSteps::Finished, 2);
  stage.PassUntilShown("Your pawn shop is open!");
  stage.GetService<RouterService>().OpenRouter(RoutingSource::PawnShopScreen);
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::Lobby); });
  stage.PassUntilShown("Your pawn shop is open!", 60);
  EXPECT_FALSE(IsOpen(SceneNameConstants::PawnShopLobby));
}

TEST_F(TutorialInLobby, HidesSomeButtonsUntilItIsOver) {
  System<Scenes>().Register("Buttons", [](Object& root) { root.AddChild("News").Add<OnboardingObjectToggle>(); });
  for (const bool isOver : {false, true}) {
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, isOver);
    stage.Open("Buttons");
    stage.Pass(0.1);
    EXPECT_EQ(System<Scenes>().ActiveRoot().FindChild("News")->IsActive(), isOver);
  }
}

TEST_F(TutorialInLobby, LeadsIntoThePawnShopWithThePlayersOwnBalances) {
  OpenLobby(OnboardingSteps::Finished, 2);
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  stage.PassUntilShown("Your pawn shop is open!");
  stage.Pass(0.6);
  EXPECT_EQ(stage.TextOf("SoftCurrency"), std::to_string(coins));
  EXPECT_EQ(Balances()->Rank, 2);
  stage.TapAt(stage.Find("Home")->ScreenBounds().Center());
  stage.Tap("PawnShop");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PawnShopControllerOffline); });
  EXPECT_FALSE(IsOpen(SceneNameConstants::PawnShopController));
  stage.Pass(1);
  EXPECT_EQ(Balances()->SoftCurrency, coins - 165) << "the first sale brings them";

  // The script's last step, and the way home.
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, true);
  const Subscription lastStep = stage.GetService<SignalDispatcher>().AddListener<OnPawnShopBackToLobbySignal>(
      [this] { stage.GetService<SignalDispatcher>().Dispatch<OnPawnShopOnboardingFinish>(); });
  LobbyController::GetInstance()->ShowLobbyMainScreen();
  stage.Pass(0.5);
  EXPECT_TRUE(Progress().HasFinishedOnboarding());
  EXPECT_FALSE(Director().IsOnboarding());
  stage.GetService<CurrencyModel>().InvalidateCache();  // only the server's can be fetched anew
  stage.ChangePlayer([](auto& player) { player.currencies.softCurrency = 77; });
  EXPECT_EQ(Balances()->SoftCurrency, 77);
  stage.Tap("PawnShop");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PawnShopController); });
}

}  // namespace
}  // namespace Gavelon
