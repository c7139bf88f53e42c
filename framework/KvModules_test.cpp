/*
 * Starts the framework against in-process services and checks what survives a restart. Start does
 * the same steps for a first and a second launch, and the tests then read the recorded events,
 * clocks and preferences. One test restarts with intact data, the other with damaged data.
 */
#include "framework/core/app/KvModules.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/net/InProcessHttp.h"
#include "framework/core/app/IKvRealWorldClocks.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "localservices/Services.h"
#include "testing/Stage.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace KvKit {
namespace {

// The whole framework as a game starts it, with the local game services behind it.
class FrameworkTest : public testing::Test {
 protected:
  void Start() {
    // The replacement for HTTP must be there before Initialize, so that requests made during the
    // start reach the local services.
    stage.Runtime().Provide<IHttp, InProcessHttp>([this](const HttpRequest& call) { return services.Handle(call); });
    System<Scenes>().Register("Game", [](Object&) {});
    KvApp::Initialize({.GameFirstScene = "Game"});
    stage.PassUntil([] { return System<Scenes>().IsLoaded("Game"); });
  }

  static std::vector<std::string> Events() {
    std::vector<std::string> names;
    for (auto& record : System<Vendors::AnalyticsSinks>().Backend.Records())
      if (record.Kind == "event") names.push_back(record.Name);
    return names;
  }

  // The services are declared first, so they outlive the stage whose HTTP handler uses them. Their
  // clock reads the stage only when it is called, after both exist.
  LocalServices::Services services{{.Now = [this] { return stage.Runtime().Get<Clock>().UtcNow(); }}};
  Testing::Stage stage;
};

TEST_F(FrameworkTest, StartsWithAllItsModules) {
  Start();
  EXPECT_EQ(std::ranges::count(Events(), "kv_install"), 1);
  EXPECT_EQ(std::ranges::count(Events(), "kv_session_start"), 1);
  KvApp::Clocks().SetClock("chest", 600);
  stage.Restart();
  Start();
  // The install event belongs to the first launch only, while a session starts again.
  EXPECT_EQ(std::ranges::count(Events(), "kv_install"), 0);
  EXPECT_EQ(std::ranges::count(Events(), "kv_session_start"), 1);
  EXPECT_TRUE(KvApp::Clocks().GetClock("chest"));
}

TEST_F(FrameworkTest, StartsWhateverItsStoredValuesHoldNow) {
  Start();
  KvApp::Clocks().SetClock("chest", 600);
  stage.Restart();
  std::vector<KvUserPrefs> preferences = KvPlayerPrefs::GetAllUserPrefs();
  // Guards against a loop that damages nothing and so proves nothing.
  ASSERT_GE(preferences.size(), 3u);
  for (KvUserPrefs& preference : preferences) {
    preference.data = "{\"not\": [";
    LibraryDatabase::Instance().InsertData(preference);
    // The messages are announced before Start, which causes them.
    stage.ExpectLog("The preference " + preference.id + " can't be read");
  }
  for (const char* key : {"_KvRealWorldClocks", "_Kv_PrivacyPolicyConsentState"}) {
    LibraryDatabase::Instance().InsertData(KvObjectToDisk{key, "7,"});
    stage.ExpectLog(std::string("The stored object ") + key + " can't be read");
  }
  Start();
  EXPECT_FALSE(KvApp::Clocks().GetClock("chest"));
  // The unreadable date was replaced by today's. An absent one would give the default DateTime and
  // fail.
  EXPECT_EQ(KvPlayerPrefs::Get("kv_creation_date", DateTime()), System<Clock>().LocalNow().Date());
}

}  // namespace
}  // namespace KvKit
