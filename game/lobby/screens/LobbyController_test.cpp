#include "game/lobby/screens/LobbyController.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/assets/PictureFile.h"
#include "engine/core/Waits.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/PlayerPanel.h"
#include "game/lobby/screens/ButtonSelect.h"
#include "game/lobby/screens/LobbyView.h"
#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/pawnshop/shop/IPawnShopModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Lines = std::vector<std::string>;

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// For a scene that the lobby only has to load, whatever is in it.
void RegisterIfMissing(const char* scene, Layer layer) {
  if (!System<Scenes>().IsRegistered(scene)) System<Scenes>().Register(scene, [](Object&) {}, layer);
}

// The lobby with the tables and tabs that a test gives it. Its steps and rows write into `trace`.
class LobbyTest : public testing::Test {
 protected:
  static inline Lines trace;

  LobbyTest() {
    trace.clear();
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
  }

  void OpenLobby(std::function<void(LobbyController&)> change = [](LobbyController&) {}) {
    System<Scenes>().Register("TestLobby", [change](Object& root) {
      BuildLobby(root);
      change(*root.Get<LobbyController>());
    });
    stage.Open("TestLobby");
    stage.Pass(0.4);
  }

  static LobbyController& Lobby() { return *LobbyController::GetInstance(); }
  int CountEvents(std::string_view start) const {
    return std::ranges::count_if(stage.Events, [&](const std::string& event) { return event.starts_with(start); });
  }
  void PressBack() {
    stage.PressBack();
    stage.Pass(0.6);
  }

  Testing::GameStage stage;
};

class LobbyEntry : public LobbyTest {
 protected:
  static Task<> WaitUnseen(Ref<LobbyController>) {
    co_await Seconds(1);
    trace.push_back("waited");
  }
  static Task<> ShowSomething(Ref<LobbyController> lobby) {
    lobby->DisableLobbyLoading();
    trace.push_back("shown");
    co_await Seconds(1);
  }
  static Task<> Throw(Ref<LobbyController>) {
    co_await NextFrame();
    throw std::runtime_error("no luck");
  }
  static Task<> AwaitSomethingCancelled(Ref<LobbyController> lobby) {
    Object& owner = lobby->GetObject().AddChild("Short-lived");
    owner.Destroy();
    co_await WaitWith(owner);
  }
  static Task<> WaitWith(Ref<Object>) { co_await Seconds(100); }

  bool CanPlay() const { return stage.Find("Play")->IsInteractable(); }
};

TEST_F(LobbyEntry, RunsItsStepsInOrderWithTheButtonsLocked) {
  OpenLobby([](auto& lobby) { lobby.entrySteps = {{"first", WaitUnseen}, {"second", ShowSomething}}; });
  EXPECT_EQ(trace, Lines{});
  EXPECT_FALSE(stage.Has("Play")) << "covered until a step has something to show";

  stage.Pass(1);
  EXPECT_EQ(trace, (Lines{"waited", "shown"}));
  EXPECT_TRUE(stage.Has("Play"));
  EXPECT_FALSE(CanPlay());
  EXPECT_FALSE(stage.Find("Home")->IsInteractable());
  EXPECT_LT(Lobby().lobbyTabs->Alpha, 1) << "the tabs look locked";

  stage.Pass(1);
  EXPECT_TRUE(CanPlay());
  EXPECT_EQ(Lobby().lobbyTabs->Alpha, 1);
}

TEST_F(LobbyEntry, AStepThatThrowsEndsTheSequenceAndLeavesTheLobbyUsable) {
  stage.ExpectLog("entry step first failed: no luck");
  OpenLobby([](auto& lobby) { lobby.entrySteps = {{"first", Throw}, {"second", ShowSomething}}; });
  EXPECT_EQ(trace, Lines{});
  EXPECT_TRUE(stage.Has("Play"));
  EXPECT_TRUE(CanPlay());
}

TEST_F(LobbyEntry, ACancelledStepLeavesTheLobbyUsable) {
  OpenLobby([](auto& lobby) { lobby.entrySteps = {{"first", AwaitSomethingCancelled}}; });
  EXPECT_TRUE(stage.Has("Play"));
  EXPECT_TRUE(CanPlay());
}

