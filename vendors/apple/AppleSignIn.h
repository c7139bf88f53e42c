#pragma once

#include <string>
#include <utility>

#include "engine/core/Task.h"

namespace Vendors {

struct AppleSignInResult {
  int Result = 0;  // 0: failed
  std::string UserId;
  std::string Email;
  std::string DisplayName;
  std::string IdToken;
  std::string Error;
  int DetectionStatus = 1;  // whether it is a real person: 0 likely, 1 unknown, 2 unsupported
};

// Sign in with Apple, as the operating system offers it.
class IAppleSignIn {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IAppleSignIn() = default;
  virtual std::string SystemVersion() const = 0;  // "17.2"; "0" on a device without it
  virtual bool IsSupported() const = 0;
  virtual Engine::Task<AppleSignInResult> SignIn() = 0;
};

// A stand-in whose results a test sets. By default it is a device without Sign in with Apple.
class ScriptedAppleSignIn final : public IAppleSignIn {
 public:
  std::string Version = "0";
  Engine::Task<AppleSignInResult> NextResult;

  std::string SystemVersion() const override { return Version; }
  bool IsSupported() const override { return Version != "0"; }
  Engine::Task<AppleSignInResult> SignIn() override { return NextResult; }
};

}  // namespace Vendors
