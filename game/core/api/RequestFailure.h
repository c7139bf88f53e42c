#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/net/Http.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Error codes that the game services put into the body of a refusal.
namespace ServerError {
inline constexpr std::string_view RequiredUpdate = "errors/40004";
inline constexpr std::string_view Maintenance = "errors/40099";
inline constexpr std::string_view NotEnoughCurrency = "errors/42259";
}  // namespace ServerError

// The base of the exceptions below. Don't catch it: they need different handling.
class FailedRequest : public std::exception {
 public:
  const char* what() const noexcept override { return text.c_str(); }
  bool HasErrorCode(std::string_view serverError) const { return RequestMessage.contains(serverError); }

  int StatusCode;              // 0: there was no response
  std::string RequestMessage;  // the response's body

 protected:
  FailedRequest(std::string_view title, const HttpResponse& response);

 private:
  std::string text;
};

// A call that got no response, an error status, or a body that is not JSON. Another attempt may help, unless
// IsStatusCodeClientRequestError().
class RequestFailureException : public FailedRequest {
 public:
  explicit RequestFailureException(const HttpResponse& response) : FailedRequest("Request Failure!", response) {}

  // Whether the service itself says that it hasn't carried out this attempt: a 4xx whose body is empty or JSON. Neither
  // a 408 nor the error page of a proxy says so.
  bool WasNotCarriedOut() const;

  // Whether the service has refused what was requested. 401 and 429 say nothing about that, and neither does any
  // response to a request that MayBeProcessed(). Check this before concluding that something doesn't exist, and before
  // replacing or dropping the player's data.
  bool IsRefusal() const;

  // The line that a model logs when it gives up: "[PowerModel] StatusCode=422 " and the response's body.
  std::string Describe(std::string_view model) const;

  // Whether the server may have carried the request out, since an attempt got no clear answer: no response, a 5xx, or a
  // 200 that is not the server's. Don't say that it has failed before the fresh balances say so.
  bool MayBeProcessed() const { return !UnansweredKey.empty(); }

  std::string UnansweredKey;     // the key of a request that MayBeProcessed()
  bool IsOfAnotherUser = false;  // that user has logged out: show the present player nothing
};

// The game services accept no calls. The router shows the reason, so callers let these exceptions propagate.
class ServerStateException : public FailedRequest {
  using FailedRequest::FailedRequest;
};

// This version of the game is too old.
class RequiredUpdateException : public ServerStateException {
 public:
  explicit RequiredUpdateException(const HttpResponse& response) : ServerStateException("Required Update!", response) {}
};

// The game services are under maintenance.
class ServerMaintenanceException : public ServerStateException {
 public:
  explicit ServerMaintenanceException(const HttpResponse& response = {})
      : ServerStateException("Server is in Maintenance Mode!", response) {}
};

// Whether the request itself is at fault, so that a retry can't succeed.
constexpr bool IsStatusCodeClientRequestError(int httpStatusCode) {
  return httpStatusCode >= 400 && httpStatusCode < 500 && httpStatusCode != 429;
}

}  // namespace Gavelon