TEST_F(LobbyEntry, WhatComesDuringTheStepsIsNotPresentedOverTheTutorialThatFollows) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_PAWNSHOP_ONBOARDING, false);
  OnboardingDAO().SetCurrentStep(OnboardingSteps::Finished);
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 8; });  // opens the pawn shop
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Await(stage.GetService<MilestoneProgressionModel>().GetMilestones());
  OpenLobby([](auto& lobby) { lobby.entrySteps = {{"first", ShowSomething}}; });
  Lobby().TriggerLobbyPopups({{"late", ShowSomething}});
  stage.Pass(2);
  EXPECT_TRUE(Lobby().onboardingController->IsOnboarding());
  EXPECT_EQ(trace, Lines{"shown"});
}

// Two sub-screens with tabs, and an overlay that a round button opens.
class LobbyNavigation : public LobbyTest {
 protected:
  LobbyNavigation() {
    for (const char* scene : {"Left", "Right", "Overlay"})
      System<Scenes>().Register(scene, [](Object&) {}, Layer::Panel);
    OpenLobby([](LobbyController& lobby) {
      Object& tabs = *lobby.GetObject().FindChild("Tabs");
      AddTabButton(tabs, "LeftTab", "shop", "Left").At(Anchor::Left).Sized(200, 160);
      AddTabButton(tabs, "RightTab", "shop", "Right").At(Anchor::Right).Sized(200, 160);
      AddRoundButton(*lobby.GetObject().FindChild("RightButtons"), "Round", "gear");
      lobby.subScreens = {{.Scene = "Left",
                           .Button = "LeftTab",
                           .ClosesMainView = true,
                           .Opened = [] { trace.push_back("left opened"); },
                           .Closed = [] { trace.push_back("left closed"); },
                           .AccessEvent = "screen_left"},
                          {.Scene = "Right", .Button = "RightTab", .ClosesMainView = true},
                          {.Scene = "Overlay", .Button = "Round"}};
    });
  }

  void Tap(std::string_view button) {
    stage.Tap(button);
    stage.Pass(0.2);
  }

  // The open sub-screens, the selected tabs, and Play if the main view is shown.
  std::string State() const {
    std::string state;
    for (const char* scene : {"Left", "Right", "Overlay", SceneNameConstants::LeaveGamePopup})
      if (IsOpen(scene)) state += Format("{0} ", scene);
    for (const char* tab : {"LeftTab", "Home", "RightTab"})
      if (stage.Get<Animator>(tab).State() == "On") state += Format("[{0}]", tab);
    return state + (stage.Find("Play") ? " Play" : "");
  }
};

TEST_F(LobbyNavigation, TabsReplaceEachOtherAndHomeClosesAll) {
  const Subscription listening =
      stage.GetService<SignalDispatcher>().AddListener<OnPawnShopBackToLobbySignal>([] { trace.push_back("back"); });
  EXPECT_EQ(State(), "[Home] Play");
  Tap("Round");
  EXPECT_EQ(State(), "Overlay [Home] Play");
  Tap("LeftTab");
  Tap("LeftTab");
  EXPECT_EQ(State(), "Left [LeftTab]");
  Tap("RightTab");
  EXPECT_EQ(State(), "Right [RightTab]");
  Tap("Home");
  EXPECT_EQ(State(), "[Home] Play");
  EXPECT_EQ(trace, (Lines{"left opened", "left closed", "back"}));
  EXPECT_EQ(CountEvents("screen_left"), 1);
}

TEST_F(LobbyNavigation, TheBackKeyLeavesASubScreenAndThenAsksBeforeQuitting) {
  Tap("LeftTab");
  Tap("RightTab");
  PressBack();
  EXPECT_EQ(State(), "[Home] Play");
  PressBack();
  EXPECT_EQ(State(), "PopupLeaveGame [Home] Play");
  PressBack();
  EXPECT_EQ(State(), "[Home] Play");

  PressBack();
  stage.Tap("No");
  stage.Pass(0.6);
  EXPECT_EQ(State(), "[Home] Play");
  EXPECT_FALSE(System<PlatformInfo>().WantsToQuit);

  PressBack();
  stage.Tap("Yes");
  EXPECT_TRUE(System<PlatformInfo>().WantsToQuit);
}

