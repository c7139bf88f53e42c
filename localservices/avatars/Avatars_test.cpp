#include <gtest/gtest.h>

#include "engine/data/Encoding.h"
#include "engine/data/Files.h"
#include "localservices/Players.h"
#include "localservices/TestPlayer.h"
#include "localservices/avatars/RandomAvatar.h"
#include "testing/Folders.h"

namespace LocalServices {
namespace {

std::string Wearing(std::string_view part, std::size_t padding = 0) {
  return ToBase64(R"({"slotData":[{"category":2,"partName":""},)" + JsonObject("category", 19, "partName", part) +
                  "]}" + std::string(padding, ' '));
}

struct AvatarRoutesTest : testing::Test {
  int Save(const std::string& data) {
    player.Put("/avatar/customization", JsonObject("data", data));
    return player.Status;
  }
  std::string Stored() { return player.Get("/avatar/customization")["data"].RequireText(); }
  int Buy(std::string_view id) {
    player.Post("/avatar/purchase-avatar-item", JsonObject("id", id));
    return player.Status;
  }
  std::string Balances() { return ToJson(player.Get("/me")["currencies"]); }
  void SetRank(int rank) {
    services.Transact("a test", [&](const Transaction& all) { all.Players.Get(player.Id).currencies.rank = rank; });
  }

  Services services{{}};
  TestPlayer player{services};
};

TEST_F(AvatarRoutesTest, StoreOnlyADocumentWhosePartsThePlayerOwns) {
  EXPECT_EQ(Stored(), "");
  const std::string free = Wearing("body-lanyard", 65'000);
  EXPECT_EQ(Save(free), 200);

  const std::pair<std::string, int> refused[] = {
      {"not base64", 400},
      {"", 400},
      {ToBase64("[1]"), 400},
      {ToBase64(R"({"slotData": 3})"), 400},
      {Wearing("body-lanyard", 65'536), 413},
      {Wearing("body-tie"), 403},
      {Wearing("crown-wood"), 403},
      {Wearing("no-such-part"), 403},
  };
  for (const auto& [data, status] : refused) EXPECT_EQ(Save(data), status) << data.substr(0, 120);
  EXPECT_TRUE(Stored() == free);

  EXPECT_EQ(Buy("body-tie"), 200);
  EXPECT_EQ(Save(Wearing("body-tie")), 200);
  EXPECT_EQ(Stored(), Wearing("body-tie"));
}

TEST_F(AvatarRoutesTest, SellAnItemOnce) {
  for (const char* id : {"body-tie", "body-tie", "hair-bun"}) EXPECT_EQ(Buy(id), 200);
  const JsonDocument me = player.Get("/me");
  EXPECT_EQ(me["currencies"]["softCurrency"].Int(), 1600);
  EXPECT_EQ(ToJson(me["currencies"]["avatarItems"]), R"(["body-tie"])");
}

TEST_F(AvatarRoutesTest, RefuseWhatIsUnknownLockedOrTooDear) {
  const std::tuple<const char*, int, int> cases[] = {
      {"nothing", 1, 404}, {"head-boater", 1, 403}, {"crown-wood", 1, 403}, {"face-monocle", 4, 422}};
  for (const auto& [id, rank, status] : cases) {
    SetRank(rank);
    const std::string before = Balances();
    EXPECT_EQ(Buy(id), status) << id;
    EXPECT_EQ(Balances(), before) << id;
  }
}

TEST(RandomAvatar, WearsNothingThatMustBeWon) {
  Services services({});
  services.Transact("a test", [](const Transaction& all) {
    for (int i = 0; i < 500; ++i) {
      const JsonDocument avatar(FromBase64(RandomAvatar(all.Random, all.Content)).value());
      for (const JsonNode slot : avatar["slotData"].Items())
        for (const JsonNode item : all.Content["avatarItems"].Items())
          if (item["asset"].Text() == slot["partName"].Text()) ASSERT_NE(item["priceType"].Text(), "won");
    }
  });
}

TEST(AvatarRoutes, SellOnlyForCoinsAndGems) {
  const Testing::TemporaryFolder content;
  std::filesystem::copy(FindContentFolder(), content.Path(), std::filesystem::copy_options::recursive);
  ASSERT_TRUE(WriteFile(content.Path() / "avatar.json",
                        R"({"avatarItems": [{"id": "halo", "price": 1, "priceType": "energy"}]})"));
  Services services({.Content = content.Path()});
  TestPlayer player(services);
  player.Post("/avatar/purchase-avatar-item", JsonObject("id", "halo"));
  EXPECT_EQ(player.Status, 403);
}

}  // namespace
}  // namespace LocalServices
