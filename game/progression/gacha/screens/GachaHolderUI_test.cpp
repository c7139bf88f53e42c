#include "game/progression/gacha/screens/GachaHolderUI.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/gacha/GachaController.h"
#include "testing/ChestReveal.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

// As older versions have stored them.
struct OldClaim {
  std::string GameUserId, Path, Body, Key, Chest;
};
BOOST_DESCRIBE_STRUCT(OldClaim, (), (GameUserId, Path, Body, Key, Chest))
struct OldClaims {
  std::vector<OldClaim> Claims;
};
BOOST_DESCRIBE_STRUCT(OldClaims, (), (Claims))

// The chests of the lobby, by taps.
class LobbyChestsTest : public testing::Test {
 protected:
  LobbyChestsTest() { stage.LoadConfiguration(); }

  // Opens the lobby with these chests in the row, all locked. They have the ids "1", "2" and so on.
  void OpenLobby(const std::vector<std::string>& chestIds, std::function<void(LocalServices::Player&)> change = {}) {
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.chestSlots.clear();
      for (const std::string& chest : chestIds)
        player.chestSlots.push_back(
            {std::to_string(player.chestSlots.size() + 1), player.id, chest, "LOCKED", DateTime()});
      if (change) change(player);
    });
    stage.GetService<GachaController>().InvalidateCache();
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Open(SceneNameConstants::Lobby);
    stage.Pass(1);
  }
  void OpenFullLobby(int pendingChest) {
    OpenLobby({"basic", "basic", "basic", "basic"}, [&](auto& player) {
      player.pendingChest = pendingChest;
      player.currencies.hardCurrency = 100;
    });
  }
  void OfferPendingChest(int index) {
    OpenFullLobby(index);
    stage.PassUntilShown("There was no free slot");
  }
  void Unlock(const char* slot) {
    stage.Tap(slot);
    stage.PassUntilShown("Start unlocking");
    stage.Tap("Unlock");
    stage.Pass(1);
  }
  void TapThroughReveal() {
    Testing::TapThroughReveal(stage);
    stage.Pass(1);
  }
  static bool IsRevealing() { return System<Scenes>().IsLoaded(SceneNameConstants::GachaOpen); }
  // What the top bar and the characters' screen show, and what the server has.
  std::string Shown() {
    int tokens = 0;
    for (const auto& character : *stage.Await(stage.GetService<CharacterModel>().GetCharacters()))
      tokens += character.tokens;
    return stage.TextOf("SoftCurrency/Amount") + " " + stage.TextOf("HardCurrency/Amount") + " " +
           std::to_string(tokens);
  }
  std::string Stored() {
    const auto player = stage.StoredPlayer();
    int tokens = 0;
    for (const auto& [id, character] : player.characters) tokens += character.tokens;
    return fmt::format("{} {} {}", player.currencies.softCurrency, player.currencies.hardCurrency, tokens);
  }
  int Openings() const { return stage.Http.Count("POST", "/actions/open"); }

  Testing::GameStage stage;
};

TEST_F(LobbyChestsTest, AChestIsUnlockedTurnsReadyByItselfAndOpensWithoutAPopup) {
  OpenLobby({"steamer", "steamer", "basic", "basic"});
  EXPECT_EQ(stage.TextOf("Slot1/Start"), "Tap to start");
  Unlock("Slot1");
  EXPECT_FALSE(stage.Has("Tap to start")) << "one at a time";
  EXPECT_EQ(stage.TextOf("Slot1/TimeLeft"), "59:58");
  stage.Tap("Slot2");
  stage.PassUntilShown("Open now");
  EXPECT_EQ(stage.TextOf("OpenNow/Price"), "6") << "a locked chest, while another one is being unlocked";
  stage.PressBack();
  stage.Pass(50 * 60, 1);
  EXPECT_EQ(stage.TextOf("Slot1/HurryPrice"), "1");

  const size_t requests = stage.Http.Requests.size();
  stage.Pass(10 * 60, 1);
  EXPECT_TRUE(stage.Has("Open!"));
  EXPECT_EQ(stage.Http.Requests.size(), requests) << "the row asks for nothing while it counts down";
  stage.Http.Latency = 0.5;
  stage.Tap("Slot1");
  stage.Tap("Slot1");
  TapThroughReveal();
  EXPECT_FALSE(IsRevealing());
  EXPECT_EQ(Openings(), 1);
  EXPECT_EQ(Shown(), Stored());
  EXPECT_EQ(stage.TextOf("Slot1/UnlockTime"), "1h") << "the second chest has moved up";
}