TEST_F(LobbyNavigation, TheBackKeyAsksNothingWhileASubScreenOpens) {
  for (int frames = 0; frames < 5; ++frames) {
    SCOPED_TRACE(frames);
    stage.Tap("LeftTab");
    stage.Pass(frames / 60.0);
    PressBack();
    EXPECT_FALSE(IsOpen(SceneNameConstants::LeaveGamePopup));
    Tap("Home");
  }
}

TEST_F(LobbyTest, ItsOwnSubScreensSendTheirSignalsAndAnalytics) {
  OpenLobby();
  auto& dispatcher = stage.GetService<SignalDispatcher>();
  dispatcher.AddListener<OnOpenCitySelect>(Lobby(), [] { trace.push_back("cities"); });
  dispatcher.AddListener<OnLobbyCharacterUIGainFocus>(Lobby(), [] { trace.push_back("+characters"); });
  dispatcher.AddListener<OnLobbyCharacterUILoseFocus>(Lobby(), [] { trace.push_back("-characters"); });
  dispatcher.AddListener<OnLobbyCatalogUIGainFocus>(Lobby(), [] { trace.push_back("+catalog"); });
  dispatcher.AddListener<OnLobbyCatalogUILoseFocus>(Lobby(), [] { trace.push_back("-catalog"); });

  EXPECT_TRUE(stage.Await(Lobby().OpenProgressionScene()));
  EXPECT_TRUE(stage.Await(Lobby().OpenSubScreen(SceneNameConstants::CharScreenUI)));
  EXPECT_TRUE(stage.Await(Lobby().OpenSubScreen(SceneNameConstants::CatalogUI)));
  EXPECT_TRUE(stage.Await(Lobby().OpenMilestonesUI()));
  stage.Pass(0.1);
  EXPECT_EQ(trace, (Lines{"cities", "+characters", "+catalog", "-characters", "-catalog"}));
  EXPECT_EQ(CountEvents("screen_bidders"), 1);
  EXPECT_EQ(CountEvents("screen_catalog"), 1);
}

class LobbyPawnShop : public LobbyTest {
 protected:
  LobbyPawnShop() {
    stage.ChangePlayer([](auto& player) { player.storage = {{.itemId = "item101", .quantity = 9, .state = "WORN"}}; });
    stage.GetService<SignalDispatcher>().Dispatch(InvalidateInventoryItems{});
    SetRank(2);  // opens the shop
  }
  void SetRank(int rank) {
    stage.ChangePlayer([=](auto& player) { player.currencies.rank = rank; });
    stage.GetService<CurrencyModel>().InvalidateCache();
  }
  std::string Badge() const {
    return stage.Find("CollectBadge") ? "collect" : stage.Find("SellBadge") ? "sell" : "none";
  }
  void Tap(std::string_view button) {
    stage.Tap(button);
    stage.Pass(0.3);
  }
};

TEST_F(LobbyPawnShop, ClosesWithAllItsScenes) {
  OpenLobby();
  stage.Pass(2);
  Tap("PawnShop");
  EXPECT_TRUE(IsOpen(SceneNameConstants::PawnShopLobby));
  EXPECT_TRUE(IsOpen(SceneNameConstants::PawnShopController));
  EXPECT_EQ(CountEvents("screen_pawn can_sell_items=1 can_claim_items=0"), 1);
  EXPECT_EQ(CountEvents("screen_hub can_sell_items=1 can_claim_items=0"), 1);
  stage.Await(Lobby().OpenMilestonesUI());
  stage.Pass(0.3);
  EXPECT_FALSE(IsOpen(SceneNameConstants::PawnShopLobby));
  EXPECT_FALSE(IsOpen(SceneNameConstants::PawnShopController));
}

