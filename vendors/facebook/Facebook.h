#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Task.h"

namespace Vendors {

struct FacebookToken {
  std::string Text;  // secret
  std::string UserId;
};

struct FacebookLogin {
  std::string Error;
  bool IsCancelled = false;  // by the player
  std::optional<FacebookToken> Token;
};

struct GraphResponse {
  std::string Error;
  bool IsCancelled = false;
  std::string Body;  // errors have one too; empty when there was no network
};

// A request that the player sends to friends through Facebook's dialog.
struct FacebookAppRequest {
  std::string Message;
  std::string ActionType;  // "send" or "askfor"
  std::string ObjectId;
  std::optional<std::vector<std::string>> To;  // none: the player picks friends who play
  std::string Data;
  std::string Title;
};

struct FacebookAppRequestResult {
  std::string Error;
  bool IsCancelled = false;
  std::vector<std::string> To;
};

// The part of Facebook's SDK that the app uses. The session survives a restart.
class IFacebook {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IFacebook() = default;

  virtual bool IsInitialized() const = 0;
  virtual Engine::Task<> Initialize() = 0;
  virtual void ActivateApp() = 0;

  virtual bool IsLoggedIn() const = 0;
  virtual std::optional<FacebookToken> CurrentToken() const = 0;
  virtual Engine::Task<FacebookLogin> LogIn(std::vector<std::string> readPermissions) = 0;
  virtual void LogOut() = 0;

  virtual Engine::Task<GraphResponse> Graph(std::string method, std::string path) = 0;
  virtual Engine::Task<FacebookAppRequestResult> SendAppRequest(FacebookAppRequest request) = 0;
};

}  // namespace Vendors
