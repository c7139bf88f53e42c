/*
 * Checks the reminders from the quiet hours' arithmetic up to whole runs of the game. The run
 * tests send focus events through a staged game and read what is left waiting on the recorded
 * device. The provider tests mostly build a provider directly, after changing the preferences,
 * remote values or player data that it reads. The league tests feed a season through the server's
 * answer and let the controller schedule it, so they also cover its numbering and its quiet hours.
 */
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/localization/Localization.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/notifications/LocalNotificationController.h"
#include "game/notifications/PawnShopNotification.h"
#include "game/notifications/ProgressionNotification.h"
#include "game/notifications/RetentionDaysNotification.h"
#include "game/pawnshop/shop/PawnShopModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"
#include "vendors/notifications/LocalNotifications.h"

namespace Gavelon {
namespace {

using Testing::GameStage;
using Texts = std::vector<std::string>;

// What waits on the device, as "100 in 24:00 Player1, the dust misses you."
Texts Waiting() {
  Texts texts;
  for (const auto& one :
       static_cast<Vendors::RecordedNotifications&>(System<Vendors::ILocalNotifications>()).Waiting()) {
    // Rounding hides the moments that pass between scheduling and looking: 1439.99 minutes are
    // shown as 24:00.
    const double minutes = std::round((one.Due - System<Clock>().UtcNow()).TotalMinutes());
    const int whole = static_cast<int>(minutes);
    texts.push_back(Format("{0} in {1}:{2:00} {3}", one.Id, whole / 60, whole % 60, one.Message));
  }
  return texts;
}

// A period may run over midnight: from 23:30 it is half an hour to midnight and eight more to
// 08:00, so 08:30. The start belongs to the quiet hours, so 22:00:00 waits the full ten hours,
// while 21:59:59 doesn't wait. At the end and just after it the wait is zero.
TEST(QuietHours, MoveWhatIsDueInThemToTheirEnd) {
  const LocalNotificationConfig overMidnight{22, 0, 8, 0}, atNight{1, 0, 6, 0};
  const struct {
    LocalNotificationConfig quiet;
    const char* due;
    const char* wait;
  } cases[] = {
      {overMidnight, "23:30:00", "08:30:00"}, {overMidnight, "07:00:00", "01:00:00"},
      {overMidnight, "08:00:00", "00:00:00"}, {overMidnight, "08:00:01", "00:00:00"},
      {overMidnight, "21:59:59", "00:00:00"}, {overMidnight, "22:00:00", "10:00:00"},
      {atNight, "03:00:00", "03:00:00"},      {atNight, "06:00:01", "00:00:00"},
  };
  for (const auto& [quiet, due, wait] : cases)
    EXPECT_EQ(WaitForQuietEnd(*TimeSpan::Parse(due), quiet).ToText(), wait) << due;
}

// ---- leaving the game and coming back, from its first frame

TEST(Reminders, ANewPlayerGetsThemAfterLeavingAndNoneAfterComingBack) {
  GameStage stage(Testing::StartAt::FirstFrame);
  stage.PlayToLobby();
  const std::string name = stage.TextOf("Player/Name");
  // The first three come from one provider that gives them all the id 100, so the controller
  // counts on to 101 and 102. The list is in the order of the ids, not of the times: 300 is due
  // before 101.
  const Texts all{"100 in 24:00 " + name + ", somebody just lost the key to a lot. Interested?",
                  "101 in 72:00 " + name + ", the dust misses you.",
                  "102 in 168:00 " + name + ", your seat at the auction has been empty all week.",
                  "300 in 48:00 " + name + ", there are cities that you haven't bid in yet."};
  auto& app = System<AppEvents>();
  app.LostFocus();
  EXPECT_EQ(Waiting(), all);
  app.GotFocus();
  EXPECT_EQ(Waiting(), Texts{});

  app.LostFocus();
  EXPECT_EQ(Waiting().size(), all.size());
  // What is scheduled belongs to the device and outlasts the game's process, so the count stays
  // the same.
  stage.Kill();
  EXPECT_EQ(Waiting().size(), all.size());
  System<AppEvents>().GotFocus();  // before the game has its services
  // The focus came too early for anyone to cancel, so the list can only become empty here if the
  // new controller clears it when it is built.
  stage.PlayToLobby();
  EXPECT_EQ(Waiting(), Texts{});

  // No focus was lost before this restart, so the reminders that wait afterwards come from
  // quitting itself.
  stage.Restart();
  EXPECT_EQ(Waiting().size(), all.size()) << "a player who quits has left, too";
  stage.PlayToLobby();
  System<AppEvents>().LostFocus();
  // This time the focus was lost first. The count must stay the same, because scheduling again on
  // quitting must not double the reminders.
  stage.Restart();
  EXPECT_EQ(Waiting().size(), all.size()) << "quitting in the background changes nothing";
  stage.PlayToLobby();

  stage.GetService<LocalNotificationController>().DisableNotifications();
  System<AppEvents>().LostFocus();
  EXPECT_EQ(Waiting(), Texts{});
}

// Without a profile there is neither a name nor a cached milestone, so the texts without a name
// are expected and the progression reminder (300) is absent.
TEST(Reminders, DontNameAPlayerWhoLeavesAtTheLogin) {
  GameStage stage(Testing::StartAt::FirstFrame);
  for (const char* button : {"Accept", "PlayAsGuest"}) {
    stage.PassUntil([&] { return stage.CanTap(button); }, 60);
    // Only the first button is tapped. The loop then waits until the guest login is offered and
    // leaves it untouched, which keeps the player at the login.
    if (button == std::string_view("Accept")) stage.Tap(button);
  }
  System<AppEvents>().LostFocus();
  EXPECT_EQ(Waiting(),
            (Texts{"100 in 24:00 Somebody just lost the key to a lot. Interested?", "101 in 72:00 The dust misses you.",
                   "102 in 168:00 Your seat at the auction has been empty all week."}));
  // Goes through the whole localization, so a new text with the placeholder fails here until it
  // has a variant without a name.
  for (const std::string& key : Localization::Keys())
    if (Localization::Get(key).contains("{Player_Name}")) EXPECT_TRUE(Localization::Contains(key + "_NoName")) << key;
}

// ---- each provider

class NotificationProviders : public testing::Test {
 protected:
  // The profile is fetched first because it holds the name, which the expected texts below show as
  // "Guest".
  NotificationProviders() { stage.Await(stage.GetService<GameApiClient>().GetProfile()); }

