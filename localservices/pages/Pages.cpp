#include "localservices/Features.h"

// The web pages that the remote values name: news and a survey.

namespace LocalServices {

// In the language that the browser asks for, if the page has been translated.
static HttpResponse GetPage(const Call& call) {
  const auto& pages = call.Content.Pages();
  const std::string language(call.Header("Accept-Language").substr(0, 2));
  auto page = pages.find(call.Parameters[0] + "." + language);
  if (page == pages.end()) page = pages.find(call.Parameters[0]);
  if (page == pages.end()) throw Refusal(40400, "There is no such page");
  return {.Status = 200, .Headers = {{"Content-Type", "text/html; charset=utf-8"}}, .Body = page->second};
}

std::vector<Route> PageRoutes() { return {{"GET", "/pages/{name}", GetPage, {.Path = "/pages/news"}}}; }

}  // namespace LocalServices
