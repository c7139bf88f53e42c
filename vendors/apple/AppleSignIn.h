#pragma once

#include <string>
#include <utility>

#include "engine/core/Task.h"

namespace Vendors {

struct AppleAnswer {
  int Result = 0;  // 0: failed
  std::string UserId;
  std::string Email;
  std::string DisplayName;
  std::string IdToken;
  std::string Error;
  int DetectionStatus = 1;  // whether it is a real person: 0 likely, 1 unknown, 2 unsupported
};

// The sign-in that Apple's phones bring.
class IAppleSignIn {
 public:
  virtual ~IAppleSignIn() = default;
  virtual std::string SystemVersion() const = 0;  // "17.2"; "0" on a device without it
  virtual bool IsSupported() const = 0;
  virtual Engine::Task<AppleAnswer> SignIn() = 0;
};

// A phone whose answers are set by hand. As it comes, it isn't one of Apple's.
class ScriptedAppleSignIn final : public IAppleSignIn {
 public:
  std::string Version = "0";
  Engine::Task<AppleAnswer> Answer;

  std::string SystemVersion() const override { return Version; }
  bool IsSupported() const override { return Version != "0"; }
  Engine::Task<AppleAnswer> SignIn() override { return Answer; }
};

}  // namespace Vendors
