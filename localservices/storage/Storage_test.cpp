/*
 * Takes one file through upload, replacement, refused uploads and a restart of the services, with
 * requests from its owner, a stranger and nobody.
 */
#include <gtest/gtest.h>

#include "localservices/Route.h"
#include "localservices/TestPlayer.h"
#include "testing/Folders.h"

namespace LocalServices {

TEST(Storage, KeepsAFileOverARestartForItsOwnerOnly) {
  const Testing::TemporaryFolder folder;
  const Settings settings{.File = folder.Path() / "services.db"};
  std::optional<Services> services(settings);
  const TestPlayer owner(*services), stranger(*services);
  // Refers to the optional, not to the services in it, so it also works after the restart.
  const auto send = [&](const std::string& token, std::string method, std::string body = {}, std::string query = {}) {
    return services->Handle(
        {method, "/storage/saves%2F" + owner.Id + query, {{std::string(GameTokenHeader), token}}, body});
  };
  // The length is explicit because the zero byte would otherwise end the string. The brace must
  // not be mistaken for JSON.
  const std::string bytes(" \0\xff}", 4);
  EXPECT_EQ(send(owner.Token, "GET").Status, 404);
  EXPECT_EQ(send(stranger.Token, "PUT", "{}mine").Status, 403) << "nobody can take the place first";
  EXPECT_EQ(send(owner.Token, "PUT", "{}old").Status, 200);
  EXPECT_EQ(send(owner.Token, "PUT", R"({"size":1,"customMetadata":{"a":"b"}})" + bytes).Status, 200);
  // Sent after a good upload, so the later read also shows that refused bodies leave the stored
  // file alone.
  for (const char* body : {"", "bytes", "[1]", R"({"customMetadata":7})"})
    EXPECT_EQ(send(owner.Token, "PUT", body).Status, 400) << body;

  // Destroys the old services before the new ones open the same database.
  services.emplace(settings);
  EXPECT_EQ(send(owner.Token, "GET").Body, bytes);
  const JsonDocument metadata(send(owner.Token, "GET", "", "?metadata").Body);
  EXPECT_EQ(metadata["size"].Int(), 4);
  EXPECT_EQ(metadata["customMetadata"]["a"].Text(), "b");
  EXPECT_EQ(send(stranger.Token, "GET").Status, 403);
  EXPECT_EQ(send("", "GET").Status, 401);
}

}  // namespace LocalServices
