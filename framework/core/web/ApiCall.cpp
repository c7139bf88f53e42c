/*
 * Sends one call to a game service, raises Unauthorized for a 401, and turns a finished response
 * into JSON or an error text.
 */
#include "framework/core/web/ApiCall.h"

#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "framework/core/web/WebRequests.h"

namespace KvKit {

Task<HttpResponse> CallApi(ApiCall call) {
  std::vector<HttpHeader> headers = WebRequests::BaseHeader();
  headers.insert(headers.end(), call.Headers.begin(), call.Headers.end());
  const Task<HttpResponse> request =
      System<IHttp>().Send({call.Method, call.Url, std::move(headers), std::move(call.Body), call.Timeout});
  // Registered before the task is returned, so this runs ahead of the caller's own continuation.
  // The headers can be moved only here, after the copy above.
  request.Then([sent = std::move(call.Headers)](const Task<HttpResponse>& response) {
    if (response.HasSucceeded() && response.Result().Status == 401) System<ApiCallEvents>().Unauthorized(sent);
  });
  return request;
}

std::expected<JsonDocument, std::string> ReadJson(const HttpResponse& response) {
  if (!response.HasSucceeded())
    return std::unexpected(Format("Error: {0} Detail: {1}.", response.Status, response.Error));
  JsonDocument document(response.Body);
  if (!document) return std::unexpected("The response body is empty.");
  return document;
}

}  // namespace KvKit
