/*
 * Builds the text of a failed request and classifies the failure by status and body.
 */
#include "game/core/api/RequestFailure.h"

#include "engine/data/Format.h"
#include "engine/data/Json.h"

namespace Gavelon {

// The text is formatted from StatusCode and RequestMessage, so both must stay declared before it.
FailedRequest::FailedRequest(std::string_view title, const HttpResponse& response)
    : StatusCode(response.Status),
      RequestMessage(response.Body),
      text(Format("{0} \n StatusCode: {1} \n  RequestMessage: {2} \n {3}", title, StatusCode, RequestMessage,
                  response.Error)) {}

bool RequestFailureException::WasNotCarriedOut() const {
  // Integer division keeps the hundreds: 422 gives 4, 503 gives 5, and 0, no response, gives 0.
  if (StatusCode / 100 != 4 || StatusCode == 408) return false;
  return RequestMessage.empty() || JsonDocument(RequestMessage);
}

bool RequestFailureException::IsRefusal() const {
  return WasNotCarriedOut() && StatusCode != 401 && StatusCode != 429 && !MayBeProcessed();
}

std::string RequestFailureException::Describe(std::string_view model) const {
  return Format("[{0}] StatusCode={1} {2}", model, StatusCode, RequestMessage);
}

}  // namespace Gavelon
