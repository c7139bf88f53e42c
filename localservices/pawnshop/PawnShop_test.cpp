/*
 * Plays a pawn shop through its HTTP calls, with a clock that moves only when a test calls Pass.
 * The fixture gives the player known balances and a single kind of item, so prices and times can
 * be worked out by hand. Tests act through player and read the outcome from the responses or,
 * through Stored, from the saved player. Change alters that saved player directly to set up a
 * situation.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "localservices/TestPlayer.h"

namespace LocalServices {
namespace {

// item101 is common: it costs 11, takes 20 seconds a piece, and 5 fit on a shelf.
struct PawnShopTest : testing::Test {
  // Of the 30 pieces, 2 are still on the truck, so 28 can be put on sale.
  PawnShopTest() {
    Change([](Player& player) {
      player.currencies = {.softCurrency = 100, .hardCurrency = 6, .storageSlots = 5, .rank = 3, .energy = 8};
      player.storage = {{.itemId = "item101", .quantity = 30, .haulQuantity = 2, .state = "WORN"}};
    });
  }

  void Change(const std::function<void(Player&)>& change) {
    services.Transact("a test", [&](const Transaction& all) { change(all.Players.Get(player.Id)); });
  }
  // Returns a copy, which later calls don't alter, so a test can compare the states before and
  // after.
  Player Stored() {
    Player copy;
    Change([&](Player& stored) { copy = stored; });
    return copy;
  }

  static std::string Stack(int quantity, std::string_view slotType = "permanent", std::string_view item = "item101") {
    return JsonObject("itemId", item, "quantity", quantity, "haulQuantity", 0, "state", "WORN", "slotType", slotType);
  }
  // Puts these quantities on sale, and returns the ids of their timers.
  std::vector<std::string> Pawn(std::initializer_list<int> quantities) {
    std::vector<std::string> ids;
    for (const int quantity : quantities)
      ids.push_back(player.Post("/pawn/multiple-v2", "[" + Stack(quantity) + "]").Root()[std::size_t{0}]["id"].Text());
    return ids;
  }
  std::vector<std::string> Queue() {
    return FromJson<std::vector<std::string>>(player.Get("/pawnshop")["pawnShop"]["currentQueueCustomers"]);
  }
  const JsonDocument& Act(const std::string& id, const char* action) {
    return player.Post("/pawnshop/" + id + "/actions/" + action, "{}");
  }
  // The time this many seconds from the test's present, in the form that the responses use.
  std::string In(double seconds) const { return (now + TimeSpan::FromSeconds(seconds)).ToIso(); }
  void Pass(double seconds) { now = now + TimeSpan::FromSeconds(seconds); }

  // The order of these members matters: services reads now through its callback, and player is
  // built on services.
  DateTime now{2026, 6, 1, 12, 0, 0, DateTimeKind::Utc};
  Services services{{.Now = [this] { return now; }}};
  TestPlayer player{services};
};

TEST_F(PawnShopTest, PutsAllStacksOnSaleOrNone) {
  const std::string good = Stack(5);
  // A good stack goes ahead of each bad one, so the 30 pieces left at the end show that it was
  // undone. The last case makes six stacks for five shelves. Only 3 pieces could still be taken by
  // then, so the 409 also shows that the shelf is checked before the items.
  for (const auto& [stack, status] : std::initializer_list<std::pair<std::string, int>>{
           {Stack(0), 422},
           {Stack(6), 422},
           {Stack(1, "cellar"), 422},
           {Stack(1, "permanent", "item102"), 422},
           {Stack(1, "permanent", "unicorn"), 404},
           {good + "," + good + "," + good + "," + good + "," + good, 409},
       }) {
    player.Post("/pawn/multiple-v2", "[" + good + "," + stack + "]");
    EXPECT_EQ(player.Status, status) << stack;
  }
  EXPECT_EQ(Stored().storage.front().quantity, 30);

  const JsonDocument& timers = player.Post("/pawn/multiple-v2", "[" + Stack(5) + "," + Stack(3) + "]");
  ASSERT_EQ(timers.Root().Size(), 2);
  EXPECT_EQ(timers.Root()[std::size_t{0}]["expiration"].Text(), In(100));
  EXPECT_EQ(timers.Root()[1]["expiration"].Text(), In(60));
  EXPECT_EQ(Stored().storage.front().quantity, 22);
  Change([](Player& stored) { stored.storage.front().quantity = 4; });
  EXPECT_EQ((player.Post("/pawn/multiple-v2", "[" + Stack(3) + "]"), player.Status), 422) << "two are on the truck";
}

// The client may not know which stack lies on a rented shelf.
TEST_F(PawnShopTest, AStackFindsAShelfOfEitherKind) {
  Change([](Player& stored) { stored.currencies.storageSlots = stored.currencies.storageSlotsTemporary = 2; });
  // The third stack finds both temporary shelves taken and goes on a permanent one. The fourth
  // takes the last shelf, which leaves none for the fifth.
  for (const char* kind : {"temporary", "temporary", "temporary", "permanent"}) {
    player.Post("/pawn/multiple-v2", "[" + Stack(1, kind) + "]");
    EXPECT_EQ(player.Status, 200);
  }
  player.Post("/pawn/multiple-v2", "[" + Stack(1) + "]");
  EXPECT_EQ(player.Status, 409);
  Pass(20);
  // The first two stacks lie on rented shelves, and each sale uses one up. The third was meant for
  // a rented shelf but lies on a permanent one, so its sale leaves the number at 0.
  for (const int rented : {1, 0, 0}) {
    Act(Queue().front(), "claim");
    EXPECT_EQ(Stored().currencies.storageSlotsTemporary, rented);
  }
}

TEST_F(PawnShopTest, OnlyTheFirstThreeCustomersAreServed) {
  EXPECT_TRUE(player.Get("/pawnshop")["hasExpired"].Bool());
  const auto ids = Pawn({5, 1, 2, 1});  // 100, 20, 40 and 20 seconds
  EXPECT_TRUE(Queue().empty());
  EXPECT_EQ(player.Get("/pawnshop")["pawnShop"]["queueExpiration"].Text(), In(20));
  // Three timers have ended by now, after 20, 20 and 40 seconds. The first stack has 59 seconds
  // left.
  Pass(41);
  EXPECT_EQ(Queue(), (std::vector{ids[1], ids[3], ids[2]}));
  // The first stack's timer ends at this moment, later than the other three, so its customer has
  // to wait outside.
  player.Post("/pawnshop/actions/reduce-timer", "{}");
  EXPECT_EQ(Queue(), (std::vector{ids[1], ids[3], ids[2]})) << "nobody jumps the queue";
  // The fallback text tells an empty value from a missing one.
  EXPECT_EQ(player.Get("/pawnshop")["pawnShop"]["queueExpiration"].Text("none"), "");
  for (const char* action : {"claim", "refusePawnOffer", "renewOffer"}) {
    Act(ids[0], action);
    EXPECT_EQ(player.Status, 409) << action;
  }
  const JsonDocument& refusal = Act(ids[1], "refusePawnOffer");
  EXPECT_EQ(refusal["itemStatusesQueue"].Size(), 3);
  EXPECT_EQ(refusal["queueExpiration"].Text(), In(0)) << "the fourth has moved up";
  // The stack's new timer of 20 seconds is running, so the repeated call succeeds without drawing
  // again.
  Act(ids[1], "refusePawnOffer");
  EXPECT_EQ(player.Status, 200) << "the response to the first request may have been lost";
  EXPECT_EQ(Queue(), (std::vector{ids[3], ids[2], ids[0]}));
  // All four stacks have finished again. That is more than the three places, so no more items are
  // asked for.
  Pass(20);
  EXPECT_FALSE(player.Get("/pawnshop")["notEnoughItemsOnSale"].Bool(true));
}

TEST_F(PawnShopTest, NobodyQueuesTwice) {
  const auto ids = Pawn({1, 1, 1, 1, 1});
  Pass(20);
  // Each round sends one customer away and waits 20 seconds, until the stack's new timer has ended
  // too. Five different customers must remain each time, whatever the draw.
  for (int i = 0; i < 20; ++i) {
    std::set<std::string> customers;
    for (const PawnedStack& stack : Stored().pawned) customers.insert(stack.customerId);
    EXPECT_EQ(customers.size(), ids.size());
    Act(Queue().front(), "refusePawnOffer");
    Pass(20);
  }
}

TEST_F(PawnShopTest, AsksForMoreItemsOnSaleOnlyWhileThereAreSome) {
  const auto asks = [&] { return player.Get("/pawnshop")["notEnoughItemsOnSale"].Bool(); };
  EXPECT_TRUE(asks());
  // Leaves just the pieces that are on the truck, which can't be put on sale.
  Change([](Player& stored) { stored.storage.front().quantity = stored.storage.front().haulQuantity; });
  EXPECT_FALSE(asks()) << "what is left is on the truck";
}

TEST_F(PawnShopTest, ASalePaysOnce) {
  Change([](Player& stored) {
    stored.currencies.energy = 30;  // as much as sales can earn
    stored.currencies.storageSlotsTemporary = 2;
  });
  const std::string id =
      player.Post("/pawn/multiple-v2", "[" + Stack(5, "temporary") + "]").Root()[std::size_t{0}]["id"].Text();
  Pass(100);
  const Player before = Stored();
  const int offer = before.pawned.front().offer;
  // Five pieces at 11 are worth 55, and customers offer from 80 to 160 percent of that: 44 to 88.
  EXPECT_GE(offer, 55 * 80 / 100);
  EXPECT_LE(offer, 55 * 160 / 100);
  Act(id, "claim");
  EXPECT_EQ(player.Status, 200);
  // The stack is gone after the first claim, so the second one must fail, and the balances below
  // must show a single payment.
  Act(id, "claim");
  EXPECT_NE(player.Status, 200);
  const Player after = Stored();
  EXPECT_EQ(after.currencies.softCurrency, 100 + offer);
  EXPECT_EQ(after.currencies.energy, 30);
  EXPECT_EQ(after.currencies.trophies, player.Get("/me")["currencies"]["trophies"].Int());
  EXPECT_GT(after.currencies.trophies, before.currencies.trophies);
  EXPECT_EQ(after.currencies.storageSlotsTemporary, 1) << "a rented shelf serves one sale";
  EXPECT_TRUE(after.pawned.empty());
}

TEST_F(PawnShopTest, SpinsCostEnergyOnceAndThenGems) {
  const std::string id = Pawn({5}).front();
  Pass(100);
  const std::vector sectors{50, 64, 75, 99};  // 0.9, 1.15, 1.35 and 1.8 times 55, rounded up
  for (const int spin : {1, 2}) {
    const JsonNode stack = Act(id, "renewOffer")["pawnItem"];
    EXPECT_EQ(stack["nextOfferCount"].Int(), spin);
    EXPECT_NE(std::ranges::find(sectors, stack["offerValue"].Int()), sectors.end()) << stack["offerValue"].Int();
  }
  // The first spin took 5 of the 8 energy, and the second took 4 of the 6 gems. The 2 gems left
  // don't pay for a third.
  EXPECT_EQ(Stored().currencies.energy, 3);
  EXPECT_EQ(Stored().currencies.hardCurrency, 2);
  EXPECT_EQ(Act(id, "renewOffer")["type"].Text(), "errors/42259");
}

TEST_F(PawnShopTest, RentsFourShelvesAtMostAndSellsAnyAmountOfEnergy) {
  // The first call adds 3 shelves. The second asks for 3 more but gets 1, as 4 is the limit.
  for (const int held : {3, 4})
    EXPECT_EQ(player.Post("/pawn/actions/rent-slot", R"({"quantity":3})")["currencies"]["storageSlotsTemporary"].Int(),
              held);
  Change([](Player& stored) { stored.currencies = {.hardCurrency = 45, .energy = 29}; });
  const JsonDocument& purchase = player.Post("/energySystem/purchase-energy", R"({"id":"energy02"})");
  // The pack adds 20 to 29, well past the 30 that sales can reach, and costs 30 of the 45 gems.
  EXPECT_EQ(purchase["currencies"]["energy"].Int(), 49);
  EXPECT_EQ(purchase["currencies"]["hardCurrency"].Int(), 15);
}

TEST_F(PawnShopTest, OlderClaimsFollowTheSameRules) {
  // Four customers come for three places. After the single claim the fourth moves up, so claim-all
  // finds three and empties the shop.
  const auto ids = Pawn({1, 1, 1, 1});
  Pass(20);
  EXPECT_EQ(player.Post("/pawn/" + ids[1] + "/actions/claim", "{}")["id"].Text(), "softCurrency");
  EXPECT_EQ(player.Post("/pawn/actions/claim-all", "{}")["claimedPawnIds"].Size(), 3);
  EXPECT_EQ(player.Get("/pawn").Root().Size(), 0);
}

}  // namespace
}  // namespace LocalServices
