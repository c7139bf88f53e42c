#include "game/core/scenes/SceneFlowController.h"

#include <gtest/gtest.h>
#include <stdexcept>

#include "testing/Stage.h"

namespace Gavelon {
namespace {

class SceneFlowTest : public testing::Test {
 protected:
  SceneFlowTest() {
    for (const char* scene : {"Lobby", "Store", "Shelves", "Catalog"})
      System<Scenes>().Register(scene, [this](Object&) { ++built; });
    for (const char* scene : {"Store", "Shelves", "Catalog"})
      panels.SetCallbackEventForScene(
          scene, [=, this] { calls.push_back(std::string("+") + scene); },
          [=, this] { calls.push_back(std::string("-") + scene); });
    stage.Open("Lobby");
    built = 0;
  }

  std::vector<std::string> TakeCalls() {
    stage.Pass(0.1);
    return std::exchange(calls, {});
  }

  using Calls = std::vector<std::string>;
  Testing::Stage stage;
  SceneFlowController panels{{{.SceneName = "Store"},
                              {.SceneName = "Shelves", .GroupId = "PawnShop", .IsGroupExclusive = true},
                              {.SceneName = "Catalog", .GroupId = "PawnShop", .IsGroupExclusive = true}}};
  Calls calls;
  int built = 0;
};

TEST_F(SceneFlowTest, OpensAPanelOnce) {
  const auto first = panels.LoadSceneAsync("Store");
  const auto second = panels.LoadSceneAsync("Store");  // a second tap in the same frame
  EXPECT_TRUE(second.IsRunning());
  EXPECT_EQ(TakeCalls(), Calls{"+Store"});
  EXPECT_TRUE(panels.IsSceneLoaded("Store"));
  ASSERT_TRUE(second.HasSucceeded());
  EXPECT_EQ(first.Result()->Name, "Store");
  EXPECT_EQ(first.Result(), second.Result());

  panels.LoadSceneAsync("Store");
  EXPECT_EQ(TakeCalls(), Calls{});
  EXPECT_EQ(built, 1);

  panels.UnloadSceneAsync("Store");
  panels.UnloadScenes();
  EXPECT_EQ(TakeCalls(), Calls{"-Store"});
  panels.UnloadSceneAsync("Store");
  EXPECT_EQ(TakeCalls(), Calls{});
}

TEST_F(SceneFlowTest, KeepsOnePanelOfAnExclusiveGroupOpen) {
  panels.LoadSceneAsync("Store");
  panels.LoadSceneAsync("Shelves");
  TakeCalls();
  panels.LoadSceneAsync("Catalog");
  EXPECT_EQ(TakeCalls(), (Calls{"+Catalog", "-Shelves"}));
  EXPECT_TRUE(panels.IsSceneLoaded("Store")) << "It isn't of the group";

  panels.UnloadScenesByGroup("PawnShop");
  TakeCalls();
  panels.LoadSceneAsync("Shelves");
  panels.LoadSceneAsync("Catalog");
  TakeCalls();
  EXPECT_NE(panels.IsSceneLoaded("Shelves"), panels.IsSceneLoaded("Catalog")) << "Two taps at once open one panel";
}

TEST_F(SceneFlowTest, SeesPanelsThatCloseThemselves) {
  panels.LoadSceneAsync("Store");
  TakeCalls();
  System<Scenes>().Unload("Store");
  EXPECT_EQ(TakeCalls(), Calls{});
  EXPECT_FALSE(panels.IsSceneLoaded("Store"));
  panels.LoadSceneAsync("Store");
  EXPECT_EQ(TakeCalls(), Calls{"+Store"});
}

TEST_F(SceneFlowTest, PreparesAPanelOnlyIfItOpens) {
  const auto prepare = [this] { calls.emplace_back("prepared"); };
  System<Scenes>().Load("Lobby");
  EXPECT_FALSE(stage.Await(panels.LoadSceneAsync("Store", prepare)));
  EXPECT_EQ(TakeCalls(), Calls{});
  panels.LoadSceneAsync("Store", prepare);
  panels.LoadSceneAsync("Store", prepare);
  EXPECT_EQ(TakeCalls(), (Calls{"prepared", "+Store"}));
}

TEST_F(SceneFlowTest, KnowsItsScenes) {
  EXPECT_THROW(panels.SetCallbackEventForScene("Lobby", nullptr), std::invalid_argument);
  EXPECT_TRUE(panels.LoadSceneAsync("Lobby").IsFinished());
  EXPECT_THROW(SceneFlowController({{.SceneName = "Twice"}, {.SceneName = "Twice"}}), std::invalid_argument);
}

}  // namespace
}  // namespace Gavelon