TEST_F(LobbyChestsTest, TheInfoPopupTellsWhatAChestGives) {
  OpenLobby({"steamer"});
  stage.Tap("Slot1");
  stage.PassUntilShown("Start unlocking");
  for (const char* text : {"Steamer Trunk", "Rare guaranteed", "900 - 3600", "3 - 12", "14", "1h"})
    EXPECT_TRUE(stage.Has(text)) << text;
}

TEST_F(LobbyChestsTest, WithOneGemTooFewAPackIsOfferedAndTheChestOpensAfterIt) {
  OpenLobby({"steamer"}, [](auto& player) { player.currencies.hardCurrency = 0; });
  Unlock("Slot1");
  stage.Pass(50 * 60, 1);
  stage.Tap("Slot1");
  stage.PassUntilShown("Open now");
  stage.Pass(0.3);
  stage.Tap("OpenNow");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::PopupBuyCurrencyPack); });
  stage.Pass(1);
  stage.PressBack();
  stage.Pass(1);
  EXPECT_EQ(Openings(), 0);
  EXPECT_TRUE(stage.Has("Open now")) << "the popup stays";

  stage.Tap("OpenNow");
  stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::PopupBuyCurrencyPack); });
  stage.Pass(1);
  stage.Tap("Offer/Buy");
  stage.Pass(1);
  stage.Tap("Pay");
  TapThroughReveal();
  EXPECT_EQ(Openings(), 1);
  const auto opened = std::ranges::find_if(stage.Events, [](auto& event) { return event.starts_with("gacha_open "); });
  ASSERT_NE(opened, stage.Events.end());
  EXPECT_TRUE(opened->ends_with(" currency_value=1")) << *opened;
  EXPECT_EQ(Shown(), Stored());
}

TEST_F(LobbyChestsTest, AnOpenPopupCountsDownWithoutRequestsAndCloses) {
  OpenLobby({"steamer"});
  Unlock("Slot1");
  stage.Tap("Slot1");
  stage.PassUntilShown("Open now");
  stage.Services.Add({.Path = "/gacha-timer", .Times = LocalServices::Trouble::Always, .Status = 500});
  stage.AllowLog("Request Failure!");
  stage.GetService<GachaController>().InvalidateCache();
  stage.Pass(1);
  const size_t requests = stage.Http.Requests.size();
  stage.Pass(20 * 60, 1);
  EXPECT_EQ(stage.TextOf("OpenNow/Price"), "4");
  EXPECT_EQ(stage.Http.Requests.size(), requests);
  stage.Pass(40 * 60, 1);
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PopupGachaInfo));
}

TEST_F(LobbyChestsTest, AFailedUnlockKeepsThePopupAndALostOpeningLeavesNoChest) {
  OpenLobby({"wooden"});
  stage.Services.Add({.Path = "/actions/unlock", .Status = 400});
  stage.ExpectLog("Request Failure!");
  Unlock("Slot1");
  EXPECT_TRUE(stage.Has("Start unlocking"));
  stage.Tap("Unlock");
  stage.Pass(3601, 1);

  stage.Services.Add({.Path = "/actions/open", .Times = 8, .Drop = true});
  stage.AllowLog("Request Failure!");
  stage.Tap("Slot1");
  stage.Pass(10);
  EXPECT_FALSE(IsRevealing());
  EXPECT_FALSE(stage.Has("Open!"));
  EXPECT_TRUE(stage.Has("Win a match"));
  EXPECT_EQ(Shown(), Stored());
}

