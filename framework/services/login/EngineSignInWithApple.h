#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "engine/data/Enum.h"
#include "framework/KvKit.h"
#include "vendors/apple/AppleSignIn.h"

namespace KvKit {

// Sign in with Apple, on devices that support it. Every Login() gets exactly one result; a call that is replaced by a
// newer one gets an error.
class EngineSignInWithApple : public Owner {
 public:
  enum class UserDetectionStatus { LikelyReal = 0, Unknown = 1, Unsupported = 2 };
  enum class UserCredentialState { Revoked = 0, Authorized = 1, NotFound = 2 };
  BOOST_DESCRIBE_NESTED_ENUM(UserCredentialState, Revoked, Authorized, NotFound)

  struct UserInfo {
    std::string userId;
    std::string email;
    std::string displayName;
    std::string idToken;  // secret
    std::string error;
    UserDetectionStatus userDetectionStatus = UserDetectionStatus::Unsupported;
  };

  struct CallbackArgs {
    UserCredentialState credentialState = UserCredentialState::NotFound;
    UserInfo userInfo;
  };

  static constexpr int MIN_MAJOR_VERSION = 13;

  explicit EngineSignInWithApple(Vendors::IAppleSignIn& service) : phone(service) {}

  Task<CallbackArgs> Login();
  bool IsValidIOSVersion() const { return GetIOSMajorVersion() >= MIN_MAJOR_VERSION; }
  int GetIOSMajorVersion() const;  // -1 on other systems

 private:
  Task<> LoginInternal(Completion<CallbackArgs> result);

  Vendors::IAppleSignIn& phone;
  Completion<CallbackArgs> pending;
  Task<> signingIn;
};

}  // namespace KvKit
