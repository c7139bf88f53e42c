#pragma once

#include <filesystem>

#include "engine/core/Owner.h"
#include "engine/data/DateTime.h"
#include "engine/data/Json.h"
#include "engine/net/Http.h"
#include "vendors/backend/Identity.h"

namespace Vendors {

struct IdentityProject {
  std::string Id;
  std::string AppId;
  std::string ApiKey;  // secret
};

// The identity service over HTTP. What renews the user's tokens is kept in a file that nobody else may read; without a
// path the user is gone with the app.
class HttpIdentity final : public IIdentity, public Engine::Owner {
 public:
  HttpIdentity(IdentityProject itsProject, std::filesystem::path remembersIn);

  const std::optional<IdentityUser>& CurrentUser() const override { return user; }
  Engine::Task<> SignInAnonymously() override;
  Engine::Task<> SignInWithCustomToken(std::string customToken) override;
  void SignOut() override;
  Engine::Task<std::string> GetIdToken() override;

 private:
  struct IdToken {
    std::string text;
    Engine::DateTime issued;
    Engine::DateTime expires;
    bool IsFresh() const;
  };

  Engine::Task<Engine::HttpResponse> Call(std::string action, std::string body);
  Engine::Task<std::string> Renew(std::string itsToken);
  void SignIn(Engine::JsonNode answer);
  void Remember() const;
  static IdToken ReadToken(Engine::JsonNode answer);

  const IdentityProject project;
  const std::filesystem::path file;
  std::optional<IdentityUser> user;
  std::string refreshToken;
  IdToken idToken;
  Engine::Task<std::string> renewing;
};

}  // namespace Vendors
