/*
 * Chooses one message by the rank that the player has just reached. The constructor reads the
 * messages from the remote configuration, and on a loss of focus the cached milestones give the
 * rank whose message is sent. Nothing is fetched at that moment, so without cached milestones
 * there is no reminder.
 */
#include "game/notifications/ProgressionNotification.h"

#include <algorithm>
#include <utility>

#include "engine/data/Json.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/constants/RemoteConfigKeys.h"
#include "game/notifications/NotificationMessage.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

static constexpr int TwoDays = 2 * 86'400;  // in seconds

ProgressionNotification::ProgressionNotification(const MilestoneProgressionModel& milestones)
    : milestoneModel(milestones) {
  const JsonDocument config(KvApp::RemoteConfig().GetValue(RemoteConfigKeys::ProgressionNotification));
  for (const JsonNode node : config.Root().Items()) {
    CityMessage message{node["CityIndex"].Int(-1), node["I2Message"].Text()};
    // The -1 stands for a missing index. Such an entry, or one without a key, could never give a
    // reminder.
    if (message.CityIndex != -1 && !message.I2Message.empty()) messages.push_back(std::move(message));
  }
}

// The reached rank whose trophies the player has exactly, or 0.
static int RankJustReached(const Milestones& milestones) {
  int index = 0;
  // Starts at 1 because 0 is the answer when no rank fits, and stops at the first locked one. If
  // several fit, the highest wins.
  for (int i = 1; i < std::ssize(milestones) && milestones[i].Unlocked; ++i)
    if (milestones[i].CollectedTrophies == 0) index = i;
  return index;
}

std::vector<KvLocalNotification> ProgressionNotification::OnApplicationLoseFocusNotificationsList() {
  const auto milestones = milestoneModel.CachedMilestones();
  if (!milestones || milestones->size() < 2) return {};
  auto notification = GetProgressionLocalNotificationForCity(RankJustReached(*milestones), TwoDays);
  if (!notification) return {};
  return {std::move(*notification)};
}

std::optional<KvLocalNotification> ProgressionNotification::GetProgressionLocalNotificationForCity(
    int cityIndex, int secondsTrigger) const {
  // If an index is configured twice, the first entry counts.
  const auto found = std::ranges::find(messages, cityIndex, &CityMessage::CityIndex);
  if (found == messages.end()) return std::nullopt;
  auto message = NotificationMessageToPlayer(found->I2Message, "ProgressionNotification");
  if (!message) return std::nullopt;
  return KvLocalNotification(300, "Cratewyn", std::move(*message), secondsTrigger, "Progression");
}

}  // namespace Gavelon
