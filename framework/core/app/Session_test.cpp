#include "framework/core/app/Session.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "framework/core/app/AppAnalytics.h"
#include "framework/core/app/Install.h"
#include "framework/core/app/KvRealWorldClocks.h"
#include "framework/core/app/Rating.h"
#include "testing/RecordedAnalytics.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

using Reports = std::vector<std::string>;

class AppTest : public testing::Test {
 protected:
  Testing::Stage stage;
  Testing::RecordedAnalytics analytics;
};

TEST_F(AppTest, AStartSaysHowLongItTookAndWhetherThereIsANetwork) {
  AppAnalytics appAnalytics(analytics);
  appAnalytics.LogInstall(InternetStatus::Online, false, TimeSpan::FromMilliseconds(1234.5));
  appAnalytics.LogInstall(InternetStatus::Offline, false, TimeSpan::FromMilliseconds(1235.5));
  EXPECT_EQ(analytics.Reports, (Reports{"kv_install device_status=online resumed_app=0 load_duration_mili=1234",
                                        "kv_install device_status=offline resumed_app=0 load_duration_mili=1236"}));
}

TEST_F(AppTest, OnlyALongAbsenceBeginsANewSession) {
  Session session(1800, analytics);
  int starts = 0;
  const auto listening = session.SessionStart.Listen([&] { ++starts; });
  session.Initialize();
  EXPECT_EQ(analytics.Reports, (Reports{"kv_session_start device_status=online resumed_app=1 load_duration_mili=0",
                                        "cumulative_sessions += 1"}));

  const auto leaveFor = [&](double seconds) {
    session.NotifyAppPause();
    stage.Pass(seconds, seconds);
    session.NotifyGotFocus();
    session.NotifyAppResume();
    return std::exchange(starts, 0);
  };
  session.NotifyGotFocus();
  EXPECT_EQ(std::exchange(starts, 0), 1) << "nobody was away";
  EXPECT_EQ(leaveFor(1799.2), 0);
  EXPECT_EQ(leaveFor(1799.9), 0);
  EXPECT_EQ(leaveFor(1800.2), 1) << "once, though focus and app both come back";
}

TEST_F(AppTest, AnInstallationIsNewInItsFirstRunOnly) {
  EXPECT_TRUE(Install::IsInstall());
  EXPECT_TRUE(Install::IsInstall());
  stage.Restart();
  EXPECT_FALSE(Install::IsInstall());
}

TEST_F(AppTest, TheRatingPromptStaysAwayAfterARatingOrARefusal) {
  System<Scenes>().Register("RateUs", [](Object&) {});
  Rating rating("https://store.example/app", analytics);
  const auto showsPrompt = [&] {
    rating.ShowRatingPopUp("RateUs");
    stage.Pass(0.1);
    const bool isShown = System<Scenes>().IsLoaded("RateUs");
    System<Scenes>().Unload("RateUs");
    stage.Pass(0.1);
    return isShown;
  };
  rating.LaterButton();
  EXPECT_TRUE(showsPrompt());
  rating.RateButton();
  EXPECT_FALSE(showsPrompt());
  rating.ClearUserRatingHistory();
  EXPECT_TRUE(showsPrompt());
  rating.NeverButton();
  EXPECT_FALSE(showsPrompt());
  EXPECT_EQ(analytics.Reports, (Reports{"kv_rating rating=later", "kv_rating rating=rate", "kv_rating rating=never"}));
  EXPECT_EQ(System<PlatformInfo>().OpenedAddresses, Reports{"https://store.example/app"});
}

TEST_F(AppTest, ClocksRunInCyclesAndOverRestarts) {
  KvRealWorldClocks().SetClock("chest", 600);
  stage.Pass(300, 10);
  stage.Restart();
  KvRealWorldClocks clocks;
  const auto chest = clocks.GetClock("chest");
  ASSERT_TRUE(chest);
  EXPECT_NEAR(chest->Progress(), 0.5, 0.001);
  EXPECT_NEAR(chest->RemainingCycleTimeInSeconds(), 300, 0.1);
  stage.Pass(1180, 10);
  EXPECT_NEAR(chest->RemainingTime().TotalSeconds(), -880, 0.1);
  EXPECT_NEAR(chest->ElapsedCycleTimeInSeconds(), 280, 0.1);
  EXPECT_NEAR(chest->RemainingCycleTimeInSeconds(), 320, 0.1);

  clocks.RemoveClock("chest");
  clocks.RemoveClock("chest");
  EXPECT_FALSE(clocks.GetClock("chest"));
  EXPECT_FALSE(KvRealWorldClocks().GetClock("chest"));
}

}  // namespace
}  // namespace KvKit
