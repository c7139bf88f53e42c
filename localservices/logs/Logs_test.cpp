/*
 * Posts a record to the log route through Services and checks the answers. Two callbacks gather
 * what is logged about the requests and what the route prints in separate strings, so each can be
 * checked by itself.
 */
#include <gtest/gtest.h>

#include "localservices/Services.h"

namespace LocalServices {
namespace {

TEST(RemoteLog, PrintsARecordOnOneLineAndNeverLogsTheToken) {
  std::string log, printed;
  Services services({.Log = [&](const std::string& line) { log += line; },
                     .Print = [&](const std::string& line) { printed += line; }});
  const HttpRequest post{.Method = "POST",
                         .Url = "/v1/input/key0123",
                         .Body = R"({"host":"3f2504e0-4f89","status":"Info","message":"[Game][Shop] a\nb"})"};
  EXPECT_EQ(services.Handle(post).Status, 200);
  EXPECT_EQ(services.Handle({.Url = post.Url}).Status, 404);
  EXPECT_EQ(services.Handle({.Method = "POST", .Url = post.Url, .Body = "{}"}).Status, 400);
  services.Add({.Status = 503});
  EXPECT_EQ(services.Handle(post).Status, 503);

  // Both strings grow with each call, so this exact match also shows that the refused requests
  // printed nothing.
  EXPECT_EQ(printed, "Remote log: 3f2504e0 Info [Game][Shop] a?b");
  EXPECT_TRUE(log.contains("POST /v1/input/***  200"));
  EXPECT_FALSE(log.contains("key0123")) << log;
}

}  // namespace
}  // namespace LocalServices
