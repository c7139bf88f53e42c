/*
 * Checks that a bundle's content_id follows the bundle's files and not the folder they lie in, by
 * comparing the shipped content, a copy and a changed copy.
 */
#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "localservices/TestPlayer.h"
#include "testing/Folders.h"

namespace LocalServices {
namespace {

constexpr const char* Address = "https://games.test/dlc/v1/dlcs/sample/download?store=google";

JsonDocument MetadataOf(const std::filesystem::path& content) {
  // The server lives for one call, so nothing it has read is carried over to the next folder.
  Services services({.Content = content});
  const TestPlayer player(services);
  // The same address without a token has to be refused first.
  EXPECT_EQ(services.Handle({.Url = Address}).Status, 401);
  return JsonDocument(
      services.Handle({.Url = Address, .Headers = {{"x-corvane-game-user-id-token", player.Token}}}).Body);
}

TEST(Dlc, ABundlesVersionChangesOnlyWithItsFiles) {
  const Testing::TemporaryFolder content;
  std::filesystem::copy(FindContentFolder(), content.Path(), std::filesystem::copy_options::recursive);
  const JsonDocument shipped = MetadataOf(FindContentFolder());
  const JsonDocument copied = MetadataOf(content.Path());
  // The new file lies in a subfolder, so the version has to cover nested files too.
  ASSERT_TRUE(WriteFile(content.Path() / "dlc/sample/More/Text.txt", "more"));
  const JsonDocument changed = MetadataOf(content.Path());

  EXPECT_EQ(shipped["url"].Text(), "https://games.test/dlc/v1/bundles/sample");
  EXPECT_EQ(shipped["content_id"].Text(), copied["content_id"].Text());
  EXPECT_NE(shipped["content_id"].Text(), changed["content_id"].Text());
}

}  // namespace
}  // namespace LocalServices
