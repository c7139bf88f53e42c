#include "game/qa/screens/QAPanelsTool.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "engine/ui/WorldView.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/notifications/KvNotificationSystem.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/auction/tutorial/screens/OfflineAuctionController.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/qa/screens/QATool.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

struct TestersStage : Testing::GameStage {
  TestersStage() : GameStage(Testing::StartAt::FirstFrame) { BuildConfig::EnableDebugging(); }
};

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

void OpenPanel(Testing::Stage& stage) {
  if (!stage.Find("QAToolsContainer")) stage.Tap("QAHandle");
  stage.PassUntil([&] { return stage.Find("QAToolsContainer") != nullptr; });
  stage.Pass(0.1);
}

void Press(Testing::Stage& stage, const char* tab, const char* button) {
  OpenPanel(stage);
  stage.Tap(tab);
  stage.Pass(0.1);
  stage.Tap(button);
}

// Types an "x" into every field, and presses every button. Some lead elsewhere, so each time `goBack` returns to the
// screen of the test.
void PressEverything(Testing::Stage& stage, const std::function<void()>& goBack) {
  for (const QATool& tool : QATools()) {
    for (const QAControl& control : tool.Controls) {
      if (control.Type != QAControl::Kind::Button) continue;
      goBack();
      OpenPanel(stage);
      stage.Tap(tool.Tab);
      stage.Pass(0.1);
      for (const QAControl& field : tool.Controls)
        if (field.Type == QAControl::Kind::Field) stage.Type(std::string(tool.Name) + "/" + field.Name, "x");
      stage.Tap(std::string(tool.Name) + "/" + control.Name);
      stage.Pass(0.5);
      if (stage.Find("CloseDebugger")) stage.Tap("CloseDebugger");
      stage.Pass(0.5);
    }
  }
}

void AllowRefusals(Testing::Stage& stage) {
  stage.AllowLog("holds no whole number");
  stage.AllowLog("No user is signed in");
  stage.AllowLog("The player's balances are unknown");
}

void ExpectCoversNothing(Testing::Stage& stage) {
  const Widget* handle = stage.Find("QAHandle");
  ASSERT_TRUE(handle);
  for (const Widget* widget : System<Scenes>().FindAll<Widget>())
    if (widget != handle && widget->IsActive() && dynamic_cast<const ITapTarget*>(widget) &&
        !dynamic_cast<const WorldView*>(widget))  // it fills the screen
      EXPECT_TRUE(widget->ScreenBounds().Intersection(handle->ScreenBounds()).IsEmpty()) << widget->GetObject().Name;
}

// ---- the panel -----------------------------------------------------------------------------------------------------

TEST(QAPanels, ShowOneToolAtATimeAndGoWithTheNextLoad) {
  TestersStage stage;
  stage.PlayToLobby();
  ExpectCoversNothing(stage);
  OpenPanel(stage);
  const std::vector<QATool> tools = QATools();
  const auto shown = [&] {
    std::string names;
    for (const QATool& tool : tools)
      if (stage.Find(tool.Name)) names += tool.Name;
    return names;
  };
  EXPECT_EQ(shown(), tools.front().Name);
  for (const QATool& tool : tools) {
    stage.Tap(tool.Tab);
    stage.Pass(1);
    EXPECT_EQ(shown(), tool.Name);
  }
  stage.Tap("QAHandle");
  EXPECT_FALSE(stage.Find("QAToolsContainer"));
  stage.Tap("QAHandle");
  EXPECT_EQ(shown(), tools.back().Name) << "it comes back as it was";

  stage.Tap("Tutorial");
  stage.Tap("SkipOnboarding");
  stage.Pass(1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::QAPanels));
  stage.PlayToLobby();
  EXPECT_TRUE(stage.Find("QAHandle"));
}

TEST(QAPanels, SkippingTheTutorialOnTheLoginScreenHoldsForTheNewAccount) {
  TestersStage stage;
  for (const char* button : {"Accept", "PlayAsGuest"}) {
    stage.PassUntil([&] { return stage.CanTap(button); }, 60);
    if (button == std::string_view("PlayAsGuest")) Press(stage, "Tutorial", "SkipOnboarding");
    stage.Tap(button);
  }
  stage.PassUntil([] { return IsOpen(SceneNameConstants::Lobby) || IsOpen(SceneNameConstants::GameMainOffline); }, 60);
  EXPECT_TRUE(IsOpen(SceneNameConstants::Lobby));
  EXPECT_TRUE(OnboardingDAO().HasFinishedOnboarding());
}

