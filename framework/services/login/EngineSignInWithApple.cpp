#include "framework/services/login/EngineSignInWithApple.h"

#include <algorithm>

#include "engine/data/Text.h"

namespace KvKit {

namespace {

using Bridge = EngineSignInWithApple;

Bridge::CallbackArgs Failure(std::string error, Bridge::UserDetectionStatus status) {
  return {Bridge::UserCredentialState::NotFound, {.error = std::move(error), .userDetectionStatus = status}};
}

Bridge::CallbackArgs Read(const Vendors::AppleSignInResult& result) {
  if (result.Result == 0) return Failure(result.Error, Bridge::UserDetectionStatus::Unknown);
  return {Bridge::UserCredentialState::Authorized,
          {result.UserId, result.Email, result.DisplayName, result.IdToken, "",
           static_cast<Bridge::UserDetectionStatus>(result.DetectionStatus)}};
}

}  // namespace

int EngineSignInWithApple::GetIOSMajorVersion() const {
  const std::string version = phone.SystemVersion();
  const auto parts = Split(version, '.');
  const bool isVersion =
      parts.size() >= 2 && std::ranges::all_of(parts, [](auto part) { return ParseInt(part).has_value(); });
  return isVersion ? *ParseInt(parts[0]) : -1;
}

Task<EngineSignInWithApple::CallbackArgs> EngineSignInWithApple::Login() {
  pending.Complete(Failure("Another sign-in has taken the place of this one", UserDetectionStatus::Unsupported));
  signingIn.Stop();
  pending = {};
  if (phone.IsSupported())
    signingIn = LoginInternal(pending);
  else
    pending.Complete(Failure("You need an iOS device to use AppleLogin", UserDetectionStatus::Unsupported));
  return pending.Task();
}

Task<> EngineSignInWithApple::LoginInternal(Completion<CallbackArgs> result) {
  try {
    result.Complete(Read(co_await phone.SignIn()));
  } catch (const std::exception& error) {
    result.Complete(Failure(error.what(), UserDetectionStatus::Unsupported));
  } catch (const TaskCancelled&) {
    result.Complete(Failure("The sign-in was cancelled", UserDetectionStatus::Unsupported));
  }
}

}  // namespace KvKit
