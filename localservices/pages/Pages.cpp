#include "localservices/Features.h"

// The web pages that the remote values name: news and a survey.

namespace LocalServices {

static HttpResponse GetPage(const Call& call) {
  const auto page = call.Content.Pages().find(call.Parameters[0]);
  if (page == call.Content.Pages().end()) throw Refusal(40400, "There is no such page");
  return {.Status = 200, .Headers = {{"Content-Type", "text/html; charset=utf-8"}}, .Body = page->second};
}

std::vector<Route> PageRoutes() { return {{"GET", "/pages/{name}", GetPage, {.Path = "/pages/news"}}}; }

}  // namespace LocalServices
