// The tutorial's visit to the pawn shop, in the shop's own screens over the lobby.

#include <gtest/gtest.h>

#include "engine/data/Random.h"
#include "engine/data/Record.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/onboarding/OfflineDaos.h"
#include "game/onboarding/screens/OnboardingHighlightController.h"
#include "game/pawnshop/tutorial/screens/OfflinePawnShopController.h"
#include "testing/GameStage.h"
#include "testing/TutorialTap.h"

namespace Gavelon {
namespace {

constexpr Vector2 Anywhere{540, 900};

class PawnShopTutorial : public testing::Test {
 protected:
  PawnShopTutorial() {
    stage.LoadConfiguration();
    OpenLobby();
    stage.Pass(1);
  }

  void OpenLobby() {
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); });
    if (!FindTutorialTarget(OnboardingElementType::LOBBY_AUCTION_BUTTON))
      AddTutorialTarget(*stage.Find("Home"), OnboardingElementType::LOBBY_AUCTION_BUTTON);
  }

  // As the lobby does while this part of the tutorial is due.
  void EnterShop() {
    const auto own = stage.StoredPlayer().currencies;
    stage.GetService<SignalDispatcher>().Dispatch(
        OnCurrencyOfflineSetValuesSignal{{{"softCurrency", own.softCurrency}, {"energy", own.energy}}});
    SwitchToOfflineDaos();
    LobbyController::GetInstance()->onCloseLobby();
    System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopControllerOffline);
    System<Scenes>().LoadAdditive(SceneNameConstants::PawnShopLobby);
    stage.PassUntil([&] { return HasGuide(); });
  }

  static Vector2 Target() { return Testing::TutorialTap().value_or(Anywhere); }
  // Taps what the script points at, and nothing else.
  void PlayUntil(const std::function<bool()>& condition, double pause = 1) {
    constexpr int frames = 15;
    for (int frame = 0; frame < 40 * frames && !condition(); ++frame) {
      if (frame % frames == 0) stage.TapAt(Target());
      stage.Pass(pause / frames, pause / frames);
    }
    EXPECT_TRUE(condition());
  }
  bool HasGuide() const { return System<Scenes>().IsLoaded(OnboardingHighlightController::SceneName); }
  static bool IsExplained() {
    return KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, false);
  }
  std::string Actions() const {
    std::string numbers;
    for (const std::string& event : stage.Events)
      if (event.starts_with("onboarding_step_finished")) numbers += event.substr(37, 3);
    return numbers;
  }

  Testing::GameStage stage;
};

TEST_F(PawnShopTutorial, LeadsFromTheShelvesToTheFirstSale) {
  // An account that has got further on another device: its own customer doesn't come to the tutorial's counter.
  stage.ChangePlayer([](auto& player) {
    player.pawned = {{.id = "real",
                      .itemId = "item102",
                      .quantity = 1,
                      .state = "WORN",
                      .slotType = "permanent",
                      .ends = System<Clock>().UtcNow(),
                      .customerId = "customer01",
                      .offer = 77}};
  });
  const std::string before = ToJson(stage.StoredPlayer());
  EnterShop();
  PlayUntil([&] { return stage.Find("Tablet") != nullptr; });
  EXPECT_TRUE(stage.Has("$120"));
  EXPECT_EQ(stage.TextOf("SoftCurrency"), "1835");
  PlayUntil([&] { return stage.Has("Now that's a price"); });
  EXPECT_EQ(stage.TextOf("Accept/Line"), "$165");
  EXPECT_FALSE(IsExplained());
  PlayUntil([&] { return stage.Has("Your first sale!"); });
  EXPECT_TRUE(IsExplained());
  EXPECT_EQ(stage.TextOf("SoftCurrency"), "2000");
  EXPECT_EQ(stage.TextOf("Energy/Amount"), "10") << "the button has promised one";
  stage.Tap("Home");
  stage.Pass(0.5);
  EXPECT_FALSE(HasGuide());
  EXPECT_EQ(Actions(), "44 45 47 48 49 50 51 52 53 54 55 56 57 58 59 60 ");
  EXPECT_EQ(ToJson(stage.StoredPlayer()), before);
}

TEST_F(PawnShopTutorial, LeavesAPoorPlayerWithTheirOwnBalances) {
  stage.ChangePlayer([](auto& player) { player.currencies = {.softCurrency = 40, .energy = 0}; });
  EnterShop();
  EXPECT_EQ(stage.TextOf("SoftCurrency") + " " + stage.TextOf("Energy/Amount"), "0 0");
  PlayUntil([&] { return stage.Has("Your first sale!"); });
  EXPECT_EQ(stage.TextOf("SoftCurrency") + " " + stage.TextOf("Energy/Amount"), "40 0");
}

TEST_F(PawnShopTutorial, WaitsForASlowPlayer) {
  EnterShop();
  PlayUntil([&] { return IsExplained() && !HasGuide(); }, 60);
}

TEST_F(PawnShopTutorial, BeginsAgainWhenItWasCutOff) {
  EnterShop();
  PlayUntil([&] { return stage.Has("The lamp!"); });
  stage.Services.Add({.Path = "/pawnshop", .Times = 5, .Status = 503});  // the counter reads it after the sale
  stage.AllowLog("503");
  PlayUntil([] { return System<Scenes>().IsLoaded(RouterService::SceneName); });
  EXPECT_FALSE(HasGuide() || IsExplained());

  OpenLobby();
  EnterShop();
  stage.PassUntilShown("Welcome to your pawn shop!");
  PlayUntil([&] { return stage.Has("Now that's a price"); });
  stage.Kill();
  EXPECT_FALSE(IsExplained());
  stage.LoadConfiguration();
  OpenLobby();
  EnterShop();
  PlayUntil([&] { return IsExplained(); });
}

// Each one taps at random, presses back, and does what he is asked to now and then.
TEST_F(PawnShopTutorial, HundredRandomPlayersGetThrough) {
  auto& input = System<Input>();
  for (std::uint64_t seed = 0; seed < 100; ++seed) {
    SCOPED_TRACE(seed);
    Random random(seed);
    for (int actions = 0; actions < 500 && !(IsExplained() && !HasGuide()); ++actions) {
      if (!System<Scenes>().IsLoadedOrLoading(SceneNameConstants::PawnShopLobby)) EnterShop();
      if (random.Chance(0.1f)) stage.PressBack();
      input.PointerDown(random.Chance(0.5f) ? Target() : Vector2{random.Float(0, 1080), random.Float(0, 1920)});
      input.PointerUp(input.PointerPosition());
      const double pause = random.Float(0.02f, 3);
      stage.Pass(pause, pause);  // a single frame, which keeps a hundred players cheap
    }
    ASSERT_TRUE(IsExplained() && !HasGuide());
    KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, false);
    stage.Await(System<Scenes>().Unload(SceneNameConstants::PawnShopControllerOffline));
  }
}

}  // namespace
}  // namespace Gavelon
