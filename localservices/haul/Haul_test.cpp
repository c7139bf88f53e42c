/*
 * Tests the two haul routes through requests on one prepared player. The fixture writes the
 * player's storage straight into the server, Move posts a choice of stacks, and Storage reads the
 * result back as text. The expected sums rest on the prices, slot counts and modifiers of the
 * content that the server loads by default.
 */
#include <gtest/gtest.h>

#include "localservices/Players.h"
#include "localservices/TestPlayer.h"

namespace LocalServices {
namespace {

// The player has won 7 pieces of item101, which fit 5 to a stack, and one of item121. Six more item101 are at home.
struct HaulRoutesTest : testing::Test {
  HaulRoutesTest() {
    // Change needs the server and the player's id, and both members exist by the time this body
    // runs. The quantity includes what is on the truck: 13 with 7 hauled leaves the 6 at home.
    Change([](Player& player) {
      player.storage = {{.itemId = "item101", .quantity = 13, .haulQuantity = 7, .state = "WORN"},
                        {.itemId = "item121", .quantity = 1, .haulQuantity = 1, .state = "NEW"}};
      player.currencies.softCurrency = 0;
    });
  }
  void Change(const std::function<void(Player&)>& change) {
    services.Transact("a test", [&](const Transaction& all) { change(all.Players.Get(player.Id)); });
  }
  const JsonDocument& Move(const std::string& items, bool withAd = false) {
    return player.Post("/haul/move-and-sell-excess-v2",
                       R"({"items":[)" + items + R"(],"ads":)" + (withAd ? "true}" : "false}"));
  }
  // Each item as "id quantity+haulQuantity".
  std::string Storage() {
    std::string text;
    for (const JsonNode item : player.Get("/me")["storage"].Items())
      text += item["itemId"].Text() + " " + std::to_string(item["quantity"].Int()) + "+" +
              std::to_string(item["haulQuantity"].Int()) + " ";
    return text;
  }

  // The player is made from the server, so the server is declared first.
  Services services{{}};
  TestPlayer player{services};
};

constexpr char Full[] = R"({"itemId":"item101","quantity":5,"state":"WORN"})";

TEST_F(HaulRoutesTest, KeepWhatThePlayerChoosesAndSellTheRest) {
  const JsonDocument& response = Move(Full, true);
  // Of the 7 pieces, 5 are kept and 2 are sold for 11 each, beside item121 for 4500. That makes
  // 4522, and 4974.2 with the ad, cut to 4974.
  EXPECT_EQ(response["haulRawSellAmount"].Int(), 2 * 11 + 4500);
  EXPECT_EQ(response["haulModifierSellAmount"].Int(), 4974) << "110% of it";
  EXPECT_EQ(response["currencies"]["softCurrency"].Int(), 4974);
  // The 5 kept pieces join the 6 at home.
  EXPECT_EQ(Storage(), "item101 11+0 ");
  EXPECT_EQ(Move("")["haulModifierSellAmount"].Int(-1), 0) << "the truck is empty";
  Move(Full);
  EXPECT_EQ(player.Status, 422) << "what is at home isn't on the truck";
}

TEST_F(HaulRoutesTest, RefuseWhatTheTruckCannotCarry) {
  const std::string one = R"({"itemId":"item101","quantity":1,"state":"WORN"})";
  const std::string cases[] = {
      R"({"itemId":"item101","quantity":6,"state":"WORN"})",  // more than a stack
      R"({"itemId":"item101","quantity":0,"state":"WORN"})",
      R"({"itemId":"item101","quantity":1,"state":"NEW"})",                             // another condition
      std::string(Full) + "," + R"({"itemId":"item101","quantity":3,"state":"WORN"})",  // more than was won
      one + "," + one + "," + one + "," + one + "," + one + "," + one + "," + one,      // seven stacks for six slots
  };
  for (const std::string& items : cases) {
    EXPECT_EQ(Move(items)["type"].Text(), "errors/42200") << items;
    // A refusal must undo what was already moved: in the fourth case the first 5 pieces are off
    // the truck before the next 3 prove too many.
    EXPECT_EQ(Storage(), "item101 13+7 item121 1+1 ") << items;
  }
}

TEST_F(HaulRoutesTest, SellSlotsForOneTruckload) {
  const auto buy = [&] { return player.Post("/haul/upgrade-slots", "{}")["currencies"]["hardCurrency"].Int(-1); };
  Change([](Player& changed) { changed.currencies.hardCurrency = 8 + 16 + 32 + 64 + 64 + 63; });
  // The prices are 8, 16, 32 and then 64 at most, so 247 gems pay for five purchases. The last 63
  // fall one short of the sixth, whose reply has no currencies.
  for (const int left : {239, 223, 191, 127, 63, -1}) EXPECT_EQ(buy(), left);
  EXPECT_EQ(player.Post("/haul/upgrade-slots", "{}")["type"].Text(), "errors/42259");
  // Five purchases of 2 slots; the refused ones added none.
  EXPECT_EQ(player.Get("/me")["currencies"]["haulSlotsTemporary"].Int(), 10);

  EXPECT_EQ(Move("")["currencies"]["haulSlotsTemporary"].Int(-1), 0);
  EXPECT_EQ(player.Post("/haul/upgrade-slots", "{}")["type"].Text(), "errors/42200") << "the truck is empty";
}

}  // namespace
}  // namespace LocalServices