  // A stack that lies on a shelf until then.
  void PutOnSale(std::initializer_list<double> minutes) {
    // Replaces all that is pawned, so each call starts from an empty shop. The ids are made from
    // the minutes, so the same number twice would give two sales one id.
    stage.ChangePlayer([&](LocalServices::Player& player) {
      player.pawned.clear();
      for (const double each : minutes)
        player.pawned.push_back({.id = Format("sale{0}", each),
                                 .itemId = "item101",
                                 .quantity = 1,
                                 .state = "WORN",
                                 .slotType = "permanent",
                                 .ends = System<Clock>().UtcNow() + TimeSpan::FromMinutes(each),
                                 .customerId = "customer1"});
    });
    // The change above is made to the stored player. The model has to be initialized again before
    // its timers show the new sales.
    stage.LoadConfiguration();
    stage.Await(stage.GetService<PawnShopModel>().Init());
  }
  static Texts SalesIn(Texts texts) {
    // The controller asks all its providers, so the others' reminders are removed by a word that
    // the pawn shop's text contains.
    std::erase_if(texts, [](const std::string& text) { return !text.contains("Customers"); });
    return texts;
  }
  template <class Provider, class... Arguments>
  static Texts MessagesOf(Arguments&&... arguments) {
    // Builds a new provider for each call, since the constructors read the preferences and the
    // remote values. It is asked without the controller, so the ids aren't renumbered and the
    // quiet hours don't apply.
    Texts texts;
    for (const auto& one : Provider(arguments...).OnApplicationLoseFocusNotificationsList())
      texts.push_back(Format("{0} {1} {2}", one.type, one.secondsToTrigger, one.message));
    return texts;
  }

