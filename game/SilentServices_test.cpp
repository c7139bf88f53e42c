#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/login/IKvLogin.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/router/RouterService.h"
#include "testing/ChestReveal.h"
#include "testing/GameStage.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

using LocalServices::Trouble;
using Testing::GameStage;
using Keys = PlayerPrefsConstants;

// The services that aren't needed to play. Prepare gives the game a reason to call them.
const struct {
  const char* Service;
  void (*Prepare)(GameStage& stage) = [](GameStage&) {};
} Services[] = {
    {"/remote-values"},
    {"/cratewyn/v1/ads*", [](GameStage&) { KvPlayerPrefs::Set(Keys::SHOULD_RETRY_CLAIM_AD_REWARD, true); }},
    {"/cratewyn/v1/catalog*"},
    {"/cratewyn/v1/pawn*"},
    {"/cratewyn/v1/avatar*", [](GameStage& stage) { stage.GetService<AvatarController>().DeleteCachedFiles(); }},
    {"/cratewyn/v1/characters*"},
    {"/cratewyn/v1/league*", [](GameStage&) { KvPlayerPrefs::Set(Keys::HAS_SHOWN_LEAGUE_ONBOARDING, false); }},
    {"/cratewyn/v1/gacha*",
     [](GameStage& stage) { stage.ChangePlayer([](auto& it) { it.chests["storesmall"] = 1; }); }},
    {"/actions/open"},  // the opening of the chest above
    {"/identity/authServer*", [](GameStage& stage) { stage.Await(KvApp::Login().Login(Providers::Facebook)); }},
    {"/cratewyn/v1/purchases", [](GameStage&) { Vendors::ScriptedBilling::Current().PayUnasked("gems1"); }},
};

class SilentServices : public testing::Test {
 protected:
  SilentServices() {
    stage.PlayToLobby();
    stage.AllowLog("Error getting the crossApp user token");
  }
  void Silence(const char* service) { stage.Services.Add({.Path = service, .Times = Trouble::Always, .Delay = 1000}); }
  double SecondsUntilPlayable() {
    const double start = System<Clock>().RealTime();
    stage.Pass(0.1);
    stage.WaitingFrame = 0.05;
    const auto isRevealing = [] { return System<Scenes>().IsLoaded(SceneNameConstants::GachaOpen); };
    stage.PassUntil([&] { return stage.CanTap("Play") || isRevealing(); }, 100);
    const double seconds = System<Clock>().RealTime() - start;
    if (isRevealing()) Testing::TapThroughReveal(stage);
    return seconds;
  }
  void ExpectPlayableWithin(double seconds) {
    stage.Restart();
    EXPECT_LT(SecondsUntilPlayable(), seconds) << "after a start";
    stage.GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
    EXPECT_LT(SecondsUntilPlayable(), seconds) << "after a match";
  }

  GameStage stage{Testing::StartAt::FirstFrame};
};

TEST_F(SilentServices, NoneOfThemKeepsThePlayerFromPlaying) {
  for (const auto& [service, prepare] : Services) {
    SCOPED_TRACE(service);
    prepare(stage);
    stage.Services.ClearTrouble();
    Silence(service);
    ExpectPlayableWithin(6);
  }
}

TEST_F(SilentServices, NorDoAllOfThemTogether) {
  for (const auto& [service, prepare] : Services) {
    prepare(stage);
    Silence(service);
  }
  ExpectPlayableWithin(15);
}

// A popup, and a button in it whose request gets no response.
const struct {
  const char* Opener;
  const char* Button;
  const char* Service;
} Waits[] = {{"Slot1", "Unlock", "/actions/unlock"}, {"BuyEnergy", "Pack1/Buy", "/purchase-energy"}};

TEST_F(SilentServices, APopupThatWaitsCanBeClosedAfterTenSeconds) {
  for (const auto& [opener, button, service] : Waits) {
    SCOPED_TRACE(service);
    Silence(service);
    for (const char* tapped : {opener, button}) {
      stage.PassUntil([&] { return stage.CanTap(tapped); }, 60);
      stage.Pass(1);
      stage.Tap(tapped);
    }
    stage.Pass(9, 0.1);
    EXPECT_FALSE(stage.CanTap("Close"));
    stage.Pass(2, 0.1);
    stage.Tap("Close");
    stage.Pass(1);
    EXPECT_FALSE(stage.Find(button));
  }
}

}  // namespace
}  // namespace Gavelon
