#include <gtest/gtest.h>
#include <list>

#include "engine/data/Files.h"
#include "engine/data/Text.h"
#include "localservices/TestPlayer.h"
#include "localservices/rooms/Settlement.h"
#include "localservices/rooms/TestBidder.h"
#include "testing/Folders.h"
#include "testing/Mutated.h"

namespace LocalServices {

struct RoomsTest : testing::Test {
  explicit RoomsTest(std::filesystem::path content = FindContentFolder())
      : services({.Content = std::move(content),
                  .Now = [this] { return today; },
                  .SteadySeconds = [this] { return milliseconds / 1000.0; },
                  .Log = [this](const std::string& line) { log += line + "\n"; },
                  .LogFault = [this](const std::string& line) { faults.push_back(line); }}) {
    services.Seed(1);
  }
  void TearDown() override { EXPECT_EQ(faults, std::vector<std::string>()); }

  void Change(const TestPlayer& player, const std::function<void(Player&)>& change) {
    services.Transact("a test", [&](const Transaction& all) { change(all.Players.Get(player.Id)); });
  }
  Player Stored(const TestPlayer& player) {
    Player stored;
    Change(player, [&](const Player& found) { stored = found; });
    return stored;
  }

  TestBidder& Connect(std::string firstFrame) { return bidders.emplace_back(services, std::move(firstFrame)); }
  TestBidder& Sit(TestPlayer& player, const std::string& query = "character=char1&city=City01") {
    return Connect(JoinFrame(player.RequestRoom(query)));
  }
  bool IsRefused(std::string firstFrame) {
    const TestBidder& bidder = Connect(std::move(firstFrame));
    return bidder.Link.CloseCode() == CloseCodes::Refused && bidder.Frames.at(0).starts_with(R"({"type":"error")");
  }