  GameStage stage;
};

TEST_F(NotificationProviders, TheSaleThatEndsFirstIsAnnouncedAMinuteLater) {
  const auto& reminder = stage.GetService<PawnShopNotification>();
  PutOnSale({10, 130.5, 45.5});
  // The sale of 45.5 minutes counts as 46, its whole minutes plus one. A minimum of 30 leaves out
  // the one of 10 minutes, 47 leaves only the one of 130.5, which counts as 131, and 132 leaves
  // none.
  EXPECT_EQ(reminder.GetPawnShopNotification(30)->secondsToTrigger, 46 * 60);
  EXPECT_EQ(reminder.GetPawnShopNotification(47)->secondsToTrigger, 131 * 60);
  EXPECT_FALSE(reminder.GetPawnShopNotification(132));

  auto& controller = stage.GetService<LocalNotificationController>();
  controller.SendNotifications();
  // Slightly less than ten minutes are left by now, so nine whole minutes plus one give 0:10. The
  // configured minimum must let this sale pass, which the default of 30 wouldn't.
  EXPECT_EQ(SalesIn(Waiting()), Texts{"200 in 0:10 Customers are waiting at your counter."});
  controller.CleanNotifications();
  // Its end is at 23:30, so it is announced in the morning.
  System<Clock>().SetUtcNow(System<Clock>().UtcNow().Date() + TimeSpan::FromMinutes(22 * 60 + 44.5));
  PutOnSale({45});
  controller.SendNotifications();
  // From 22:44 it is 9:16 to about eight in the morning; without the quiet hours the text would
  // show about 45 minutes.
  EXPECT_TRUE(SalesIn(Waiting()).at(0).contains(" in 9:16 "));
}

TEST_F(NotificationProviders, TheDaysSinceTheFirstSessionChooseTheMessages) {
  const auto daysLater = [&](int days) {
    // The date has to be stored before the provider is built, because its constructor reads it and
    // would otherwise take today.
    KvPlayerPrefs::Set(PlayerPrefsConstants::FIRST_SESSION_DATE,
                       System<Clock>().UtcNow().Date() - TimeSpan::FromDays(days));
    return MessagesOf<RetentionDaysNotification>().size();
  };
  EXPECT_EQ(daysLater(0), 3);
  EXPECT_EQ(daysLater(1), 2);
  EXPECT_EQ(daysLater(2), 0);
  EXPECT_EQ(daysLater(3), 1);
  // The first session then lies five days in the future. The difference of -5 is raised to 0, so
  // the messages of the first day apply.
  EXPECT_EQ(daysLater(-5), 3) << "the device's clock was set back";
}

TEST_F(NotificationProviders, EachLeavingBringsAReminderAfterTwoDays) {
  stage.LoadConfiguration();
  auto& milestones = stage.GetService<MilestoneProgressionModel>();
  const auto messagesWith = [&](int trophies) {
    // Credits only the difference, so the player ends up with exactly this many trophies whatever
    // the call before has left.
    stage.Credit("trophies", trophies - stage.StoredPlayer().currencies.trophies);
    // The provider reads only cached milestones, so the old balance is dropped and the milestones
    // are fetched again before it is asked.
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Await(milestones.GetMilestones());
    return MessagesOf<ProgressionNotification>(milestones);
  };
  EXPECT_EQ(messagesWith(50), Texts{"Progression 172800 Guest, there are cities that you haven't bid in yet."});
  // A single trophy more changes the message, because another rank now counts as the one just
  // reached.
  EXPECT_EQ(messagesWith(51), Texts{"Progression 172800 Guest, somewhere a box is waiting to be opened."});
  EXPECT_EQ(messagesWith(100).size(), 1);
}

TEST_F(NotificationProviders, AMalformedRemoteValueCostsOnlyItsOwnReminder) {
  stage.RemoteValues["RetentionDaysLocalNotification"] = R"([
      5, {"RuleDays": 0, "DaysToTrigger": 1}, {"RuleDays": 0, "I2Message": "NoSuchText", "DaysToTrigger": 1},
      {"RuleDays": 0, "I2Message": "Notification_Retention1", "DaysToTrigger": "soon"},
      {"I2Message": "Notification_Retention3", "DaysToTrigger": "3"}])";
  // Only the last rule is left. Its missing RuleDays counts as 0, which is today, and its "3" is
  // read as a number: 3 * 86400 = 259200 seconds. The value "soon" can't be read as a number and
  // "NoSuchText" has no text, so each costs just its own rule.
  EXPECT_EQ(MessagesOf<RetentionDaysNotification>(), Texts{"RetentionDays 259200 Guest, the dust misses you."});

