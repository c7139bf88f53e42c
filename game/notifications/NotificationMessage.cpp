/*
 * Looks up reminder texts by key and fills in the player's name; an unknown key gives nothing, so
 * the caller can drop its reminder.
 */
#include "game/notifications/NotificationMessage.h"

#include "engine/data/Text.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localization.h"
#include "game/core/profile/PlayerProfile.h"

namespace Gavelon {

std::optional<std::string> NotificationMessage(std::string_view key) {
  if (!Localization::Contains(key)) return std::nullopt;
  return Localization::Get(key);
}

std::optional<std::string> NotificationMessageToPlayer(std::string_view key, std::string_view provider) {
  const auto message = NotificationMessage(key);
  if (!message) return std::nullopt;
  const auto* profile = GameServices::FindService<PlayerProfile>();
  const std::string alias = profile ? profile->CachedProfileInfo().alias : "";
  if (alias.empty()) {
    KvDebug::LogWarning(Format("[{0}] Alias not found. PlayerProfile is null = {1}", provider, !profile));
    // A missing profile and an empty alias count alike. Only if there is no "_NoName" text does
    // the plain one go out, with the placeholder replaced by nothing.
    if (auto withoutName = NotificationMessage(std::string(key) + "_NoName")) return withoutName;
  }
  return Replace(*message, "{Player_Name}", alias);
}

}  // namespace Gavelon
