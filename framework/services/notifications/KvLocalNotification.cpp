#include "framework/services/notifications/KvLocalNotification.h"

#include "framework/core/logging/KvDebug.h"

namespace KvKit {

KvLocalNotification::KvLocalNotification(int newId, std::string newTitle, std::string newMessage, std::int64_t seconds,
                                         std::string newType) {
  if (newId < 0) {
    KvDebug::LogError("[KvLocalNotification] Cant create a notification with a negative id!");
    return;
  }
  id = newId;
  type = std::move(newType);
  title = std::move(newTitle);
  message = std::move(newMessage);
  secondsToTrigger = seconds;
}

std::string KvLocalNotification::ToString() const {
  return Format(
      "[KvLocalNotification: id={0}, type={1}, title={2}, message={3}, secondsToTrigger={4}, fireDate={5}, "
      "soundName={6}]",
      id, type, title, message, secondsToTrigger, fireDate, soundName);
}

}  // namespace KvKit
