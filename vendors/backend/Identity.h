#pragma once

#include <optional>
#include <string>

#include "engine/core/Task.h"

namespace Vendors {

struct IdentityUser {
  std::string Id;
  bool IsAnonymous = false;
};

// The hosted backend's identity service, for the users of one project. Its user stays signed in over a restart.
//
// Rules:
// - What fails throws, and changes nothing.
// - A user whom the service no longer knows is signed out as soon as it says so.
// - A sign-in replaces the user, but an anonymous one never does: it fails when somebody has signed in meanwhile.
class IIdentity {
 public:
  virtual ~IIdentity() = default;

  virtual const std::optional<IdentityUser>& CurrentUser() const = 0;
  virtual Engine::Task<> SignInAnonymously() = 0;
  virtual Engine::Task<> SignInWithCustomToken(std::string customToken) = 0;
  virtual void SignOut() = 0;

  // What proves the user to other services. It is the same one until it expires.
  virtual Engine::Task<std::string> GetIdToken() = 0;
};

}  // namespace Vendors
