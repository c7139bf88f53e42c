#pragma once

#include <memory>

#include "engine/core/Owner.h"
#include "framework/KvKit.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/identity/IAuthProvider.h"
#include "vendors/backend/Identity.h"

namespace KvKit {

// The identity module. The hosted identity service keeps both users signed in, so this class stores nothing.
class KvAuth final : public IAuthProvider, public IKvAppComponent, public Owner {
 public:
  static constexpr const char* SERVER_APP_NAME = "authServer";

  KvAuth(std::unique_ptr<Vendors::IIdentity> gameUsers, std::unique_ptr<Vendors::IIdentity> crossAppUsers);

  void LogoutGameUser() override;
  void LogoutCrossUser() override;
  Task<> LoginWithInstallation() override;
  bool IsAnonymous() const override;
  Task<> LoginWithFacebook(std::string facebookToken, std::string facebookUserId) override;
  Task<> LoginWithApple(std::string appleToken, std::string appleUserId) override;
  std::string GetGameUserId() const override;
  std::optional<std::string> GetServerUserId() const override;
  Task<KvAuthResult> GetGameIdToken(Providers providerId) override { return GetUserToken(gameAuth, providerId); }
  Task<KvAuthResult> GetCrossAppIdToken(Providers providerId) override { return GetUserToken(serverAuth, providerId); }

 private:
  Task<> LoginWithProvider(Providers provider, std::string providerToken, std::optional<std::string> linkedGameUserId);
  Task<std::string> GetGuestToken(Providers provider, std::optional<std::string> linkedGameUserId);
  Task<KvAuthResult> GetUserToken(std::shared_ptr<Vendors::IIdentity> client, Providers providerId);
  void AnnounceLogin();

  std::shared_ptr<Vendors::IIdentity> gameAuth;
  std::shared_ptr<Vendors::IIdentity> serverAuth;
};

class KvAuthFactory {
 public:
  static std::unique_ptr<KvAuth> Create();
};

}  // namespace KvKit
