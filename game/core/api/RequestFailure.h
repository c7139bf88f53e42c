#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/net/Http.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What the game services say about a refused call, somewhere in the answer's text.
namespace ServerError {
inline constexpr std::string_view RequiredUpdate = "errors/40004";
inline constexpr std::string_view Maintenance = "errors/40099";
inline constexpr std::string_view NotEnoughCurrency = "errors/42259";
}  // namespace ServerError

// What the exceptions below share; not for catching, because they mean different things.
class FailedRequest : public std::exception {
 public:
  const char* what() const noexcept override { return text.c_str(); }
  bool Says(std::string_view serverError) const { return RequestMessage.contains(serverError); }

  int StatusCode;              // 0: there was no answer
  std::string RequestMessage;  // the answer's text

 protected:
  FailedRequest(std::string_view title, const HttpResponse& response);

 private:
  std::string text;
};

// A call that got no answer, or an error. Another attempt may help, unless IsStatusCodeClientRequestError().
class RequestFailureException : public FailedRequest {
 public:
  explicit RequestFailureException(const HttpResponse& response) : FailedRequest("Request Failure!", response) {}
};

// The game services let nobody in. The router says why: callers just let it pass.
class ServerStateException : public FailedRequest {
  using FailedRequest::FailedRequest;
};

// They refuse this version of the game.
class RequiredUpdateException : public ServerStateException {
 public:
  explicit RequiredUpdateException(const HttpResponse& response) : ServerStateException("Required Update!", response) {}
};

// They are closed for now.
class ServerMaintenanceException : public ServerStateException {
 public:
  explicit ServerMaintenanceException(const HttpResponse& response = {})
      : ServerStateException("Server is in Maintenance Mode!", response) {}
};

// Whether the request itself is at fault, so that sending it again is in vain.
constexpr bool IsStatusCodeClientRequestError(int httpStatusCode) {
  return httpStatusCode >= 400 && httpStatusCode < 500 && httpStatusCode != 429;
}

}  // namespace Gavelon
