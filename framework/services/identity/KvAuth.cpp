#include "framework/services/identity/KvAuth.h"

#include "engine/core/Loop.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "framework/core/Settings.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/web/ApiCall.h"
#include "framework/services/identity/AuthApi.h"
#include "vendors/backend/HttpIdentity.h"

namespace KvKit {

std::string KvAuthResult::ToString() const {
  return Format("[KvAuthResult: success={0}, message={1}, token={2}, userId={3}]", Success, Message, !Token.empty(),
                UserId);
}

KvAuth::KvAuth(std::unique_ptr<Vendors::IIdentity> gameUsers, std::unique_ptr<Vendors::IIdentity> crossAppUsers)
    : gameAuth(std::move(gameUsers)), serverAuth(std::move(crossAppUsers)) {
  System<ApiCallEvents>().Unauthorized.Listen(*this, [this](const std::vector<HttpHeader>& sent) {
    for (const HttpHeader& header : sent) {
      gameAuth->DropIdToken(header.Value);
      serverAuth->DropIdToken(header.Value);
    }
  });
}

void KvAuth::LogoutGameUser() {
  if (gameAuth->CurrentUser())
    gameAuth->SignOut();
  else
    KvDebug::LogWarning("There is no game user logged.", "KvAuth");
  LoggedOffFromGameAuth();
}

void KvAuth::LogoutCrossUser() {
  if (serverAuth->CurrentUser())
    serverAuth->SignOut();
  else
    KvDebug::LogWarning("There is no server user logged.", "KvAuth");
}

Task<> KvAuth::LoginWithInstallation() {
  if (gameAuth->CurrentUser()) throw AuthFailure("Anonymous sign in ecountered an error.\nUser is Already logged in.");
  co_await gameAuth->SignInAnonymously();
  AnnounceLogin();
}

bool KvAuth::IsAnonymous() const { return gameAuth->CurrentUser() && gameAuth->CurrentUser()->IsAnonymous; }

std::string KvAuth::GetGameUserId() const { return gameAuth->CurrentUser() ? gameAuth->CurrentUser()->Id : ""; }

std::optional<std::string> KvAuth::GetServerUserId() const {
  if (!serverAuth->CurrentUser()) return {};
  return serverAuth->CurrentUser()->Id;
}

Task<KvAuthResult> KvAuth::GetUserToken(std::shared_ptr<Vendors::IIdentity> client, Providers providerId) {
  KvAuthResult result{.ProviderId = providerId};
  if (!client->CurrentUser()) {
    result.Message = "There is no user logged here.";
  } else {
    const std::string userId = client->CurrentUser()->Id;
    try {
      result.Token = co_await client->GetIdToken();
      result.UserId = userId;
      result.Success = true;
    } catch (const std::exception& error) {
      result.Message = Format("[{0} User Token] Get User token failed. Error: {1}", "KvAuth", error.what());
      if (client == gameAuth && !client->CurrentUser()) LoggedOffFromGameAuth();  // the service has forgotten them
    }
  }
  if (!result.Success) KvDebug::LogError(result.Message, "KvAuth", SourceTypes::Logs);
  co_return result;
}

// Posted, so that the code that awaits the login continues first.
void KvAuth::AnnounceLogin() {
  System<Loop>().Post([self = Ref<KvAuth>(*this)] {
    if (self) self->LoggedIntoGameAuth();
  });
}

// The publisher's identity project, which holds the cross-app users.
static Vendors::IdentityProject GetKvServerOptions() {
  const auto& platform = System<PlatformInfo>();
  const std::string server = BuildConfig::Get().isServerDevEnvironment ? "authServerDevelopment" : "authServer";
  const std::string app = server + (platform.Kind == Platform::Android || platform.IsEditor ? "Android" : "Ios");
  const std::string project = SecretSetting(server + "Project");
  return {project.empty() ? KvAuth::SERVER_APP_NAME : project, SecretSetting(app + "AppId"),
          SecretSetting(app + "ApiKey")};
}

std::unique_ptr<KvAuth> KvAuthFactory::Create() {
  const std::filesystem::path folder = System<PlatformInfo>().DataFolder / "Identity";
  return std::make_unique<KvAuth>(
      std::make_unique<Vendors::HttpIdentity>(Vendors::IdentityProject{.Id = "default"}, folder / "GameUser.json"),
      std::make_unique<Vendors::HttpIdentity>(GetKvServerOptions(), folder / "CrossAppUser.json"));
}

}  // namespace KvKit