TEST_F(LobbyChestsTest, ThePendingChestIsOfferedUntilItIsPaidForOrLetGo) {
  const auto enter = [&] {
    OpenLobby({"basic", "basic", "basic", "basic"}, [](auto& player) {
      player.pendingChest = 0;
      player.currencies.hardCurrency = 1;  // just enough
    });
    stage.PassUntilShown("There was no free slot");
  };
  const auto isOffered = [&] { return System<Scenes>().IsLoaded(SceneNameConstants::PopupGachaPending); };
  enter();
  stage.Tap("PopupGachaFullSlots/Close");
  stage.Pass(1);
  EXPECT_FALSE(isOffered());
  EXPECT_EQ(stage.StoredPlayer().pendingChest, 0) << "it waits for a slot";

  enter();
  stage.Tap("OpenNow");
  TapThroughReveal();
  EXPECT_EQ(stage.StoredPlayer().pendingChest, -1);
  EXPECT_EQ(Shown(), Stored());

  enter();
  const int gems = stage.StoredPlayer().currencies.hardCurrency;
  stage.Services.Add({.Path = "/pending/open", .Drop = true});
  stage.ExpectLog("retrying");
  stage.Tap("OpenNow");
  TapThroughReveal();
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, gems - 1) << "a repeated request opens and costs nothing";
  EXPECT_EQ(Shown(), Stored());

  enter();
  EXPECT_TRUE(stage.Get<Button>("Discard").IsCostly);
  stage.Tap("Discard");
  stage.Pass(1);
  EXPECT_FALSE(isOffered());
  EXPECT_EQ(stage.StoredPlayer().pendingChest, -1);
}

TEST_F(LobbyChestsTest, BoughtChestsOpenOneAfterTheOtherWhenTheLobbyOpens) {
  OpenLobby({}, [](auto& player) { player.chests = {{"storesmall", 3}, {"levelup", 1}}; });
  for (int left = 3; left >= 0; --left) {
    EXPECT_TRUE(IsRevealing()) << left;
    TapThroughReveal();
  }
  EXPECT_FALSE(IsRevealing());
  EXPECT_EQ(Openings(), 4);
  stage.Tap("Play");
}

// Only the response to the opening says what was in the chest.
TEST_F(LobbyChestsTest, WhatWasInAChestIsShownOnceAlsoAfterAKill) {
  for (const double secondsAfterTap : {0.1, 0.7, 1.5, 4.0}) {
    SCOPED_TRACE(secondsAfterTap);
    OpenLobby({"basic"}, [&](auto& player) {
      player.chestSlots = {{std::to_string(secondsAfterTap), player.id, "basic", "OPENING", player.savedAt}};
    });
    stage.Http.Latency = 0.5;
    stage.Tap("Slot1");
    stage.Pass(secondsAfterTap);
    for (const bool isSeen : {false, true}) {
      stage.Kill();
      stage.LoadConfiguration();
      stage.Open(SceneNameConstants::Lobby);
      if (!isSeen) TapThroughReveal();
    }
    stage.Pass(5);
    EXPECT_FALSE(IsRevealing() || stage.Has("Open!"));
    EXPECT_EQ(Shown(), Stored());
  }
}

TEST_F(LobbyChestsTest, AChestThatOpensAfterItsPopupHasClosedIsRevealed) {
  for (const double delay : {12.2, 20.0}) {  // while the popup closes, and later
    SCOPED_TRACE(delay);
    OpenLobby({"basic", "basic"});
    Unlock("Slot1");
    stage.Services.Add({.Path = "/actions/open", .Delay = delay});
    stage.Tap("Slot1");
    stage.PassUntilShown("Open now");
    stage.Pass(0.3);
    stage.Tap("OpenNow");
    stage.Pass(12, 0.05);
    stage.PressBack();
    TapThroughReveal();
    EXPECT_EQ(Shown(), Stored());
  }
}

TEST_F(LobbyChestsTest, ASilentOpeningLeavesTheOtherChestsUsable) {
  OpenLobby({"basic", "basic"}, [](auto& player) { player.chestSlots.front().state = "OPENING"; });
  const int gems = stage.StoredPlayer().currencies.hardCurrency;
  stage.Services.Add({.Path = "/1/actions/open", .Delay = 25});
  stage.Tap("Slot1");
  stage.Pass(11);
  stage.Tap("Slot2");
  stage.PassUntilShown("Open now");
  stage.Pass(0.3);
  stage.Tap("OpenNow");
  for (int i = 0; i < 2; ++i) TapThroughReveal();
  EXPECT_EQ(Openings(), 2);
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, gems - 1);
  EXPECT_EQ(Shown(), Stored());
}

