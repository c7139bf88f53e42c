#include "game/startup/LastGameUser.h"

#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/RequestSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(LastGameUser, OnlyAGuestWithoutAnAccountHasEndedWhenAnotherPlayerFollows) {
  Testing::GameStage stage;
  auto& auth = KvApp::Auth();
  auto& last = stage.GetService<LastGameUser>();
  GameUserChangedSignal change;
  stage.GetService<SignalDispatcher>().AddListener<GameUserChangedSignal>(
      last, [&](const GameUserChangedSignal& signal) { change = signal; });
  const auto followsNewGuest = [&] {
    const std::string previous = auth.GetGameUserId();
    auth.LogoutGameUser();
    stage.Await(auth.LoginWithInstallation());
    EXPECT_TRUE(last.IsNewGuest());
    last.Check();
    EXPECT_FALSE(last.IsNewGuest());
    EXPECT_EQ(change.previousUser, previous);
    return change.hasPreviousEnded;
  };
  last.Check();
  EXPECT_EQ(change.previousUser, "");
  EXPECT_FALSE(change.hasPreviousEnded);
  EXPECT_TRUE(followsNewGuest());

  stage.Await(auth.LoginWithFacebook("7.token", "7"));  // the guest links an account, and logs out in the lobby
  stage.Pass(0.1);
  EXPECT_FALSE(followsNewGuest());

  stage.Await(auth.LoginWithFacebook("7.token", "7"));  // this guest is replaced by the account
  last.Check();
  EXPECT_TRUE(change.hasPreviousEnded);
}

}  // namespace
}  // namespace Gavelon
