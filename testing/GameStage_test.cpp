#include "testing/GameStage.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "engine/core/AppEvents.h"
#include "engine/data/EngineStore.h"
#include "engine/data/Files.h"
#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencyModel.h"

namespace Testing {
namespace {

using namespace Gavelon;
using Texts = std::vector<std::string>;

// Leaves every kind of trace that a game can.
void LeaveTraces(const std::string& name) {
  KvPlayerPrefs::Set(name, 1);
  System<EngineStore>().SetInt(name, 1);  // written by its destructor
  std::ignore = WriteFile(System<PlatformInfo>().DataFolder / "Files" / name, "");
  KvAnalytics::Instance().SendEvent(name);
  System<IHttp>().Send({.Url = "http://host/" + name});
}

Texts TracesOf(const GameStage& stage, const std::string& name) {
  Texts traces;
  if (KvPlayerPrefs::GetOrDefault(name, 0)) traces.push_back("database");
  if (System<EngineStore>().Has(name)) traces.push_back("store");
  if (exists(stage.DataFolder() / "Files" / name)) traces.push_back("file");
  if (std::ranges::count(stage.Events, name)) traces.push_back("event");
  if (stage.Http.Count("GET", "/" + name)) traces.push_back("request");
  return traces;
}

struct ClosingScreen : Component {
  void Created() override {
    System<AppEvents>().Quitting.Listen(*this, [] { LeaveTraces("quitting"); });
  }
  void Destroyed() override { LeaveTraces("destroyed"); }
};

void Play(GameStage& stage) {
  System<Scenes>().CreateObject("Screen").Add<ClosingScreen>();
  LeaveTraces("playing");
  stage.Pass(0.1);
}

TEST(GameStage, AScreenMayReportItsEndWhenTheTestEnds) {
  GameStage stage;
  Play(stage);
}

TEST(GameStage, ARestartKeepsWhatTheGameSavesOnItsWayOut) {
  GameStage stage;
  Play(stage);
  stage.Restart();
  EXPECT_EQ(TracesOf(stage, "playing"), (Texts{"database", "store", "file", "event", "request"}));
  EXPECT_EQ(TracesOf(stage, "quitting"), (Texts{"database", "store", "file", "event"}));
  EXPECT_EQ(TracesOf(stage, "destroyed"), (Texts{"database", "store", "file", "event"}));
}

TEST(GameStage, AKillKeepsOnlyWhatWasOnDiskOrSent) {
  GameStage stage;
  Play(stage);
  stage.Kill();
  stage.Pass(1);
  EXPECT_EQ(TracesOf(stage, "playing"), (Texts{"database", "file", "event", "request"}));
  EXPECT_EQ(TracesOf(stage, "quitting"), Texts{});
  EXPECT_EQ(TracesOf(stage, "destroyed"), Texts{});
}

TEST(GameStage, TheNextStartHasTheSamePlayerAndNewServices) {
  for (const StartAt start : {StartAt::SignedIn, StartAt::FirstFrame}) {
    GameStage stage(start);
    const auto energy = [&] {
      if (start == StartAt::FirstFrame) stage.PlayToLobby();
      return stage.Await(stage.GetService<CurrencyModel>().Get())->Energy;
    };
    EXPECT_EQ(energy(), stage.StoredPlayer().currencies.energy);
    stage.ChangePlayer([](auto& player) { player.currencies.energy = 71; });
    stage.Kill();
    EXPECT_EQ(energy(), 71);
    stage.ChangePlayer([](auto& player) { player.currencies.energy = 72; });
    stage.Restart();
    EXPECT_EQ(energy(), 72);
    KvAnalytics::Instance().SendEvent("last", {{"count", 2.0}});
    EXPECT_EQ(stage.Events.back(), "last count=2");
  }
}

TEST(GameStage, AFaultOfTheServicesIsAnErrorOnTheConsole) {
  GameStage stage;
  stage.ChangePlayer([](auto& player) { player.version = 1000; });
  stage.ExpectLog("The local services failed");
  EXPECT_THROW(stage.Await(stage.GetService<GameApiClient>().GetProfile()), RequestFailureException);
}

TEST(GameStage, AnAwaitThatTimesOutFailsAndEndsItsTest) {
  Stage stage;
  const Completion<std::string> never;
  bool hasThrown = false;
  const auto await = [&] {
    try {
      stage.Await(never.Task(), 1);
    } catch (const std::runtime_error&) {
      hasThrown = true;
    }
  };
  EXPECT_NONFATAL_FAILURE(await(), "within 1 seconds");
  EXPECT_TRUE(hasThrown);
}

}  // namespace
}  // namespace Testing