TEST_F(LobbyChestsTest, AChestThatIsOpenedAgainBeforeTheResponseIsRevealedOnce) {
  OpenLobby({"basic", "basic"});
  Unlock("Slot1");
  stage.Services.Add({.Path = "/actions/open", .Delay = 20});
  for (int i = 0; i < 2; ++i) {
    stage.Tap("Slot1");
    stage.PassUntilShown("Open now");
    stage.Pass(0.3);
    stage.Tap("OpenNow");
    if (i == 0) stage.Pass(12);
    if (i == 0) stage.PressBack();
    stage.Pass(1);
  }
  TapThroughReveal();
  stage.Pass(15);
  EXPECT_FALSE(IsRevealing());
  EXPECT_EQ(Shown(), Stored());
}

// By closing the popup, the player has decided against the purchase.
TEST_F(LobbyChestsTest, APaymentThatHasNotArrivedIsNotMadeLater) {
  const auto enter = [&] {
    OpenLobby({"basic", "basic", "basic", "basic"}, [](auto& player) { player.pendingChest = 0; });
    stage.PassUntilShown("There was no free slot");
  };
  enter();
  const std::string before = Stored();
  stage.Services.Add({.Path = "/pending/open", .Times = 8, .Status = 503});
  stage.AllowLog("Request Failure!");
  stage.Tap("OpenNow");
  stage.Pass(40);
  stage.Tap("PopupGachaFullSlots/Close");
  enter();
  EXPECT_EQ(Stored(), before);
}

TEST_F(LobbyChestsTest, NorIsItRequestedWhenTheChestHasBeenOpenedForFree) {
  OpenLobby({"basic"});
  Unlock("Slot1");
  stage.Services.Add({.Path = "/actions/open", .Times = 8, .Status = 503});
  stage.AllowLog("Request Failure!");
  stage.Tap("Slot1");
  stage.PassUntilShown("Open now");
  stage.Pass(0.3);
  stage.Tap("OpenNow");
  stage.Pass(40);
  stage.Tap("PopupGachaInfo/Close");
  stage.Services.ClearTrouble();
  stage.Pass(300, 1);
  stage.Tap("Slot1");
  TapThroughReveal();
  stage.Http.Requests.clear();
  stage.Open(SceneNameConstants::Lobby);
  stage.Pass(3);
  EXPECT_EQ(stage.Http.Count("POST", "/actions/open"), 0);
}

TEST_F(LobbyChestsTest, NorIsItMadeWhileTheSlotsAreUnknown) {
  stage.AllowLog("Request Failure!");
  OpenLobby({"basic", "basic", "basic", "basic"}, [](auto& player) { player.pendingChest = 0; });
  stage.PassUntilShown("There was no free slot");
  const std::string before = Stored();
  stage.Services.Add({.Path = "/pending/open", .Times = 8, .Status = 503});
  stage.Tap("OpenNow");
  stage.Pass(40);
  stage.Kill();
  stage.Services.ClearTrouble();
  stage.Services.Add({.Path = "/gacha-timer", .Times = LocalServices::Trouble::Always, .Status = 500});
  stage.LoadConfiguration();
  stage.Open(SceneNameConstants::Lobby);
  stage.Pass(10);
  EXPECT_EQ(Stored(), before);
}

// It doesn't say what it costs.
TEST_F(LobbyChestsTest, NorIsOneThatAnOlderVersionHasStored) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::EARNED_CLAIMS,
                     OldClaims{{{KvApp::Auth().GetGameUserId(), "/gacha-timer/1/actions/open", "{\"paying\": true}",
                                 "5a7e2c1e-0000-4000-8000-000000000000", "basic"}}});
  OpenLobby({"basic"});
  stage.Pass(5);
  EXPECT_EQ(Openings(), 0);
}

