/*
 * Sends the reminders whose rule matches the number of days since the first session. The
 * constructor stores the date of that session on the first run and finds it again on later ones,
 * while the rules come from the remote configuration. On a loss of focus the matching rules are
 * turned into notifications, and those without a text are skipped.
 */
#include "game/notifications/RetentionDaysNotification.h"

#include <algorithm>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/notifications/NotificationMessage.h"

namespace Gavelon {

// Shared by all reminders of this provider; the controller numbers the second and third 101 and
// 102.
static constexpr int Id = 100;
static constexpr char Type[] = "RetentionDays";
static constexpr std::int64_t SecondsPerDay = 86'400;

// Midnight in UTC, so days are counted by date: from 23:50 to 00:10 is already one day.
static DateTime Today() { return System<Clock>().UtcNow().Date(); }

RetentionDaysNotification::RetentionDaysNotification() {
  constexpr auto key = PlayerPrefsConstants::FIRST_SESSION_DATE;
  firstSession = KvPlayerPrefs::GetOrDefault(key, DateTime());
  // A default DateTime means that nothing was stored yet. A stored date is never overwritten here,
  // or the count would start again with each run.
  if (firstSession != DateTime()) return;
  firstSession = Today();
  KvPlayerPrefs::Set(key, firstSession);
}

std::vector<RetentionDaysNotification::Rule> RetentionDaysNotification::ReadRules() {
  // A missing number counts as 0, but one that is present and unreadable throws.
  const auto numberOf = [](JsonNode node) { return node ? node.RequireInt() : 0; };
  const JsonDocument config(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::RetentionDaysNotification));
  std::vector<Rule> rules;
  // The try is inside the loop, so a bad rule is logged and left out while the others are still
  // read.
  for (const JsonNode rule : config.Root().Items()) try {
      rules.push_back({numberOf(rule["RuleDays"]), rule["I2Message"].Text(), numberOf(rule["DaysToTrigger"])});
    } catch (const JsonError& error) {
      KvDebug::LogWarning(Format("[RetentionDaysNotification] Left out a rule: {0}", error.what()));
    }
  return rules;
}

std::vector<KvLocalNotification> RetentionDaysNotification::OnApplicationLoseFocusNotificationsList() {
  KvPlayerPrefs::Set(PlayerPrefsConstants::LAST_SESSION_DATE, Today());
  // A clock that was set back would give a negative number, which no ordinary rule matches, so it
  // counts as the first day.
  const int days = std::max((Today() - firstSession).Days(), 0);
  KvDebug::Log(Format("[RetentionDaysNotification] diffDays={0}", days));

  std::vector<KvLocalNotification> notifications;
  for (const Rule& rule : rules) {
    if (rule.RuleDays != days) continue;
    auto message = NotificationMessageToPlayer(rule.I2Message, "RetentionDaysNotification");
    if (!message) continue;
    // The constant is 64 bits wide, and so is the product: 3 days give 259200 seconds.
    const std::int64_t seconds = rule.DaysToTrigger * SecondsPerDay;
    notifications.emplace_back(Id, "Cratewyn", std::move(*message), seconds, Type);
    KvDebug::Log(Format("[RetentionDaysNotification] ruleDays={1} secondsToTrigger={0}", seconds, rule.RuleDays));
  }
  return notifications;
}

std::optional<KvLocalNotification> RetentionDaysNotification::GetRetentionNotificationForTest(int timeSeconds) {
  if (!BuildConfig::Get().debugTools) return std::nullopt;
  return KvLocalNotification(Id, "QA - Retention Title", "QA - Retention Description", timeSeconds, Type);
}

}  // namespace Gavelon
