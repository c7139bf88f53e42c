/*
 * Follows the addresses in the remote values to the news and survey pages and checks that they can
 * be fetched from the same Services.
 */
#include <gtest/gtest.h>

#include "localservices/Services.h"

namespace LocalServices {
namespace {

TEST(WebPages, AreFoundWhereTheRemoteValuesPointTo) {
  Services services({});
  // The host and port come from the address of the first request and from the Host header of the
  // second. Both must lead to the same page addresses.
  for (const HttpRequest& request : {HttpRequest{.Url = "http://127.0.0.1:81/remote-values"},
                                     HttpRequest{.Url = "/remote-values", .Headers = {{"Host", "127.0.0.1:81"}}}}) {
    const JsonDocument values(services.Handle(request).Body);
    const JsonDocument news(values["CurrentNews"].Text()), surveys(values["SurveyRemoteConfig"].Text());
    for (const std::string& address : {news["URL"].Text(), surveys["milestone_04_survey_link"].Text()}) {
      EXPECT_TRUE(address.starts_with("http://127.0.0.1:81/pages/")) << address;
      const DelayedResponse page = services.Handle({.Url = address});
      EXPECT_EQ(page.Status, 200);
      EXPECT_TRUE(page.Body.contains("<title>"));
    }
  }
  EXPECT_EQ(services.Handle({.Url = "/pages/other"}).Status, 404);
}

}  // namespace
}  // namespace LocalServices