TEST_F(LobbyPawnShop, IsWholeHoweverSoonThePlayerComesBack) {
  OpenLobby();
  stage.Pass(2);
  for (int frames = 0; frames < 8; ++frames) {
    stage.Await(Lobby().OpenSubScreen(SceneNameConstants::PawnShopLobby));
    stage.Pass(0.3);
    Lobby().OpenSubScreen(SceneNameConstants::CharScreenUI);
    for (int i = 0; i < frames; ++i) stage.Pass(1.0 / 60);
    Lobby().OpenSubScreen(SceneNameConstants::PawnShopLobby);
    stage.Pass(0.5);
    EXPECT_NE(IsOpen(SceneNameConstants::CharScreenUI), IsOpen(SceneNameConstants::PawnShopLobby)) << frames;
    EXPECT_EQ(IsOpen(SceneNameConstants::PawnShopController), IsOpen(SceneNameConstants::PawnShopLobby)) << frames;
  }
}

TEST_F(LobbyPawnShop, TheBadgeFollowsTheShelvesAndHidesInTheShop) {
  OpenLobby();
  stage.Pass(2);
  EXPECT_EQ(Badge(), "sell");
  auto& shop = stage.GetService<IPawnShopModel>();
  stage.Await(shop.PawnItems({{.Id = "item101", .Quantity = 1}}));
  stage.Pass(18);
  EXPECT_EQ(Badge(), "sell");
  stage.Pass(3);
  EXPECT_EQ(Badge(), "collect");
  Tap("PawnShop");
  EXPECT_EQ(Badge(), "none");
  Tap("Home");
  EXPECT_EQ(Badge(), "collect");
}

TEST_F(LobbyPawnShop, TheBadgeGoesWithTheLastItem) {
  stage.ChangePlayer([](auto& player) { player.storage[0].haulQuantity = 9; });
  OpenLobby([](LobbyController& lobby) { lobby.entrySteps = {}; });
  stage.Pass(2);
  EXPECT_EQ(Badge(), "sell");
  auto& haul = stage.GetService<HaulController>();
  stage.Await(haul.MoveItemsAndSellExcess({}, stage.Await(haul.FetchInventory()), false));
  stage.Pass(1);
  EXPECT_EQ(Badge(), "none");
}

TEST_F(LobbyPawnShop, TheBadgeWaitsForTheLevelThatOpensTheShop) {
  SetRank(1);
  auto& milestones = stage.GetService<MilestoneProgressionModel>();
  stage.Await(milestones.GetMilestones());
  OpenLobby();
  stage.Pass(2);
  EXPECT_EQ(Badge(), "none");
  milestones.SetNewRank(2);
  stage.Pass(1);
  EXPECT_EQ(Badge(), "sell");
}

TEST_F(LobbyPawnShop, AFailedRequestLeadsThroughTheRouterBackIntoTheShop) {
  OpenLobby();
  stage.Pass(2);
  const auto failRequest = [this] {
    stage.Services.Add({.Path = "/pawnshop", .Status = 404});
    EXPECT_THROW(stage.Await(stage.GetService<IPawnShopModel>().GetPawnShop()), RequestFailureException);
  };
  failRequest();
  stage.Pass(2);
  EXPECT_FALSE(IsOpen(RouterService::SceneName)) << "the shop isn't open";
  Tap("PawnShop");
  failRequest();
  stage.PassUntilShown("Cod.0001:PawnShopScreenFail - ");
  stage.Tap("Ok");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::PawnShopLobby); }, 60);
  EXPECT_TRUE(IsOpen(SceneNameConstants::Lobby));
}

class MatchStart : public LobbyTest {
 protected:
  static constexpr char Matchmaking[] = "/actions/request-room";

  MatchStart() { OpenLobby(); }

  void FailMatchmaking(int times) {
    stage.Services.Add({.Path = Matchmaking, .Times = times, .Status = 503});
    for (int i = 0; i < times; ++i) stage.ExpectLog("503");
  }
  int SeatRequests() const { return stage.Http.Count("GET", Matchmaking); }
  void PassUntilInMatch() {
    stage.PassUntil([] { return IsOpen(SceneNameConstants::GameMain); });
  }
};

