#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Task.h"

namespace Vendors {

struct IdentityUser {
  std::string Id;
  bool IsAnonymous = false;
};

// The hosted backend's identity service, for the users of one project. Its user stays signed in over a restart.
//
// Rules:
// - A failed operation throws and changes nothing. Ids and tokens are never empty, and always fit into a header.
// - The user is signed out when the service itself reports that it no longer knows them.
// - A sign-in replaces the user, but an anonymous one never does: it fails when somebody has signed in meanwhile.
class IIdentity {
 public:
  virtual ~IIdentity() = default;

  virtual const std::optional<IdentityUser>& CurrentUser() const = 0;
  virtual Engine::Task<> SignInAnonymously() = 0;
  virtual Engine::Task<> SignInWithCustomToken(std::string customToken) = 0;
  virtual void SignOut() = 0;

  // The token that authenticates the user to other services. It is cached until it expires or is dropped.
  virtual Engine::Task<std::string> GetIdToken() = 0;
  // Makes the next GetIdToken() fetch a new token, if this is the cached one.
  virtual void DropIdToken(std::string_view rejected) = 0;
};

}  // namespace Vendors
