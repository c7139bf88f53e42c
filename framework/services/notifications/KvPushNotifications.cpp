#include "framework/services/notifications/KvPushNotifications.h"

#include "engine/core/Runtime.h"
#include "engine/data/EngineStore.h"
#include "engine/data/Record.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/web/ApiCall.h"
#include "framework/core/web/WebRequests.h"

namespace KvKit {

static constexpr std::string_view Source = "KvPushNotifications";

void KvPushNotifications::Initialize() {
  const auto& store = System<EngineStore>();
  currentToken = store.Text(CURRENT_TOKEN);
  lastSent = {store.Text(LAST_GAME_USER_ID), store.Text(LAST_SENT_TOKEN)};

  notificationProvider->TokenReceived.Listen(listeners, [this](const std::string& token) {
    KvDebug::LogInfo("Notification token received.", Source);
    currentToken = token;
    SendCurrentTokenToPushServer();
  });
  notificationProvider->Initialize();
  authProvider.LoggedIntoGameAuth.Listen(listeners, [this] { SendCurrentTokenToPushServer(); });
  authProvider.LoggedOffFromGameAuth.Listen(listeners, [this] { SendCurrentTokenToPushServer(); });
}

void KvPushNotifications::SendCurrentTokenToPushServer() {
  const Registration registration{authProvider.GetGameUserId(), currentToken};
  if (registration.UserId.empty()) return;
  KvDebug::LogInfo("Registering notification token.", Source);
  if (registration == lastSent || registration == beingSent)
    KvDebug::LogInfo("The notification token is registered already.", Source);
  else
    Send(registration);
}

Task<> KvPushNotifications::Send(Registration registration) {
  beingSent = registration;
  const bool isRegistered = co_await Post(registration.Token);
  if (beingSent == registration) beingSent.reset();
  if (isRegistered) SaveRegistration(registration);
}

Task<bool> KvPushNotifications::Post(std::string token) {
  const KvAuthResult user = co_await authProvider.GetGameIdToken(Providers::Backend);
  if (!user.Success) {
    KvDebug::LogError("Error to get auth user token: " + user.Message, Source);
    co_return false;
  }
  const HttpResponse response =
      co_await CallApi({.Method = "POST",
                        .Url = WebRequests::GenerateKvServerUrl("/push/v2/user/me/register-token",
                                                                BuildConfig::Get().isServerDevEnvironment),
                        .Headers = {{"X-Corvane-Game-User-Id-Token", user.Token}},
                        .Body = JsonObject("firebase_token", token)});
  if (response.HasSucceeded()) co_return true;
  const JsonDocument problem(response.Body);
  KvDebug::LogError(Format("Error in request.\nStatus: {0}\nTitle: {1}\nDetail: {2}", response.Status,
                           problem["title"].Text(), problem["detail"].Text(response.Error)),
                    Source);
  co_return false;
}

void KvPushNotifications::SaveRegistration(const Registration& registration) {
  KvDebug::LogInfo("Register token successful.");
  lastSent = registration;
  auto& store = System<EngineStore>();
  store.SetText(CURRENT_TOKEN, currentToken);
  store.SetText(TOKEN_BEING_SENT, "");  // no request outlives the run, so the next one starts with none
  store.SetText(LAST_SENT_TOKEN, registration.Token);
  store.SetText(LAST_GAME_USER_ID, registration.UserId);
}

}  // namespace KvKit