TEST_F(MatchStart, ADoubleTapTakesOneSeatAndTheMatchLearnsItsArena) {
  int openings = 0;
  const Subscription listening = stage.GetService<SignalDispatcher>().AddListener<OnAuctionOpen>([&] { ++openings; });
  Lobby().InitEventAuction("City01", "", "");
  Lobby().InitAuction("City01", false, false, "", "");
  PassUntilInMatch();
  EXPECT_EQ(SeatRequests(), 1);
  EXPECT_EQ(openings, 1);
  const auto arena = stage.GetService<SignalBoard>().Consume<AuctionArenaParams>();
  ASSERT_TRUE(arena);
  EXPECT_EQ(arena->CityId, "City01");
  EXPECT_TRUE(arena->IsEvent);
  EXPECT_EQ(CountEvents("match_request arena=City01"), 1);
  EXPECT_EQ(CountEvents("powerup_select"), 1);
}

TEST_F(MatchStart, ARefusedSeatIsRequestedOnceAndTheLobbyShowsTheCoinsThatAreLeft) {
  stage.ChangePlayer([](auto& player) { player.currencies.softCurrency = 10; });  // spent on another device
  stage.ExpectLog("errors/42259");
  stage.Await(Lobby().InitAuction("City01", false, false, "", ""));
  EXPECT_EQ(SeatRequests(), 1);
  stage.Pass(2);
  EXPECT_EQ(stage.TextOf("SoftCurrency/Amount"), "10");
}

TEST_F(MatchStart, AfterThreeFailedAttemptsTheLobbyWorksAgain) {
  FailMatchmaking(3);
  const Task<> start = Lobby().InitAuction("City01", false, false, "", "");
  for (int attempt = 1; attempt <= 3; ++attempt) {
    stage.PassUntil([&] { return CountEvents("match_failed_to_connect error_message=") == attempt; }, 0.3);
    stage.Pass(0.4);
    EXPECT_EQ(SeatRequests(), attempt);
    EXPECT_TRUE(stage.Has("Taking your seat"));
  }
  stage.Await(start, 0.2);
  EXPECT_FALSE(stage.Has("Taking your seat"));
  EXPECT_EQ(CountEvents("match_request"), 0);
  PressBack();
  EXPECT_TRUE(IsOpen(SceneNameConstants::LeaveGamePopup));
  PressBack();

  FailMatchmaking(1);
  Lobby().InitAuction("City01", false, false, "", "");
  PassUntilInMatch();
  EXPECT_EQ(SeatRequests(), 5);
}

TEST_F(MatchStart, TheAttemptsLockTheCitySelectionAndLeaveItOpen) {
  stage.Tap("Play");
  stage.Pass(1);
  FailMatchmaking(3);
  const Task<> start = Lobby().InitAuction("City01", false, false, "", "");
  stage.TapAt(stage.Find("CitySelection/Back")->ScreenPosition());
  stage.Await(start);
  EXPECT_TRUE(IsOpen(SceneNameConstants::ProgressionUI));
  PressBack();
  EXPECT_FALSE(IsOpen(SceneNameConstants::ProgressionUI));
}

TEST_F(MatchStart, TheBackKeyGivesUpASilentMatchmaking) {
  stage.Tap("Play");
  stage.Pass(1);
  stage.Services.Add({.Path = Matchmaking, .Delay = 1000});
  const Task<> start = Lobby().InitAuction("City01", false, false, "", "");
  stage.Pass(1);
  PressBack();
  EXPECT_TRUE(start.IsFinished());
  EXPECT_FALSE(stage.Has("Taking your seat"));
  EXPECT_TRUE(IsOpen(SceneNameConstants::ProgressionUI));
  Lobby().InitAuction("City01", false, false, "", "");
  PassUntilInMatch();
  stage.ExpectLog("No response within 15 seconds");
  stage.Pass(20, 0.1);
  EXPECT_TRUE(IsOpen(SceneNameConstants::GameMain)) << "the first attempt has ended meanwhile";
}

TEST_F(MatchStart, TheBackKeyNeverLeavesASeatBehindThatCostsTheFee) {
  auto& connections = stage.GetService<AuctionConnectionService>();
  for (int frames = 0; frames < 12; ++frames) {
    System<Scenes>().Load("TestLobby");
    stage.Pass(1);
    Lobby().InitAuction("City01", false, false, "", "");
    for (int i = 0; i < frames; ++i) stage.Pass(1.0 / 60);
    stage.PressBack();
    stage.Pass(2);
    EXPECT_EQ(connections.GetConnectedRoom() != nullptr, IsOpen(SceneNameConstants::GameMain)) << frames;
    connections.DisposeCurrentRoom();
  }
}

