#include "framework/services/notifications/KvNotificationSystem.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "framework/core/persistence/LibraryDatabase.h"
#include "testing/Stage.h"
#include "vendors/analytics/AnalyticsSink.h"
#include "vendors/notifications/LocalNotifications.h"

namespace KvKit {
namespace {

using Titles = std::vector<std::string>;

class NotificationTest : public testing::Test {
 protected:
  static KvNotificationSystem& Game() { return KvNotificationSystem::Instance(); }
  static Vendors::RecordedNotifications& Device() {
    return static_cast<Vendors::RecordedNotifications&>(System<Vendors::ILocalNotifications>());
  }
  static Titles TitlesOf(const std::vector<Vendors::DeviceNotification>& all) {
    Titles titles;
    for (const auto& one : all) titles.push_back(one.Title);
    return titles;
  }
  static const std::deque<Vendors::AnalyticsRecord>& Reports() {
    return System<Vendors::AnalyticsSinks>().Backend.Records();
  }

  Testing::Stage stage;
};

TEST_F(NotificationTest, ComeWhenTheyAreDueUntilThePlayerIsBack) {
  Game().Send({200, "Sold", "Your vase is sold!", 3600, "PawnShop"});
  Game().Send({300, "Season", "It ends soon.", 7200, "League"});
  Game().Send({200, "Sold again", "Your lamp is sold!", 9000, "PawnShop"});
  Game().Send({400, "Taken back", "", 10, "League"});
  Game().CancelNotification(*Game().GetNotification(400));
  EXPECT_EQ(Game().GetNotification(400), nullptr);
  EXPECT_EQ(Game().GetNotification(200)->title, "Sold") << "the earlier one";
  EXPECT_EQ(Device().Waiting().front().Due, System<Clock>().UtcNow() + TimeSpan::FromHours(2));
  EXPECT_EQ(TitlesOf(Device().Waiting()), (Titles{"Season", "Sold again"}));

  stage.Pass(7300, 100);
  EXPECT_EQ(TitlesOf(Device().Shown()), Titles{"Season"});

  // The game has been ended meanwhile, and is started again.
  stage.Restart();
  EXPECT_EQ(TitlesOf(Device().Waiting()), Titles{"Sold again"});
  EXPECT_NE(Game().GetNotification(200), nullptr);
  EXPECT_EQ(TitlesOf(Device().Shown()), Titles{});
  Game().CleanNotifications();
  EXPECT_EQ(TitlesOf(Device().Waiting()), Titles{});
  EXPECT_EQ(Game().GetNotification(200), nullptr);
}

TEST_F(NotificationTest, CancellingForgetsOneRecord) {
  const KvLocalNotification vase{200, "Vase", "", 60, "PawnShop"}, lamp{200, "Lamp", "", 60, "PawnShop"};
  for (const auto& notification : {vase, lamp, vase}) Game().Send(notification);
  Game().CancelNotification(lamp);
  EXPECT_EQ(TitlesOf(Device().Waiting()), Titles{});
  Game().CancelNotification(vase);
  ASSERT_NE(Game().GetNotification(200), nullptr);
  EXPECT_EQ(Game().GetNotification(200)->title, "Vase");
  Game().CancelNotification(vase);
  EXPECT_EQ(Game().GetNotification(200), nullptr);
}

TEST_F(NotificationTest, AreThePlayersChoice) {
  System<PlatformInfo>().Kind = Platform::Ios;
  EXPECT_FALSE(Game().IsNotificationAllowed());
  System<PlatformInfo>().Kind = Platform::Android;
  EXPECT_TRUE(Game().IsNotificationAllowed());
  Game().DisableNotifications();
  Game().Send({100, "Come back", "", 60, "RetentionDays"});
  EXPECT_TRUE(Device().Waiting().empty());
  EXPECT_EQ(Game().GetNotification(100), nullptr);
  EXPECT_EQ(Reports().back().Name, "kv_change_local_notification");
  EXPECT_EQ(Reports().back().Values, (Vendors::AnalyticsValues{{"tlocal_notification", 0.0}}));

  stage.Restart();
  EXPECT_FALSE(Game().IsNotificationAllowed());
  Game().EnableNotifications();
  EXPECT_TRUE(Game().IsNotificationAllowed());
}

TEST_F(NotificationTest, TheOneThatOpenedTheGameIsReported) {
  SetLocalOffset(TimeSpan::FromHours(0));
  Game().Send({300, "Cratewyn", "Miami waits", 3600, "Progression"});
  EXPECT_FALSE(Game().WasAppLaunchedByNotification());

  stage.Restart();
  Device().OpenedBy = 300;
  EXPECT_TRUE(Game().WasAppLaunchedByNotification());
  EXPECT_EQ(Reports().back().Name, "kv_notifications_clicked");
  EXPECT_EQ(Reports().back().Values,
            (Vendors::AnalyticsValues{{"is_local", 1.0},
                                      {"notification_id",
                                       "[KvLocalNotification: id=300, type=Progression, title=Cratewyn, message=Miami "
                                       "waits, secondsToTrigger=3600, fireDate=-1336834048, soundName=]"},
                                      {"notification_type", "Progression"}}));
  SetLocalOffset(std::nullopt);

  stage.Restart();
  Device().OpenedBy = 7;
  EXPECT_EQ(Game().LaunchedNotificationId(), 7);
  EXPECT_TRUE(Reports().empty()) << "it isn't one of ours";
}

TEST_F(NotificationTest, BadRecordsCostOnlyThemselves) {
  stage.ExpectLog("Cant create a notification with a negative id!");
  EXPECT_TRUE(KvLocalNotification(-1, "Title", "Message", 60, "QA").title.empty());

  LibraryDatabase::Instance().InsertData(KvObjectToDisk{"_KvNotifications", R"([{"id": "none"}])"});
  stage.ExpectLog("Exception on deserialize KvNotification.");
  stage.ExpectLog("No saved notification were found");
  Game().Send({1, "Title", "Message", 60, "QA"});
  EXPECT_EQ(TitlesOf(Device().Waiting()), Titles{"Title"});
}

}  // namespace
}  // namespace KvKit