// Nobody has asked the player whether to pay for the next one.
TEST_F(LobbyChestsTest, NorIsItMadeForTheChestThatWaitsAfterADiscardedOne) {
  stage.AllowLog("Request Failure!");
  for (const bool isSilent : {false, true})
    for (const bool isDiscardLost : {false, true}) {
      SCOPED_TRACE(fmt::format("silent {}, discard lost {}", isSilent, isDiscardLost));
      OfferPendingChest(0);
      stage.Services.Add(
          {.Path = "/pending/open", .Times = isSilent ? 3 : 6, .Status = 503, .Delay = isSilent ? 29.0 : 0.0});
      stage.Tap("OpenNow");
      stage.Pass(12, 0.1);
      if (isSilent) {
        stage.PressBack();
        OfferPendingChest(0);
      }
      if (isDiscardLost) stage.Services.Add({.Path = "/pending/discard", .Times = 3, .Drop = true});
      stage.Tap("Discard");
      stage.Pass(5);
      EXPECT_EQ(stage.StoredPlayer().pendingChest, -1);
      stage.Services.Add({.Path = "/gacha-timer", .Times = 3, .Status = 503});
      OpenFullLobby(11);
      stage.Pass(120, 0.1);
      EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 100);
      stage.Services.ClearTrouble();
    }
}

TEST_F(LobbyChestsTest, APaidChestIsRevealedAlsoWhenTheNextOneHasComeBefore) {
  stage.AllowLog("Request Failure!");
  OfferPendingChest(0);
  stage.Services.Add({.Path = "/pending/open", .Times = 6, .Drop = true});
  stage.Services.Add({.Path = "/gacha-timer", .Times = 3, .Status = 503});
  stage.Tap("OpenNow");
  stage.Pass(15);
  stage.Services.ClearTrouble();
  stage.Tap("Discard");  // the popup couldn't know
  stage.Pass(1);
  OfferPendingChest(11);
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 100);
  stage.Tap("Discard");
  stage.Pass(1);
  OpenFullLobby(-1);
  TapThroughReveal();
  EXPECT_EQ(Shown(), Stored());
}

TEST_F(LobbyChestsTest, AChestWhoseResponseCameToAnotherPlayerIsRevealedToItsOwn) {
  const auto logIn = [&](const std::string& user) {
    stage.Await(KvApp::Auth().LoginWithFacebook(user + ".token", user));
  };
  stage.AllowLog("Request Failure!");
  logIn("fb1");
  OpenLobby({"basic"}, [](auto& player) { player.chestSlots.front().state = "OPENING"; });
  stage.Services.Add({.Path = "/actions/open", .Delay = 5});
  stage.Tap("Slot1");
  stage.Pass(1);
  logIn("fb2");
  stage.Pass(10);
  EXPECT_FALSE(IsRevealing());
  logIn("fb1");
  stage.Open(SceneNameConstants::Lobby);
  TapThroughReveal();
  EXPECT_EQ(Shown(), Stored());
}

TEST_F(LobbyChestsTest, AChestThatOpensAfterTheLobbyHasClosedIsRevealedInTheNextOne) {
  OpenLobby({"basic"}, [](auto& player) { player.chestSlots.front().state = "OPENING"; });
  stage.Services.Add({.Path = "/actions/open", .Delay = 5});
  stage.Tap("Slot1");
  stage.Pass(1);
  stage.Open(SceneNameConstants::AvatarCustomizationScene);
  stage.Pass(1);
  stage.Open(SceneNameConstants::Lobby);
  TapThroughReveal();
  EXPECT_EQ(Shown(), Stored());
}

TEST_F(LobbyChestsTest, AfterTheIntroductionTheFirstChestFallsIntoItsSlotOnce) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_GACHA_INTRO, false);
  for (const bool isFirst : {true, false}) {
    OpenLobby({"basic"});
    EXPECT_EQ(stage.Find("FirstChest") != nullptr, isFirst);
    stage.Pass(3);
    EXPECT_FALSE(stage.Find("FirstChest"));
    stage.Tap("Slot1");
    stage.PassUntilShown("Start unlocking");
  }
}

TEST_F(LobbyChestsTest, ABoughtChestThatCannotBeOpenedWaitsForTheNextEntry) {
  stage.Services.Add({.Path = "/actions/open", .Times = 8, .Status = 503});
  stage.AllowLog("Request Failure!");
  OpenLobby({}, [](auto& player) { player.chests = {{"storesmall", 1}}; });
  stage.Pass(9);
  EXPECT_FALSE(IsRevealing());
  stage.Tap("Play");
  OpenLobby({});
  EXPECT_TRUE(IsRevealing());
}

}  // namespace
}  // namespace Gavelon