TEST_F(MatchStart, NoAttemptStartsAfterTheLobbyHasGone) {
  FailMatchmaking(1);
  Lobby().InitAuction("City01", false, false, "", "");
  System<Scenes>().Unload("TestLobby");
  stage.Pass(1);
  EXPECT_EQ(SeatRequests(), 1);
}

TEST_F(MatchStart, ASeatThatArrivesAfterTheLobbyHasGoneStillLeadsIntoTheMatch) {
  stage.Services.Add({.Path = Matchmaking, .Delay = 0.5});
  Lobby().InitAuction("City01", false, false, "", "");
  System<Scenes>().Unload("TestLobby");
  PassUntilInMatch();
}

TEST_F(MatchStart, AnOfflineMatchOpensWithoutASeat) {
  RegisterIfMissing(SceneNameConstants::GameMainOffline, Layer::Screen);
  Lobby().InitAuction("city", true, false, "", "");
  stage.PassUntil([] { return IsOpen(SceneNameConstants::GameMainOffline); }, 0.1);
  EXPECT_FALSE(LobbyController::GetInstance());
  EXPECT_EQ(SeatRequests(), 0);
  EXPECT_FALSE(stage.GetService<SignalBoard>().Look<AuctionArenaParams>());
}

TEST_F(MatchStart, TheMatchDoesNotWaitForItsAnalytics) {
  stage.Services.Add({.Path = "/me", .Times = LocalServices::Trouble::Always, .Delay = 20});
  stage.GetService<CurrencyModel>().InvalidateCache();  // "powerup_select" needs the balances
  Lobby().InitAuction("City01", false, false, "", "");
  PassUntilInMatch();
  EXPECT_EQ(CountEvents("powerup_select"), 0);
  EXPECT_EQ(SeatRequests(), 1);
}

TEST_F(LobbyTest, BalancesThatCannotBeFetchedLeadToTheRouter) {
  OpenLobby();
  for (int retry = 0; retry < 4; ++retry) stage.ExpectLog("Error on request: retrying");
  stage.Services.Add({.Path = "/me", .Times = 5, .Status = 500});
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.PassUntil([] { return IsOpen(RouterService::SceneName); }, 60);
  EXPECT_FALSE(LobbyController::GetInstance());
}

TEST_F(LobbyTest, AKillDuringTheLeaguesIntroductionShowsItAgain) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_LEAGUE_ONBOARDING, false);
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 8; });
  for (int start = 0; start < 2; ++start) {
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Open(SceneNameConstants::Lobby);
    for (int i = 0; i < 300 && !IsOpen(SceneNameConstants::LeagueOnboardingPopup); ++i) stage.Pass(0.1);
    EXPECT_TRUE(IsOpen(SceneNameConstants::LeagueOnboardingPopup)) << start;
    stage.Kill();
    stage.LoadConfiguration();
  }
}

TEST_F(LobbyTest, ShowsTheNameAsThePlayerWroteIt) {
  stage.ChangePlayer([](LocalServices::Player& player) { player.profile.alias = "<b>Zoë</b>"; });
  stage.Await(stage.GetService<GameApiClient>().GetProfile());
  OpenLobby();
  EXPECT_TRUE(stage.Has("<b>Zoë</b>")) << "the name was read as markup";
}

TEST_F(LobbyTest, AProfilesPhotoCoversTheAvatarsFaceAndTheGuestPictureDoesNot) {
  OpenLobby();
  const PictureStyle& photo = stage.Get<Image>("Player/Photo").Style;
  EXPECT_FALSE(photo.picture);

  stage.ChangePlayer([](LocalServices::Player& player) { player.profile.picture = "https://photos.test/me.png"; });
  stage.Services.Add(
      {.Path = "/me.png", .Status = 200, .Body = EncodePng({.Width = 1, .Height = 1, .Rgba = {1, 2, 3, 4}})});
  stage.Await(stage.GetService<GameApiClient>().GetProfile());
  stage.Get<PlayerPanel>("Player").RefreshData();
  stage.PassUntil([&] { return photo.picture != nullptr; }, 1);
}

}  // namespace
}  // namespace Gavelon
