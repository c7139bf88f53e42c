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

// The identity service over HTTP. The user and their refresh token are stored in a file that only the app may read;
// with an empty path nothing is stored. An unusable file is renamed to "NAME.damaged", never overwritten.
// A write that fails is repeated with each request for a token: without the file, a guest is lost at the next start.
class HttpIdentity final : public IIdentity, public Engine::Owner {
 public:
  HttpIdentity(IdentityProject identityProject, std::filesystem::path userFile);

  const std::optional<IdentityUser>& CurrentUser() const override { return user; }
  Engine::Task<> SignInAnonymously() override;
  Engine::Task<> SignInWithCustomToken(std::string customToken) override;
  void SignOut() override;
  Engine::Task<std::string> GetIdToken() override;
  void DropIdToken(std::string_view rejected) override;

 private:
  struct IdToken {
    std::string text;
    Engine::DateTime issued;
    Engine::DateTime expires;
    bool IsFresh() const;
  };

  Engine::Task<Engine::HttpResponse> Post(std::string action, std::string body);
  Engine::Task<std::string> Renew(std::string usedRefreshToken);
  void SignIn(Engine::JsonNode response, bool isAnonymous);
  void ReadUser(Engine::JsonNode record, bool isAnonymous);
  void LoadUser();
  void SaveUser();
  void SetFileAside() const;
  static IdToken ReadIdToken(Engine::JsonNode response);

  const IdentityProject project;
  const std::filesystem::path file;
  std::optional<IdentityUser> user;
  std::string refreshToken;
  IdToken idToken;
  Engine::Task<std::string> renewal;
  bool isSavePending = false;
  bool isFileUnreadable = false;  // perhaps only in this run, so it stays until a new user needs its place
};

}  // namespace Vendors
