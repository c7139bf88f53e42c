#pragma once

#include <memory>
#include <optional>

#include "engine/core/Owner.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/notifications/IPushNotificationsProvider.h"

namespace KvKit {

// Registers the device's push token for the game user with the game services. Each pair of user and token is registered
// once, also across restarts. A failed registration is repeated at the next login, logout, new token or start.
class KvPushNotifications final : public IKvAppComponent, public Owner {
 public:
  // The keys in the EngineStore.
  static constexpr std::string_view CURRENT_TOKEN = "KvPushNotificationCurrentToken";
  static constexpr std::string_view TOKEN_BEING_SENT = "KvPushNotificationTokenBeingSent";
  static constexpr std::string_view LAST_SENT_TOKEN = "KvPushNotificationLastSentToken";
  static constexpr std::string_view LAST_GAME_USER_ID = "KvPushNotificationLastGameUserId";

  KvPushNotifications(IAuthProvider& auth, std::unique_ptr<IPushNotificationsProvider> provider)
      : authProvider(auth), notificationProvider(std::move(provider)) {}

  void Initialize() override;
  void Shutdown() override { listeners.StopAll(); }

 private:
  struct Registration {
    std::string UserId;
    std::string Token;
    bool operator==(const Registration&) const = default;
  };

  void SendCurrentTokenToPushServer();
  Task<> Send(Registration registration);
  Task<bool> Post(std::string token);
  void SaveRegistration(const Registration& registration);

  IAuthProvider& authProvider;
  const std::unique_ptr<IPushNotificationsProvider> notificationProvider;
  TaskGroup listeners;
  std::string currentToken;
  Registration lastSent;
  std::optional<Registration> beingSent;
};

}  // namespace KvKit
