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

struct GraphAnswer {
  std::string Error;
  bool IsCancelled = false;
  std::string Body;  // of an error, too; empty when there was no network
};

// What the player asks friends through Facebook's own dialog.
struct FacebookAppRequest {
  std::string Message;
  std::string ActionType;  // "send" or "askfor"
  std::string ObjectId;
  std::optional<std::vector<std::string>> To;  // none: the player picks friends who play
  std::string Data;
  std::string Title;
};

struct FacebookAppRequestAnswer {
  std::string Error;
  bool IsCancelled = false;
  std::vector<std::string> To;
};

// Facebook, as far as the app calls it. The session outlives the app.
class IFacebook {
 public:
  virtual ~IFacebook() = default;

  virtual bool IsInitialized() const = 0;
  virtual Engine::Task<> Initialize() = 0;
  virtual void ActivateApp() = 0;

  virtual bool IsLoggedIn() const = 0;
  virtual std::optional<FacebookToken> CurrentToken() const = 0;
  virtual Engine::Task<FacebookLogin> LogIn(std::vector<std::string> readPermissions) = 0;
  virtual void LogOut() = 0;

  virtual Engine::Task<GraphAnswer> Graph(std::string method, std::string path) = 0;
  virtual Engine::Task<FacebookAppRequestAnswer> SendAppRequest(FacebookAppRequest request) = 0;
};

}  // namespace Vendors
