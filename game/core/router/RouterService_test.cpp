#include "game/core/router/RouterService.h"

#include <gtest/gtest.h>
#include <stdexcept>

#include "engine/core/Scenes.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

class RouterTest : public testing::Test {
 protected:
  RouterTest() {
    System<Scenes>().Register(RouterService::SceneName, [this](Object&) {
      const auto request = board.Consume<RoutingRequest>();
      if (failures-- > 0) throw std::runtime_error("No scene");
      opened.push_back(request->Source);
    });
  }

  std::vector<RoutingSource> TakeOpened() {
    stage.Pass(0.1);
    return std::exchange(opened, {});
  }

  using Sources = std::vector<RoutingSource>;
  Testing::Stage stage;
  SignalDispatcher& signals = GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>());
  SignalBoard& board = GameServices::RegisterService<SignalBoard>(std::make_unique<SignalBoard>());
  RouterService router{signals};
  Sources opened;
  int failures = 0;
};

TEST_F(RouterTest, RefusesASecondRequestWhileItOpens) {
  stage.ExpectLog("Multiple requests to open router");
  router.OpenRouter(RoutingSource::ResultSend);
  router.OpenRouter(RoutingSource::Disconnected);
  EXPECT_EQ(TakeOpened(), Sources{RoutingSource::ResultSend});
  router.OpenRouter(RoutingSource::Disconnected);
  EXPECT_EQ(TakeOpened(), Sources{RoutingSource::Disconnected});
}

TEST_F(RouterTest, OpensAgainAfterASceneThatFailed) {
  failures = 1;
  stage.ExpectLog("No scene");
  router.OpenRouter(RoutingSource::Initialization);
  EXPECT_EQ(TakeOpened(), Sources{});
  router.OpenRouter(RoutingSource::Initialization);
  EXPECT_EQ(TakeOpened(), Sources{RoutingSource::Initialization});
}

TEST_F(RouterTest, ShowsWhatTheServerWantsEvenWhenItWasReportedWhileTheRouterOpened) {
  for (int i = 0; i < 2; ++i) {
    router.OpenRouter(RoutingSource::Disconnected);
    signals.Dispatch<RequiredUpdateSignal>();
    signals.Dispatch<RequiredUpdateSignal>();
    EXPECT_EQ(TakeOpened().back(), RoutingSource::RequiredUpdate);

    router.OpenRouter(RoutingSource::Disconnected);
    signals.Dispatch<ServerMaintenanceSignal>();
    EXPECT_EQ(TakeOpened().back(), RoutingSource::ServerMaintenance);
  }
}

TEST_F(RouterTest, WinsAgainstAScreenThatLeadsOnInTheSameFrame) {
  System<Scenes>().Register("Lobby", [](Object&) {});
  signals.Dispatch<ServerMaintenanceSignal>();
  System<Scenes>().Load("Lobby");
  TakeOpened();
  EXPECT_TRUE(System<Scenes>().IsLoaded(RouterService::SceneName));
  EXPECT_FALSE(System<Scenes>().IsLoaded("Lobby"));
}

TEST_F(RouterTest, ShowsARequiredUpdateOnceButEveryMaintenance) {
  signals.Dispatch<RequiredUpdateSignal>();
  signals.Dispatch<RequiredUpdateSignal>();
  EXPECT_EQ(TakeOpened(), Sources{RoutingSource::RequiredUpdate});
  signals.Dispatch<RequiredUpdateSignal>();
  EXPECT_EQ(TakeOpened(), Sources{});

  signals.Dispatch<ServerMaintenanceSignal>();
  EXPECT_EQ(TakeOpened(), Sources{RoutingSource::ServerMaintenance});
  signals.Dispatch<ServerMaintenanceSignal>();
  EXPECT_EQ(TakeOpened(), Sources{RoutingSource::ServerMaintenance});
}

}  // namespace
}  // namespace Gavelon