TEST(QAPanels, PlayersDontSeeTheHandle) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  EXPECT_FALSE(stage.Find("QAHandle"));
}

// ---- the tools -----------------------------------------------------------------------------------------------------

// In the lobby, after a launch as a player does it.
struct QAToolsTest : testing::Test {
  QAToolsTest() { stage.PlayToLobby(); }
  void Press(const char* tab, const char* button) { Gavelon::Press(stage, tab, button); }

  TestersStage stage;
};

TEST_F(QAToolsTest, AGuestsLogoutLeadsToTheLoginScreen) {
  Press("Server", "CopyBackendId");
  const std::string user = KvApp::Auth().GetGameUserId();
  EXPECT_EQ(System<PlatformInfo>().Clipboard, user);
  EXPECT_TRUE(stage.Has("BackendId: " + user));
  Press("Server", "LogoutFromBackend");
  stage.PassUntil([&] { return stage.Find("PlayAsGuest") != nullptr; }, 60);
  EXPECT_NE(KvApp::Auth().GetGameUserId(), user);
}

TEST_F(QAToolsTest, ARefusedSaleShowsThePawnShopsFailure) {
  stage.Await(GameServices::GetService<ILobby>().OpenSubScreen(SceneNameConstants::PawnShopLobby));
  Press("Server", "ForcePawnShopRequestError");
  stage.PassUntilShown("Cod.0001:PawnShopScreenFail - ", 60);
}

TEST_F(QAToolsTest, TheGameRunsAtItsSpeedAgainWhenThePanelHasGone) {
  OpenPanel(stage);
  stage.Tap("Timescale");
  stage.PassUntilShown("Timescale: 1.0");
  stage.Get<Slider>("slider").SetValue(0.5f);
  EXPECT_EQ(System<Clock>().Scale(), 2.5);
  EXPECT_TRUE(stage.Has("Timescale: 2.5"));
  Press("Tutorial", "SkipOnboarding");
  stage.Pass(0.5);
  EXPECT_EQ(System<Clock>().Scale(), 1);
}

TEST_F(QAToolsTest, ScheduleNotifications) {
  const auto& notifications = KvNotificationSystem::Instance();
  Press("Reminders", "OnSchedule10SClick");
  const KvLocalNotification* sent = notifications.GetNotification(0);
  ASSERT_TRUE(sent);
  EXPECT_EQ(sent->message, "Test notification from 10s ago");
  EXPECT_EQ(sent->secondsToTrigger, 10);
  Press("Reminders", "OnRetentionNotification");
  ASSERT_TRUE(notifications.GetNotification(100));
  EXPECT_EQ(notifications.GetNotification(100)->title, "QA - Retention Title");
}

TEST_F(QAToolsTest, ShowTheLeagueAndAnEventsPrize) {
  OpenPanel(stage);
  stage.Tap("League");
  stage.PassUntilShown("status: ACTIVE");
  Press("Event", "FirstPlace");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::EventsReward); }, 60);
}

TEST_F(QAToolsTest, TheMediationDebuggerListsTheAdUnits) {
  Press("Ads", "ShowMediationDebugger");
  stage.PassUntilShown("5d1f0c7a92be4361: ready");
  EXPECT_TRUE(stage.Has("c83a6e04f7d2159b: ready"));
  stage.Tap("CloseDebugger");
  stage.Pass(0.1);
  EXPECT_FALSE(stage.Has("c83a6e04f7d2159b"));
}

TEST_F(QAToolsTest, PlayTheTutorialsAuction) {
  Press("Features", "GoToOfflineAuction");
  stage.PassUntil([] { return bool(OfflineAuctionController::GetOfflineInstance()); });
  const IAuctionRoom& room = OfflineAuctionController::GetOfflineInstance()->Room();
  stage.Pass(1);
  Press("Offline", "StartAuction");
  for (const char* button : {"Play", "EnemyBid1"}) stage.Tap(button);
  EXPECT_EQ(room.GetLotOwner(0)->PlayerId, room.GetEnemiesData()[1].PlayerId);
  stage.Tap("FinishLot");
  EXPECT_EQ(room.GetCurrentLotIndex(), 1);
  EXPECT_EQ(stage.Get<TextInput>("OfflineQATool/currentLotIndex").Text(), "1");
  stage.Type("OfflineQATool/currentLotIndex", "99");
  stage.Tap("FinishLot");
  EXPECT_EQ(room.GetCurrentLotIndex(), 1) << "there is no such lot";
}