  stage.RemoteValues["ProgressionLocalNotification"] = "[{]";
  // Built after the value was changed, since the messages are read only once, in the constructor.
  const ProgressionNotification withoutMessages(stage.GetService<MilestoneProgressionModel>());
  EXPECT_FALSE(withoutMessages.GetProgressionLocalNotificationForCity(1, 10));

  PutOnSale({45});
  auto& database = stage.GetService<SQLDatabase>();
  const auto sale = [&](const char* value) {
    stage.RemoteValues["PawnShopLocalNotification"] = value;
    return MessagesOf<PawnShopNotification>(stage.GetService<PawnShopModel>(), database).size();
  };
  // Without TriggerMinutes the default of 30 applies, and the sale of 45 minutes passes it.
  EXPECT_EQ(sale(R"({"I2Message": "Notification_PawnShop"})"), 1);
  EXPECT_EQ(sale(R"({"TriggerMinutes": 30})"), 0) << "the player would read an error text";
}

// The hours count from the start of the test, so a negative StartsIn is a season that already
// runs. Name becomes part of the test's name.
struct LeagueCase {
  const char* Name;
  double StartsIn, EndsIn;  // hours
  int Position;             // 0: not in this season
  Texts Expected;
};

class LeagueReminders : public testing::TestWithParam<LeagueCase> {};

TEST_P(LeagueReminders, FollowTheSeason) {
  GameStage stage;
  const auto& [name, startsIn, endsIn, position, expected] = GetParam();
  const DateTime now = System<Clock>().UtcNow();
  const std::string season = JsonObject("id", "s7", "startDate", now + TimeSpan::FromHours(startsIn), "endDate",
                                        now + TimeSpan::FromHours(endsIn));
  const std::string group = position ? "wood-s7-1" : "";
  const std::string row = JsonObject("userId", "me", "position", position);
  stage.Services.Add({.Path = "/league/player",
                      .Status = 200,
                      .Body = R"({"league": )" + season + R"(, "playerLeague": {"id": "me", "group": ")" + group +
                              R"(", "scores": [)" + row + "]}}"});
  // The first profile starts the league's query. The second is for the same user and must not
  // start another, which the count of one request below checks.
  stage.Await(stage.GetService<GameApiClient>().GetProfile());
  stage.Await(stage.GetService<GameApiClient>().GetProfile());
  // Gives the query time to finish, as nothing here can await it.
  stage.Pass(1);
  EXPECT_EQ(stage.Http.Count("GET", "/league/player"), 1);
  stage.GetService<LocalNotificationController>().SendNotifications();
  Texts league = Waiting();
  // Compares as text: what begins with 1, 2 or 3 sorts before "4", so only the league's reminders
  // stay.
  std::erase_if(league, [](const std::string& text) { return text < "4"; });
  EXPECT_EQ(league, expected);
}

// In "Running" the end's own id 401 is lower than 403, which was used just before, so it becomes
// 404. In "TenthPlace" the last call would be due at 4 - 4 = 0 hours, which is no longer ahead, so
// the end keeps 401. In "NinthPlace" the second day is past as well, at -30 + 24 = -6 hours. In
// "EndsAtNight" the last call after 11 hours and the end after 15 both move to 20, and only the
// end is sent.
INSTANTIATE_TEST_SUITE_P(
    , LeagueReminders,
    testing::Values(LeagueCase{"Running",
                               -1,
                               100,
                               1,
                               {"400 in 23:00 You were leading the league. Your rivals have noticed.",
                                "403 in 96:00 Last call! The league season is about to end.",
                                "404 in 100:00 The season is over. You were in the lead when you left!"}},
                    LeagueCase{"TenthPlace",
                               -1,
                               4,
                               10,
                               {"400 in 23:00 One good lot could turn your season around.",
                                "401 in 4:00 The season is over. Come and see your prize."}},
                    LeagueCase{"NinthPlace", -30, 3, 9, {"401 in 3:00 The season is over. Come and see your prize."}},
                    LeagueCase{
                        "EndsAtNight", -30, 15, 9, {"401 in 20:00 The season is over. Come and see your prize."}},
                    LeagueCase{"NotInIt", 5, 100, 0, {"402 in 5:00 A new league season has begun. Gavels up!"}}),
    [](const auto& test) { return test.param.Name; });

}  // namespace
}  // namespace Gavelon