  void Wait(double seconds) {
    milliseconds += static_cast<int>(std::lround(seconds * 1000));
    services.Step();
    for (TestBidder& bidder : bidders) bidder.Read();
  }
  void WaitUntil(const std::function<bool()>& condition) {
    for (int i = 0; i < 10'000 && !condition(); ++i) Wait(0.1);
    ASSERT_TRUE(condition());
  }
  void WaitForLot(const TestBidder& bidder, std::string_view status) {
    WaitUntil([&] { return !bidder.State.lots.empty() && bidder.Lot().status == status; });
  }
  // Bids on the first lot for as long as the money lasts, and returns when the match is over.
  void BuyTheFirstLot(TestBidder& bidder) {
    WaitUntil([&] {
      if (bidder.State.currentLot == 0) bidder.Command("AUCTION_BID");
      return bidder.State.status.starts_with("REWARDS");
    });
    ASSERT_EQ(bidder.State.lots[0].bidOwner, bidder.Id);
  }

  DateTime today = DateTime(2026, 6, 6, 10, 0, 0, DateTimeKind::Utc);  // a Saturday: event03 rests
  int milliseconds = 0;
  std::string log;
  std::vector<std::string> faults;
  Services services;
  TestPlayer ann{services};
  TestPlayer bob{services};
  std::list<TestBidder> bidders;
};

// ---- seats ---------------------------------------------------------------------------------------------------------

TEST_F(RoomsTest, MatchmakingChecksThePlayerAndSetsTheStake) {
  const struct {
    std::string character, city;
    int coins;
    std::string error;
    int money = 0;
  } cases[] = {
      {"char1", "City01", 630, "", 600},          {"char1", "City%30%31", 9000, "", 600},
      {"char1", "City01", 629, "errors/42259"},   {"char2", "City01", 9000, "errors/40300"},
      {"char1", "City02", 9000, "errors/40300"},  {"char1", "Atlantis", 9000, "errors/40400"},
      {"char1", "event01", 1499, "errors/42259"}, {"char1", "event01", 1500, "", 1440},
      {"char1", "event01", 9000, "", 1500},       {"char1", "event03", 90'000, "errors/40300"},
  };
  for (const auto& it : cases) {
    SCOPED_TRACE(it.city + " with " + std::to_string(it.coins));
    Change(ann, [&](Player& player) { player.currencies.softCurrency = it.coins; });
    const JsonDocument& response = ann.RequestRoom("character=" + it.character + "&city=" + it.city);
    EXPECT_EQ(response["type"].Text(), it.error);
    if (it.error.empty()) EXPECT_EQ(Connect(JoinFrame(response)).Self().money, it.money);
  }
  ann.Token = "wrong";
  ann.RequestRoom();
  EXPECT_EQ(ann.Status, 401);
}

TEST_F(RoomsTest, PowersThatAreLockedOrUsedUpStayAtHome) {
  const auto powersWith = [&](int rank, int calculators) {
    Change(ann, [&](Player& player) {
      player.currencies.rank = rank;
      player.currencies.calculatorPower = calculators;
    });
    std::string ids;
    for (const auto& [id, power] : Sit(ann, "character=char1&city=City01&power0=stop&power1=calculator").Self().powers)
      ids += id + std::to_string(power.amount) + " ";
    return ids;
  };
  EXPECT_EQ(powersWith(2, 5), "");
  EXPECT_EQ(powersWith(3, 5), "calculator5 ");
  EXPECT_EQ(powersWith(4, 5), "stop3 calculator5 ");
  EXPECT_EQ(powersWith(4, 0), "stop3 ");
}

TEST_F(RoomsTest, AReservationLapsesUnusedAndOtherwiseOutlastsTheMatch) {
  const std::string unused = JoinFrame(bob.RequestRoom());
  const std::string used = JoinFrame(ann.RequestRoom());
  TestBidder& first = Connect(used);
  Wait(14.9);
  EXPECT_EQ(first.State.players.size(), 3) << "no bot takes a reserved seat";
  Wait(0.1);
  EXPECT_TRUE(IsRefused(unused));
  Wait(1);
  EXPECT_EQ(first.State.status, "PLAY");

  TestBidder& second = Connect(used);
  EXPECT_EQ(first.Link.CloseCode(), CloseCodes::Normal) << "or the two would take the seat from each other forever";
  EXPECT_EQ(second.State, first.State);
  WaitUntil([&] { return second.State.status == "REWARDS_SENT"; });
  Wait(299.8);
  TestBidder& third = Connect(used);
  EXPECT_EQ(third.State, second.State);
  Wait(0.2);
  EXPECT_EQ(third.Link.CloseCode(), CloseCodes::Normal);
  EXPECT_TRUE(IsRefused(used));
}

TEST_F(RoomsTest, ASeatThatIsReservedAgainAndAgainHoldsUpNobody) {
  const TestBidder& waiting = Sit(ann);
  for (int i = 0; i < 80; ++i) {
    bob.RequestRoom();
    Wait(0.1);
  }
  EXPECT_EQ(waiting.State.status, "PLAY");
}

TEST_F(RoomsTest, OnlyTheSecretOpensASeatExceptOneOfTheDevelopmentJoin) {
  const auto byIds = [](const char* type, const TestBidder& seat, const std::string& secret = "") {
    return JsonObject("type", type, "roomId", seat.RoomId, "sessionId", seat.Id, "processId", secret);
  };
  const auto development = [&](const std::string& token, const std::string& user) {
    const JsonDocument options(JsonObject("userToken", token, "userId", user, "city", "City01", "character", "char1"));
    return JsonObject("type", "joinOrCreate", "name", "gavelon", "options", options.Root());
  };
  const JsonDocument reservation = ann.RequestRoom();
  const std::string secret = reservation["reservation"]["room"]["processId"].Text();
  TestBidder& reserved = Connect(JoinFrame(reservation));
  for (const std::string& frame :
       {byIds("join", reserved), byIds("join", reserved, "guess"), byIds("reconnect", reserved),
        development("wrong", bob.Id), development(bob.Token, ann.Id), CommandFrame("EMOJI")})
    EXPECT_TRUE(IsRefused(frame)) << frame;
  EXPECT_FALSE(reserved.Link.CloseCode());

  TestBidder& developer = Connect(development(bob.Token, bob.Id));
  EXPECT_EQ(developer.RoomId, reserved.RoomId);
  EXPECT_EQ(Connect(byIds("reconnect", developer)).Id, developer.Id);
  EXPECT_FALSE(developer.Frames[0].contains(secret) || developer.Frames[0].contains(ann.Id) || log.contains(secret));
}

TEST_F(RoomsTest, ANewRequestFreesASeatOnlyInARoomThatWaits) {
  TestBidder& rival = Sit(bob);
  TestBidder& first = Sit(ann);
  ann.RequestRoom("character=char1&city=City02");
  EXPECT_FALSE(first.Link.CloseCode()) << "a refused request changes nothing";
  TestBidder& elsewhere = Sit(ann, "character=char1&city=event01");
  Wait(6);
  EXPECT_NE(elsewhere.RoomId, rival.RoomId);
  EXPECT_EQ(first.Link.CloseCode(), CloseCodes::Normal);
  EXPECT_FALSE(rival.State.players.contains(first.Id));
  EXPECT_EQ(rival.State.status, "PLAY");

  EXPECT_NE(Sit(ann).RoomId, rival.RoomId) << "that room has started";
  EXPECT_FALSE(elsewhere.Link.CloseCode());
}

TEST_F(RoomsTest, LeavingIsFreeOnlyBeforeTheFirstLot) {
  const struct {
    double after;
    int code;
    bool pays;
  } cases[] = {{1, CloseCodes::Normal, false},
               {18.9, CloseCodes::Normal, false},
               {19, CloseCodes::Normal, true},
               {1, CloseCodes::Cut, false},
               {19, CloseCodes::Cut, true}};
  for (const auto& [after, code, pays] : cases) {
    TestPlayer leaver(services);
    TestBidder& rival = Sit(bob);
    TestBidder& bidder = Sit(leaver);
    Wait(after);
    bidder.Link.Close(code);
    WaitUntil([&] { return rival.State.status == "REWARDS_SENT"; });
    EXPECT_EQ(Stored(leaver).currencies.trophies > 20, pays) << after << " " << code;
    EXPECT_EQ(Stored(leaver).currencies.softCurrency, pays ? 1970 : 2000) << after << " " << code;
  }
}

// ---- a match -------------------------------------------------------------------------------------------------------

TEST_F(RoomsTest, TwoPlayersAndTwoBotsSeeOneState) {
  Change(ann, [](Player& player) {
    player.currencies.rank = 4;
    player.characters["char12"].level = 10;
  });
  TestBidder& seer = Sit(ann, "character=char12&city=City01&power0=stop");
  TestBidder& other = Sit(bob);
  Wait(4);
  EXPECT_EQ(seer.State.players.size(), 4);
  seer.Command("AUCTION_LOT_READY");
  other.Command("AUCTION_LOT_READY");
  EXPECT_EQ(other.Lot().status, "INSPECT");

  Wait(10);
  seer.Command("POWER", JsonObject("powerId", "stop", "targetId", other.Id));
  for (const double pause : {0.0, 4.999, 0.001}) {
    EXPECT_NE(other.Lot().bidOwner, other.Id);
    Wait(pause);
    other.Command("AUCTION_BID");
  }
  EXPECT_EQ(other.Lot().bidOwner, other.Id) << "the stop has ended";

  seer.Read();
  WaitUntil([&] {
    EXPECT_EQ(seer.State, other.State);
    return seer.State.status == "REWARDS_SENT";
  });
  const auto isXRay = [](const std::string& message) { return message.contains("xray"); };
  EXPECT_TRUE(std::ranges::any_of(seer.Messages, isXRay));
  EXPECT_FALSE(std::ranges::any_of(other.Messages, isXRay));
  EXPECT_EQ(Stored(ann).currencies.stopPower, 2);
}

TEST_F(RoomsTest, AKnownEmojiGoesToEverybodyOnceInItsCooldown) {
  TestBidder& sender = Sit(ann);
  TestBidder& other = Sit(bob);
  const std::pair<const char*, double> attempts[] = {
      {"unknown", 0}, {"emoji_laugh", 2.9}, {"emoji_laugh", 0.1}, {"emoji_cry", 0}};
  for (const auto& [emoji, pause] : attempts) {
    sender.Command("EMOJI", JsonObject("emoji", emoji));
    Wait(pause);
  }
  EXPECT_EQ(other.Messages, std::vector({JsonObject("emoji", "emoji_laugh", "client", sender.Id),
                                         JsonObject("emoji", "emoji_cry", "client", sender.Id)}));
  EXPECT_EQ(sender.Messages, other.Messages);
}

// ---- settlement ----------------------------------------------------------------------------------------------------

TEST_F(RoomsTest, TheEndBooksFeeLotsThingsAndTrophiesAndAnnouncesTheRank) {
  Change(ann, [](Player& player) { player.currencies.trophies = 49; });
  const std::string join = JoinFrame(ann.RequestRoom());
  TestBidder& bidder = Connect(join);
  BuyTheFirstLot(bidder);

  const LotState& lot = bidder.State.lots[0];
  const Player player = Stored(ann);
  int coins = 2000 - 30 - lot.bidValue + 430;  // with the reward of rank 2
  std::multiset<std::string> won, stored;
  const auto count = [&](const std::string& id, const std::string& state) {
    services.Transact("prices", [&](const Transaction& all) {
      const JsonNode item = Find(all.Content["items"], id);
      if (item["category"].Text() == "junk")
        coins += item["price"].Int();
      else if (item)
        won.insert(id + state);
    });
  };
  for (const auto& [key, item] : lot.items) count(item.itemId, item.state);
  for (const auto& [key, box] : lot.boxes) count(box.itemId, box.state);
  for (const StoredItem& stack : player.storage)
    for (int i = 0; i < stack.haulQuantity; ++i) stored.insert(stack.itemId + stack.state);
  EXPECT_EQ(player.currencies.softCurrency, coins);
  EXPECT_EQ(stored, won);
  EXPECT_EQ(player.currencies.trophies, 49 + bidder.Self().trophiesEarned);

  const std::vector<std::string> last(bidder.Frames.end() - 4, bidder.Frames.end());
  for (std::size_t i = 0; const char* part : {"FINISHED", "trophiesEarned", R"({"rank":2})", "REWARDS_SENT"})
    EXPECT_TRUE(last[i++].contains(part)) << part;
  const JsonDocument rejoined(Connect(join).Frames.at(0));
  EXPECT_EQ(rejoined["rank"].Int(), 2);
}

TEST_F(RoomsTest, TheBooksSellJunkChargeNoExtraMoneyAndGiveTheWinnerAChest) {
  Result result{.UserId = ann.Id,
                .Place = 1,
                .Stake = 600,
                .Lots = {{.Price = 500, .Things = {{"item1201", "WORN"}, {"item101", "OLD"}}},
                         {.Price = 220, .Things = {{"item101", "OLD"}}}},
                .PowerUses = {{"calculator", 1}, {"stop", 3}}};
  const auto settle = [&] {
    services.Transact("a test", [&](const Transaction& all) { Settle(result, Venue(all.Content, "City01"), all); });
  };
  settle();
  const Player player = Stored(ann);
  EXPECT_EQ(player.currencies.softCurrency, 2000 - 30 - 600 + 2);
  EXPECT_EQ(player.currencies.trophies, 20 + 12);
  EXPECT_EQ(player.currencies.calculatorPower, 2);
  EXPECT_EQ(player.currencies.stopPower, 0);
  ASSERT_EQ(player.storage.size(), 1);
  EXPECT_EQ(player.storage[0].quantity, 2);
  EXPECT_EQ(player.storage[0].haulQuantity, 2);
  EXPECT_EQ(player.chestSlots.size(), 1);

  result.Place = 0;
  settle();
  EXPECT_EQ(Stored(ann).chestSlots.size(), 2) << "the winner gets a chest";
}

// The same coins and powers can be brought to several matches at once.
TEST_F(RoomsTest, OnlyLotsThatArePaidInFullAreDelivered) {
  const struct {
    int coins, stops, things, left;
  } cases[] = {{630, 1, 3, 0}, {629, 1, 2, 199}, {390, 1, 1, 10}, {29, 1, 0, 0}, {630, 0, 0, 600}};
  for (const auto& [coins, stops, things, left] : cases) {
    SCOPED_TRACE(coins);
    Change(ann, [&](Player& player) {
      player.storage.clear();
      player.currencies = {.softCurrency = coins, .rank = 30, .stopPower = stops};
    });
    services.Transact("a test", [&](const Transaction& all) {
      Settle({.UserId = ann.Id,
              .Stake = 600,
              .Lots = {{.Price = 400, .Things = {{"item101", "OLD"}, {"item101", "OLD"}}},
                       {.Price = 350, .Things = {{"item101", "OLD"}}}},
              .PowerUses = {{"stop", 1}}},
             Venue(all.Content, "City01"), all);
    });
    const Player player = Stored(ann);
    EXPECT_EQ(player.storage.empty() ? 0 : player.storage[0].quantity, things);
    EXPECT_EQ(player.currencies.softCurrency, left);
  }
}

TEST_F(RoomsTest, AnEventGivesItsPrizesToTheFirstTwoPlaces) {
  const auto coinsAfter = [&](int place) {
    Change(ann, [](Player& player) { player.currencies = {.softCurrency = 1000, .rank = 5}; });
    services.Transact("a test", [&](const Transaction& all) {
      Settle({.UserId = ann.Id, .Place = place}, Venue(all.Content, "event01"), all);
    });
    return Stored(ann).currencies.softCurrency;
  };
  EXPECT_EQ(coinsAfter(0), 1000 - 60 + 150);
  EXPECT_EQ(coinsAfter(1), 1000 - 60 + 75);
  EXPECT_EQ(coinsAfter(2), 1000 - 60);
}

TEST_F(RoomsTest, APlayerWhoNeverReturnsIsSettledOnce) {
  Change(bob, [](Player& player) { player.currencies.rank = 30; });
  Sit(ann);
  Sit(bob);
  Change(bob, [](Player& player) { player.currencies.softCurrency = 10; });
  Wait(20);  // the first lot opens
  services.Add(ParseTrouble("/rooms cut"));
  Wait(80);
  EXPECT_EQ(bidders.front().Link.CloseCode(), CloseCodes::Cut);
  EXPECT_EQ(Stored(ann).currencies.softCurrency, 2000) << "nothing is booked before the end";
  for (int i = 0; i < 3; ++i) {
    Wait(300);
    EXPECT_EQ(Stored(ann).currencies.softCurrency, 1970);
  }
  EXPECT_EQ(Stored(bob).currencies.softCurrency, 0) << "as far as the balance goes";
  EXPECT_EQ(Stored(bob).currencies.trophies, 20) << "there are none at the last rank";
}

TEST_F(RoomsTest, AFailedSettlementBooksNothingForAnybody) {
  const auto play = [&](const std::function<void()>& sabotage) {
    TestBidder& bidder = Sit(ann);
    Sit(bob);
    sabotage();
    BuyTheFirstLot(bidder);
    EXPECT_EQ(bidder.State.status, "REWARDS_ERROR");
    EXPECT_EQ(bidder.Self().trophiesEarned, 0);
    EXPECT_EQ(Stored(ann).currencies.softCurrency, 2000);
  };
  play([&] { services.Add(ParseTrouble("/rooms unrewarded")); });
  play([&] { Change(bob, [](Player& player) { player.version = 1000; }); });
  EXPECT_EQ(std::exchange(faults, {}).size(), 1);
}

// ---- trouble -------------------------------------------------------------------------------------------------------

TEST_F(RoomsTest, ScriptsRefuseJoinsAndLeaveRequestsAlone) {
  services.Add(ParseTrouble("* refuse times=2"));
  const std::string join = JoinFrame(ann.RequestRoom());
  EXPECT_TRUE(IsRefused(join));
  EXPECT_TRUE(IsRefused(join));
  EXPECT_FALSE(IsRefused(join));
}

TEST_F(RoomsTest, AClientThatFloodsNeverReadsOrNeverJoinsIsClosedAndTheOthersPlayOn) {
  TestPlayer carl(services);
  TestBidder& polite = Sit(ann);
  TestBidder& flooder = Sit(bob);
  const TestBidder deaf(services, JoinFrame(carl.RequestRoom()));
  const Connection idle = services.Connect();
  for (int i = 0; i < 300; ++i) flooder.Command("AUCTION_BID");
  EXPECT_EQ(flooder.Link.CloseCode(), CloseCodes::Misbehaved);
  WaitUntil([&] {
    polite.Command("EMOJI", JsonObject("emoji", "emoji_cry"));
    return polite.State.status == "REWARDS_SENT";
  });
  EXPECT_EQ(deaf.Link.CloseCode(), CloseCodes::Misbehaved);
  EXPECT_EQ(idle.CloseCode(), CloseCodes::Refused);
  EXPECT_FALSE(polite.Link.CloseCode());
  EXPECT_FALSE(polite.State.players[deaf.Id].connected);
}

TEST_F(RoomsTest, TenThousandMutatedFramesHarmNothing) {
  Change(ann, [](Player& player) {
    player.currencies = {
        .softCurrency = 1'000'000, .rank = 4, .cities = {"City01"}, .calculatorPower = 99, .stopPower = 99};
  });
  const JsonDocument options(
      JsonObject("userToken", bob.Token, "userId", bob.Id, "city", "City01", "character", "char1"));
  Random random(5);
  for (int round = 0; round < 10; ++round) {
    const std::string join = JoinFrame(ann.RequestRoom("character=char1&city=City01&power0=stop&power1=calculator"));
    TestBidder* bidder = &Connect(join);
    Wait(6);
    const std::string joins[] = {join, JsonObject("type", "joinOrCreate", "name", "gavelon", "options", options.Root()),
                                 JsonObject("type", "reconnect", "roomId", bidder->RoomId, "sessionId", bidder->Id)};
    const std::string commands[] = {
        CommandFrame("AUCTION_BID"), CommandFrame("AUCTION_LOT_READY"),
        CommandFrame("EMOJI", JsonObject("emoji", "emoji_cry")),
        CommandFrame("POWER", JsonObject("powerId", "calculator")),
        CommandFrame("POWER", JsonObject("powerId", "stop", "targetId", (bidder->State.players.end() - 1)->first))};
    for (int i = 0; i < 1000; ++i) {
      if (bidder->Link.CloseCode()) {
        bidders.clear();
        bidder = &Connect(join);
      }
      if (random.Chance(0.2f))
        TestBidder(services, Testing::Mutated(random, random.Pick(joins)));
      else
        bidder->Send(Testing::Mutated(random, random.Pick(commands)));
      Wait(0.1);
    }
    Wait(210);  // the match ends, and the seat stays open for some minutes
    EXPECT_EQ(Connect(join).State.status, "REWARDS_SENT");
  }
}

struct BrokenContent {
  BrokenContent() {
    std::filesystem::copy(FindContentFolder(), folder.Path(), std::filesystem::copy_options::recursive);
    const std::filesystem::path file = folder.Path() / "powers.json";
    EXPECT_TRUE(WriteFile(file, Replace(*ReadFile(file), "durationMs", "lost")));
  }
  Testing::TemporaryFolder folder;
};
struct FaultyRoomsTest : BrokenContent, RoomsTest {
  FaultyRoomsTest() : RoomsTest(folder.Path()) {}
};

TEST_F(FaultyRoomsTest, AFaultEndsOnlyItsRoomAndCostsNothing) {
  Change(ann, [](Player& player) { player.currencies.rank = 4; });
  TestBidder& unlucky = Sit(ann, "character=char1&city=City01&power0=calculator");
  TestBidder& elsewhere = Sit(bob, "character=char1&city=event01");
  WaitForLot(unlucky, "PLAY");
  unlucky.Command("POWER", JsonObject("powerId", "calculator"));
  EXPECT_EQ(unlucky.Link.CloseCode(), CloseCodes::Normal);
  WaitUntil([&] { return elsewhere.State.status == "REWARDS_SENT"; });
  EXPECT_EQ(Stored(ann).currencies.softCurrency, 2000);
  EXPECT_EQ(std::exchange(faults, {}).size(), 1);
}

}  // namespace LocalServices