TEST_F(QAToolsTest, StartEachPartOfTheTutorialAndSkipIt) {
  const auto isInLobby = [](bool isPawnShop) {
    const auto* tutorial = System<Scenes>().FindFirst<LobbyOnboardingController>();
    return tutorial && tutorial->IsOnboarding() && tutorial->IsPawnShopOnboarding() == isPawnShop;
  };
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 2; });
  GameServices::GetService<OnboardingDAO>().SetCurrentStep(OnboardingSteps::Finished);
  Press("Tutorial", "GoToPawnShopOnboarding");
  stage.PassUntil([&] { return isInLobby(true); }, 60);
  Press("Tutorial", "GoToFirstAuctionOnboarding");
  stage.PassUntil([] { return bool(OfflineAuctionController::GetOfflineInstance()); }, 60);
  Press("Tutorial", "GoToLobbyOnboarding");
  stage.PassUntil([&] { return isInLobby(false); }, 60);
  Press("Tutorial", "SkipOnboarding");
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::Lobby); });
  stage.PassUntil([&] { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); }, 60);
  EXPECT_FALSE(isInLobby(false));
}

TEST(QATools, UsePowersInAMatch) {
  Testing::MatchStage stage;
  BuildConfig::EnableDebugging();
  QAPanelsTool::OpenHandle();
  Testing::ScriptedRoom& room = stage.OpenScriptedMatch();
  room.OpenLot(0);
  OpenPanel(stage);
  stage.Tap("Match");
  stage.Type("TargetIndex", "3");
  Press(stage, "Match", "ApplyStopPower");
  EXPECT_TRUE(stage.Log().back().contains("[OnlineQATool][ApplyStopPower] Invalid enemy index."));
  EXPECT_EQ(room.Sent, std::vector<std::string>());
  stage.Type("TargetIndex", "2");
  for (const char* button : {"ApplyStopPower", "ApplyCalculatorPower", "ApplyBuyStopPower"}) stage.Tap(button);
  EXPECT_EQ(room.Sent, (std::vector<std::string>{"power stop cy", "power calculator", "reload stop"}));
  room.StartBidding();
  room.Sell();
  EXPECT_EQ(stage.Get<TextInput>("currentLotIndex").Text(), "1");
}

// ---- hostile testers -----------------------------------------------------------------------------------------------

TEST(QAPanels, EveryButtonMayBePressedOnTheLoginScreen) {
  TestersStage stage;
  AllowRefusals(stage);
  stage.PassUntil([&] { return stage.Find("Accept") != nullptr; }, 60);
  stage.Pass(0.5);
  stage.Tap("Accept");
  const auto waitForLogin = [&] { stage.PassUntil([&] { return stage.Find("PlayAsGuest") != nullptr; }, 60); };
  waitForLogin();
  stage.Pass(0.5);
  ExpectCoversNothing(stage);
  PressEverything(stage, waitForLogin);
}

TEST(QAPanels, EveryButtonMayBePressedInTheLobby) {
  TestersStage stage;
  AllowRefusals(stage);
  stage.PlayToLobby();
  PressEverything(stage, [&] {
    GameServices::GetService<OnboardingDAO>().FinishOnboarding();
    if (IsOpen(SceneNameConstants::GameMainOffline))
      GameServices::GetService<RouterService>().OpenRouter(RoutingSource::DebugTool);
    stage.Pass(0.1);
    stage.PlayToLobby();
  });
}

TEST(QAPanels, EveryButtonMayBePressedInAMatch) {
  Testing::MatchStage stage;
  AllowRefusals(stage);
  BuildConfig::EnableDebugging();
  QAPanelsTool::OpenHandle();
  PressEverything(stage, [&] {
    if (AuctionController::GetInstance()) return;
    stage.OpenScriptedMatch().OpenLot(0);
    stage.Pass(5);
    ExpectCoversNothing(stage);
  });
}

}  // namespace
}  // namespace Gavelon
