/*
 * Checks which analytics platforms a call on KvAnalytics reaches, and with what names and values.
 * Sinks stand in for the platforms and record what arrives; Received turns those records into
 * short lines of text, so that a whole call is compared with a few strings. Most tests share a
 * fixture with a stage, the analytics instance and the sinks, while the log test builds its own
 * stages. Further tests cover failing platforms, added ones, start-up, stored counters and the
 * text of the log.
 */
#include "framework/core/analytics/KvAnalytics.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <functional>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/core/PlatformInfo.h"
#include "engine/data/EngineStore.h"
#include "engine/data/Record.h"
#include "framework/core/analytics/KvAnalyticsEvent.h"
#include "framework/core/app/AppTracker.h"
#include "testing/Stage.h"
#include "vendors/analytics/AnalyticsSink.h"
#include "vendors/facebook/ScriptedFacebook.h"

namespace KvKit {
namespace {

using Lines = std::vector<std::string>;

// "event won price=2.5 city=London", one line a record.
Lines Received(const Vendors::AnalyticsSink& sink) {
  Lines lines;
  for (const auto& record : sink.Records()) {
    std::string line = record.Kind + " " + record.Name;
    for (const auto& [key, value] : record.Values) {
      // A value is either a number or text, and the quotes tell them apart: 2.5 sent as a number
      // gives price=2.5, while the same value sent as text gives price='2.5'.
      const double* number = std::get_if<double>(&value);
      // Four significant digits hide the rounding of floats: 0.99f becomes about 0.9900000095 as a
      // double, yet prints as 0.99.
      line += number ? fmt::format(" {}={:.4g}", key, *number) : fmt::format(" {}='{}'", key, std::get<0>(value));
    }
    lines.push_back(line);
  }
  return lines;
}

// Carries the same name and parameters as the literal events below, so that Submit() can be held
// to the same expected lines as SendEvent.
struct Won final : KvAnalyticsEvent {
  Won() {
    AddParameter("price", 2.5);
    AddParameter("city", "London");
  }
  std::string EventName() const override { return "won"; }
};

class KvAnalyticsTest : public testing::Test {
 protected:
  // Declared first, because members are constructed in this order and the two references below are
  // looked up when the stage already exists.
  Testing::Stage stage;
  KvAnalytics& analytics = KvAnalytics::Instance();
  Vendors::AnalyticsSinks& sinks = System<Vendors::AnalyticsSinks>();
};

TEST_F(KvAnalyticsTest, EachCallReachesItsPlatforms) {
  // The SetScreen row needs an open scene: its expected record has the scene's name, LobbyUI, as
  // the key and the given screen, Lobby, as the value.
  System<Scenes>().Register("LobbyUI", [](Object&) {});
  stage.Open("LobbyUI");

  // One call and what each sink must hold after it. An empty list is a check too: that platform
  // must receive nothing.
  struct Case {
    std::function<void()> send;
    Lines facebook, backend, attribution, marketing;
  };
  const Lines event = {"event won price=2.5 city='London'"};
  // Without a platform list, an event goes to Facebook, the backend and marketing. Naming
  // Attribution replaces the first two, but marketing still gets the event. The "twice" row sends
  // one key two times: Facebook and marketing keep the later value, 0, while the backend receives
  // both in order. A property sent to Facebook alone arrives nowhere, since Facebook's back end
  // has no user properties.
  const Case cases[] = {
      {[&] { analytics.SendEvent("won", {{"price", 2.5}, {"city", "London"}}); }, event, event, {}, event},
      {[] { Won().Submit(); }, event, event, {}, event},
      {[&] { analytics.SendEvent("won", {{"price", 2.5}, {"city", "London"}}, {"Attribution"}); },
       {},
       {},
       {"event won price='2.5' city='London'"},
       event},
      {[&] { analytics.SendEvent("twice", {{"a", true}, {"a", false}}); },
       {"event twice a=0"},
       {"event twice a=1 a=0"},
       {},
       {"event twice a=0"}},
      {[&] { analytics.SetUserProperty("level", "7"); }, {}, {"property level value='7'"}, {}, {}},
      {[&] { analytics.SetUserProperty("level", "7", {"Facebook"}); }, {}, {}, {}, {}},
      {[&] { analytics.SetUserId("u1"); }, {}, {}, {}, {"user u1"}},
      {[&] { analytics.SetScreen("Lobby"); }, {}, {"event screen_view LobbyUI='Lobby'"}, {}, {}},
      {[&] { analytics.LogPurchase("p", 0.99f, "USD", true); },
       {"purchase  amount=0.99 currency='USD'"},
       {},
       {"event af_purchase af_revenue='0.99' af_content_type='p' af_content_id='p' af_currency='USD'"},
       {"purchase p currency='USD' amount=0.99 product_name='p' product_category='iap' quantity=1 unit_price=0.99"}},
      {[&] { analytics.LogPurchase("p", 0.99f, "USD", false); }, {}, {}, {}, {}},
      {[&] {
         // The flag stays set for the rest of the test, so this row has to be the last. The same
         // purchase that reached three platforms above now reaches none.
         System<PlatformInfo>().IsDebugBuild = true;
         analytics.LogPurchase("p", 0.99f, "USD", true);
       },
       {},
       {},
       {},
       {}},
  };
  for (const Case& each : cases) {
    // Adds the row's index, counted from 0, to a failure message.
    SCOPED_TRACE(&each - cases);
    // The rows share the sinks, so each starts by removing what the row before has left.
    for (auto* sink : {&sinks.Facebook, &sinks.Backend, &sinks.Attribution, &sinks.Marketing}) sink->Clear();
    each.send();
    EXPECT_EQ(Received(sinks.Facebook), each.facebook);
    EXPECT_EQ(Received(sinks.Backend), each.backend);
    EXPECT_EQ(Received(sinks.Attribution), each.attribution);
    EXPECT_EQ(Received(sinks.Marketing), each.marketing);
  }
}

TEST_F(KvAnalyticsTest, APlatformThatFailsOrIsUnknownStopsNoOther) {
  sinks.Facebook.Failure = "no session";
  stage.ExpectLog("Facebook failed: no session");
  stage.ExpectLog("no analytics platform Elsewhere");
  // The failing and the unknown platform are listed ahead of Backend, so Backend's event shows
  // that neither ended the sending. Marketing isn't listed and receives the event all the same.
  analytics.SetDefaultPlatforms({"Facebook", "Elsewhere", "Backend"});
  analytics.SendEvent("won");
  EXPECT_EQ(Received(sinks.Backend), Lines{"event won"});
  EXPECT_EQ(Received(sinks.Marketing), Lines{"event won"});
}

TEST_F(KvAnalyticsTest, AnAddedPlatformGetsPausesAndValidStorePurchases) {
  // Analytics takes ownership of the recorder, so it writes to a list that the test keeps and can
  // read afterwards.
  struct Recorder final : IAnalyticsSystem {
    explicit Recorder(Lines& target) : calls(target) {}
    void SendEvent(const std::string&, const std::vector<AnalyticsParameter>&) override {}
    void LogStorePurchase(const Vendors::StoreProduct& product, const std::string& id, bool isRestored) override {
      calls.push_back(fmt::format("{} {} {}", product.Id, id, isRestored));
    }
    void OnApplicationPause(bool pause) override { calls.push_back(pause ? "paused" : "resumed"); }
    Lines& calls;
  };
  Lines calls;
  analytics.AddSystem("Recorder", std::make_unique<Recorder>(calls), false);
  System<AppEvents>().Paused();
  System<AppEvents>().Resumed();
  // Only t1 may arrive: t2 is passed as not valid, and t3 is valid but comes after the switch to a
  // debug build.
  analytics.LogPurchase(true, {.Id = "gems"}, "t1", true);
  analytics.LogPurchase(false, {.Id = "gems"}, "t2", false);
  System<PlatformInfo>().IsDebugBuild = true;
  analytics.LogPurchase(true, {.Id = "gems"}, "t3", false);
  EXPECT_EQ(calls, (Lines{"paused", "resumed", "gems t1 true"}));
}

TEST_F(KvAnalyticsTest, FacebookAndAttributionAreStarted) {
  stage.Runtime().Provide<Assets>(stage.DataFolder());
  ASSERT_TRUE(WriteFile(stage.DataFolder() / "BuildConfig/Mine.json", JsonObject("iosAppId", "17", "gcmNumber", "42")));
  Object& tracker = System<Scenes>().CreateObject("AppTracker");
  tracker.Add<AppTracker>();
  // Time has to pass before the checks: AppTracker adds the AttributionTracker only in Started(),
  // and Facebook is activated by a task.
  stage.Pass(0.1);
  EXPECT_TRUE(static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>()).IsActivated);
  EXPECT_EQ(sinks.Attribution.AppId, System<PlatformInfo>().BundleId);
  EXPECT_EQ(tracker.Get<AttributionTracker>()->Settings.IosAppId, "17");
  EXPECT_EQ(tracker.Get<AttributionTracker>()->Settings.GcmNumber, "42");
}

TEST_F(KvAnalyticsTest, ACountedPropertyGoesOnAfterARestart) {
  System<EngineStore>().SetInt("user_property_wins", 2);  // as the last run has left it
  // The backend must get the new total and not the increment: 2 stored plus 2 added gives 4, which
  // is also written back to the store.
  analytics.IncrementUserProperty("wins", 2);
  EXPECT_EQ(Received(sinks.Backend), Lines{"property wins value='4'"});
  EXPECT_EQ(System<EngineStore>().Int("user_property_wins"), 4);
}

TEST(KvAnalyticsLog, OnlyBuildsOfDevelopersPrintValues) {
  const std::pair<bool, Lines> cases[] = {
      {false, {"[won:\n    price: 2.5,\n    city: London]", "Setting user property name to Ada"}},
      {true, {"[won:]", "Setting user property name"}},
  };
  for (const auto& [isRelease, printed] : cases) {
    // The rounds need different build settings, so each makes its own stage with its own
    // configuration file and its own log, instead of using the fixture.
    Testing::Stage build;
    build.Runtime().Provide<Assets>(build.DataFolder());
    ASSERT_TRUE(WriteFile(build.DataFolder() / "BuildConfig/Mine.json", JsonObject("isRelease", isRelease)));
    KvAnalytics::Instance().SendEvent("won", {{"price", 2.5}, {"city", "London"}});
    KvAnalytics::Instance().SetUserProperty("name", "Ada");
    EXPECT_EQ(build.Log(), printed);
  }
}

TEST_F(KvAnalyticsTest, UniqueTextsNameTheDeviceAndTheTime) {
  const std::string text = KvAnalytics::GenerateUniqueString();
  // This is the predictable part: the device's id and the local time, to the second.
  const std::string known = "test-device" + System<Clock>().LocalNow().Format("MM/dd/yyyy HH:mm:ss");
  EXPECT_TRUE(text.starts_with(known)) << text;
  // "test-device" has 11 characters and the time 19, so the whole text has 11 + 19 + 10 = 40.
  EXPECT_EQ(text.size(), known.size() + 10);
  // Two calls within the same second share the known part, so the last ten characters have to make
  // the difference.
  EXPECT_NE(text, KvAnalytics::GenerateUniqueString());
}

}  // namespace
}  // namespace KvKit
