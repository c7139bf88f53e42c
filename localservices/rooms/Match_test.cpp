/*
 * Plays whole matches on simulated time and checks timing, bidding, powers, skills, drawn lots and
 * bots. Table reserves and joins a seat for each entrant, then moves the match on with Wait() or
 * WaitFor(), so that a test can stop a millisecond before or right at an event. Seeds are fixed,
 * which makes each run repeatable. The statistical tests run many seeds or draws and compare
 * totals with bounds.
 */
#include "localservices/rooms/Match.h"

#include <gtest/gtest.h>

#include "engine/data/Record.h"
#include "localservices/rooms/Lots.h"
#include "testing/ThriftyPlayer.h"

namespace LocalServices {

using namespace std::chrono_literals;

// Loaded once and shared by the tests. The date is fixed, so the content doesn't depend on the day
// of the run.
static const Content& GameContent() {
  static const Content content = [] {
    Content loaded(FindContentFolder());
    loaded.MoveTo(DateTime(2026, 6, 3));
    return loaded;
  }();
  return content;
}

// Static, because a Match keeps only a reference to its venue, which must outlive it.
static const Venue& City01() {
  static const Venue venue(GameContent(), "City01");
  return venue;
}

// The tests below count on these figures: prices are bid up against 600 coins, and bots are
// expected near 100 trophies.
static Entrant Newcomer() { return {.UserId = "user", .Start = {.money = 600, .trophies = 100}}; }

// A match in City01 whose players have all joined; bots take the other seats.
struct Table {
  // Time stands still while the entrants join, so with four of them no bot gets a seat. ids keeps
  // their order, which makes a seat number an index into it.
  explicit Table(const std::vector<Entrant>& entrants, std::uint64_t seed = 1) : match(City01(), Random(seed), 0s) {
    for (const Entrant& entrant : entrants) match.Join(ids.emplace_back(match.Reserve(entrant)));
  }

  void Wait(Time time) {
    // The end is worked out once, before the loop. Each Advance() that returns true has run one
    // event; the last returns false and leaves the time exactly at the end.
    for (const Time until = match.Now() + time; match.Advance(until);) {
    }
  }
  // Returns at once if the current lot already has this status. A minute without an event fails
  // the test instead of looping forever.
  void WaitFor(std::string_view lotStatus) {
    while (match.IsWaiting() || Lot().status != lotStatus) ASSERT_TRUE(match.Advance(match.Now() + 1min));
  }
  const LotState& Lot() const { return match.CurrentLot(); }
  const PlayerState& Player(std::size_t seat) const { return *match.State().players.Find(ids[seat]); }

  Match match;
  std::vector<std::string> ids;
};

// A Match can't be copied, so the table has to be built directly in the caller's variable, as
// returning a temporary does.
static Table FourPlayers(const Entrant& each = Newcomer()) { return Table({each, each, each, each}); }

TEST(Match, ALotOpensWhenAllAreReadyAndIsSoldAfterSixSilentSeconds) {
  Table table = FourPlayers();
  auto& [match, ids] = table;
  for (const auto& id : ids) {
    table.Wait(1s);
    EXPECT_EQ(table.Lot().status, "");
    match.Ready(id);
  }
  // The lot opened with the last ready, and its inspection takes 10 s. The readies given during it
  // don't shorten it: 1 ms before the end the status is still INSPECT.
  table.Wait(9999ms);
  EXPECT_EQ(table.Lot().status, "INSPECT");
  for (const auto& id : ids) match.Ready(id);
  // The last millisecond starts the bidding, and two steps of 2 s bring dole from 0 to 2.
  table.Wait(1ms + 4s);
  EXPECT_EQ(table.Lot().dole, 2);

  // The bid puts dole back to 0. The sale is then due after 3 steps of 2 s, and the loop stops 1
  // ms short of it, at 5.999 s.
  match.Bid(ids[0]);
  for (const int dole : {0, 1, 2}) {
    table.Wait(1999ms);
    EXPECT_EQ(table.Lot().dole, dole);
    EXPECT_EQ(table.Lot().lotItemsPrice, 0);
    if (dole < 2) table.Wait(1ms);
  }
  // A single step runs the sale and nothing after it, whereas Wait() would run on through whatever
  // else is due by then.
  match.Advance(match.Now() + 1ms);
  EXPECT_EQ(table.Lot().status, "FINISHED") << "the sale comes before the next lot is current";
  EXPECT_GT(table.Lot().lotItemsPrice, 0);

  // Nobody is ready for the second lot, so it opens by itself 15 s after the sale.
  table.Wait(14999ms);
  EXPECT_EQ(match.State().currentLot, 1);
  EXPECT_EQ(table.Lot().status, "") << "a ready during the last lot doesn't count";
  table.Wait(1ms);
  EXPECT_EQ(table.Lot().status, "INSPECT");

  table.Wait(1h);
  EXPECT_EQ(match.State().status, "FINISHED");
  // The index starts at 0, so the match ends with its fifth lot.
  EXPECT_EQ(match.State().currentLot, 4);
}

TEST(Match, ALostPlayerHoldsUpNobodyWhoIsReady) {
  Table table = FourPlayers();
  auto& [match, ids] = table;
  for (const std::size_t seat : {0, 1}) match.Disconnect(ids[seat]);
  match.Ready(ids[2]);
  table.Wait(1s);
  EXPECT_EQ(table.Lot().status, "") << "one is connected, and not ready yet";
  // Seat 2 is now the only one connected, and it is ready. The disconnection itself must open the
  // lot, since no further ready comes.
  match.Disconnect(ids[3]);
  table.Wait(1ms);
  EXPECT_EQ(table.Lot().status, "INSPECT");

  table.WaitFor("FINISHED");
  // With nobody connected, "all who are connected are ready" would hold for an empty group. It
  // mustn't open the lot early: 14 s is still within the 15 s pause.
  match.Disconnect(ids[2]);
  table.Wait(14s);
  EXPECT_EQ(table.Lot().status, "") << "while all are away, they have time to return";
}

TEST(Match, BidsRaiseThePriceAndOnlyTheWinnerPays) {
  Table table = FourPlayers();
  auto& [match, ids] = table;
  table.WaitFor("INSPECT");
  match.Bid(ids[0]);
  EXPECT_EQ(table.Lot().bidValue, 30) << "bidding hasn't begun";

  table.WaitFor("PLAY");
  std::vector<int> prices;
  // Seats 0 and 1 take turns from the opening price of 30. A bid adds 10 or a tenth rounded down,
  // whichever is more: 100 + 10 = 110, 121 + 12 = 133, 542 + 54 = 596. The second call in each
  // turn must change nothing, as the leader can't outbid himself.
  for (std::size_t turn = 0; turn < 26; ++turn) {
    match.Bid(ids[turn % 2]);
    match.Bid(ids[turn % 2]);  // the leader
    prices.push_back(table.Lot().bidValue);
  }
  EXPECT_EQ(prices, std::vector({40,  50,  60,  70,  80,  90,  100, 110, 121, 133, 146, 160, 176,
                                 193, 212, 233, 256, 281, 309, 339, 372, 409, 449, 493, 542, 596}));
  match.Bid(ids[2]);
  EXPECT_EQ(table.Lot().bidOwner, ids[1]) << "nobody can pay 655";
  EXPECT_EQ(table.Player(0).lastBid, 542);
  // A bid takes no money yet. The 596 coins are paid at the sale, which leaves 600 - 596 = 4.
  EXPECT_EQ(table.Player(1).money, 600);

  table.Wait(5999ms);
  EXPECT_EQ(table.Lot().status, "PLAY") << "the leader's last coins are worth the usual wait";
  table.WaitFor("INSPECT");
  EXPECT_EQ(table.Player(0).money, 600);
  EXPECT_EQ(table.Player(1).money, 4);
  EXPECT_EQ(table.Player(1).lastBid, 0);

  table.Wait(1h);
  std::map<std::string, int> places;
  for (const Result& result : match.Results()) places[result.SessionId] = result.Place;
  // Places start at 0 and can be shared. The three who bought nothing tie at 0, and the buyer
  // comes after all three, at 3.
  EXPECT_EQ(places, (std::map<std::string, int>{{ids[0], 0}, {ids[1], 3}, {ids[2], 0}, {ids[3], 0}}));
}

TEST(Match, GoesFasterWhileNoPersonCanPayTheNextBid) {
  // Plays a match to its end without a human bid and returns the time it took. Advance() takes a
  // point in time, so 1h is a limit counted from the start, and each call runs one event.
  const auto length = [](std::initializer_list<int> money) {
    std::vector<Entrant> entrants;
    for (const int coins : money) entrants.push_back({.UserId = "user", .Start = {.money = coins}});
    Table table(entrants);
    while (table.match.State().status != "FINISHED") table.match.Advance(1h);
    return table.match.Now();
  };
  const Time usual = length({600});
  EXPECT_LT(length({39}), usual / 2) << "the first bid costs 40";
  // One person who can still pay is enough to keep the usual pace.
  EXPECT_GT(length({39, 600}), usual / 2);
}

TEST(Match, PowersCostAUseAndRestUntilTheirCooldownOrTheLotEnds) {
  Entrant entrant = Newcomer();
  entrant.Start.powers = {{"stop", {.id = "stop", .amount = 3}}, {"calculator", {.id = "calculator", .amount = 1}}};
  Table table = FourPlayers(entrant);
  auto& [match, ids] = table;
  // Tries the power and tells whether it worked. A use must be deducted exactly when a new
  // cooldown is shown, so a refused attempt costs nothing.
  const auto stop = [&](const std::string& target) {
    const PowerState before = *table.Player(0).powers.Find("stop");
    match.UsePower({ids[0], "stop", target});
    const PowerState after = *table.Player(0).powers.Find("stop");
    EXPECT_EQ(after.amount < before.amount, after.expiration != before.expiration);
    return after.amount < before.amount;
  };
  table.WaitFor("INSPECT");
  EXPECT_FALSE(stop(ids[1]));
  table.WaitFor("PLAY");
  // The target is ignored here: the effect lands on seat 3, the user.
  match.UsePower({ids[3], "calculator", ids[2]});
  const int estimate = table.Player(3).effects.Find("calculator")->valueInt;
  // Refused in turn: the user himself, a rival who already has an effect, and an id that isn't in
  // the match.
  for (const std::string& target : {ids[0], ids[3], std::string("nobody")}) EXPECT_FALSE(stop(target));
  EXPECT_TRUE(stop(ids[1]));

  // The lot would be sold after 6 s of silence. A bid every 4 s, from the two who aren't stopped,
  // keeps it open long enough to see the cooldown end.
  for (std::size_t turn = 0; turn < 12; ++turn) {  // 48 s
    match.Bid(ids[2 + turn % 2]);
    table.Wait(4s);
  }
  table.Wait(999ms);
  EXPECT_FALSE(stop(ids[1]));
  table.Wait(1ms);
  EXPECT_TRUE(stop(ids[1])) << "5 s of effect and 45 s of cooldown, less a second";

  table.WaitFor("FINISHED");
  // The true value is shown only after the sale, so the estimate is kept until then. It may be off
  // by a tenth.
  EXPECT_NEAR(estimate, table.Lot().lotItemsPrice, table.Lot().lotItemsPrice / 10);
  EXPECT_TRUE(table.Player(1).effects.empty());
  table.WaitFor("PLAY");
  match.UsePower({ids[3], "calculator"});
  EXPECT_TRUE(table.Player(3).effects.empty()) << "it is used up";
  // The second use was about 26 s ago, well within its 49 s of rest, so this one works only
  // because the cooldowns ended with the lot. It is the last of the three uses.
  EXPECT_TRUE(stop(ids[1]));
}

TEST(Match, SkillsTellTheirOwnerTheTruth) {
  Entrant gifted = Newcomer();
  gifted.Skills = {{"pimpmybid", 1}, {"xray", 1}, {"highlight", 1, {"Rare", "Epic"}}};
  Entrant unlucky = gifted;
  // With a chance of 1 a skill must work and with 0 it mustn't, so the outcome is certain in spite
  // of the random draws.
  for (Skill& skill : unlucky.Skills) skill.Chance = 0;
  std::size_t hints = 0;
  for (std::uint64_t seed = 0; seed < 40; ++seed) {
    gifted.Skills[1].SeesEveryBox = seed % 2 == 0;
    Table table({gifted, unlucky, unlucky, unlucky}, seed);
    EXPECT_EQ(table.Player(0).money, 750);
    EXPECT_EQ(table.Player(1).money, 600);
    table.WaitFor("INSPECT");
    // Taken as the lot opens but checked after the sale, when the boxes show what was in them.
    const std::vector<Message> messages = table.match.TakeMessages();
    table.WaitFor("FINISHED");
    std::vector<std::string> rare, highlighted;
    for (const auto& [key, item] : table.Lot().items)
      if (const std::string rarity = City01().Things.at(item.itemId).Rarity; rarity == "Rare" || rarity == "Epic")
        rare.push_back(item.itemId);
    for (const auto& [to, json] : messages) {
      EXPECT_EQ(to, table.ids[0]);
      const JsonDocument hint(json);
      for (const JsonNode item : hint["highlight"].Items()) highlighted.push_back(item["itemId"].Text());
      long seen = 0;
      for (const JsonNode box : hint["xray"].Items()) {
        ++seen;
        EXPECT_NE(box["itemId"].Text(), "");
        // The index is the box's position in the lot's order, not its key.
        EXPECT_EQ(box["itemId"].Text(), (table.Lot().boxes.begin() + box["index"].Int())->second.itemId);
      }
      const auto isFilled = [](const auto& box) { return !box.second.itemId.empty(); };
      // The skill shows either every filled box or just one. Empty boxes aren't counted.
      if (seen > 0)
        EXPECT_EQ(seen, gifted.Skills[1].SeesEveryBox ? std::ranges::count_if(table.Lot().boxes, isFilled) : 1);
    }
    // Order matters too: the highlighted things come in the order of the lot's items.
    EXPECT_EQ(highlighted, rare);
    hints += messages.size();
  }
  // Without this the checks above could pass on no hints at all. More than 60 in 40 matches means
  // more than one a match.
  EXPECT_GT(hints, 60);
  EXPECT_TRUE(SkillsOf("char9", 1, GameContent()).at(0).SeesEveryBox);
  EXPECT_FLOAT_EQ(SkillsOf("char1", 3, GameContent()).at(0).Chance, 0.21f);
  EXPECT_FLOAT_EQ(SkillsOf("char1", 99, GameContent()).at(0).Chance, 0.42f) << "the last level of the table";
}

TEST(Lots, FollowTheOddsAndTheFairGuessIsFair) {
  Random random(1);
  std::map<std::string, double> count;
  for (int i = 0; i < 3000; ++i) {
    const LotState lot = DrawLot(City01(), random);
    ++count[std::to_string(lot.items.size() + lot.boxes.size()) + " things"];
    ++count[std::to_string(lot.boxes.size()) + " boxes"];
    for (const auto& [key, box] : lot.boxes) {
      ++count[box.itemId.empty() ? "empty" : "filled"];
      if (!box.itemId.empty()) ASSERT_EQ(box.boxId, City01().Things.at(box.itemId).BoxType);
    }
    // Sealing must hide both the thing and its condition, so the two joined texts have to be
    // empty.
    for (const auto& [key, box] : Sealed(lot).boxes) ASSERT_EQ(box.itemId + box.state, "");
    for (const ItemState& item : ThingsIn(lot)) {
      const Thing& thing = City01().Things.at(item.itemId);
      ++count[thing.Rarity];
      // Junk gets labels of its own, so the shares of OLD, WORN and NEW below cover only the other
      // things.
      ++count[thing.IsJunk ? "junk " + item.state : item.state];
    }
    count["value"] += lot.lotItemsPrice;
    count["guess"] += FairGuess(Sealed(lot), City01());
  }
  // Shares are percentages of the listed names alone. The tolerance grows with the share: 25 may
  // be off by 0.75 + 1.5 = 2.25, while 0 allows none at all.
  const auto expectShares = [&](const std::map<std::string, double>& shares) {
    double total = 0;
    for (const auto& [name, share] : shares) total += count[name];
    for (const auto& [name, share] : shares)
      EXPECT_NEAR(count[name] / total * 100, share, share * 0.03 + 0.3 * std::sqrt(share)) << name;
  };
  expectShares({{"5 things", 0}, {"6 things", 25}, {"7 things", 25}, {"8 things", 25}, {"9 things", 25}});
  expectShares({{"1 boxes", 0}, {"2 boxes", 50}, {"3 boxes", 50}, {"4 boxes", 0}});
  expectShares({{"empty", 16.7}, {"filled", 83.3}});
  expectShares({{"Common", 70}, {"Rare", 23}, {"Epic", 6}, {"Legendary", 1}});
  expectShares({{"OLD", 30}, {"WORN", 50}, {"NEW", 20}});
  expectShares({{"junk WORN", 100}, {"junk OLD", 0}, {"junk NEW", 0}});
  EXPECT_NEAR(count["value"] / count["guess"], 0.98, 0.02) << "the conditions average 0.98";
  EXPECT_EQ(City01().ValueOf("item101", "OLD"), 6);
  EXPECT_EQ(City01().ValueOf("item101", "NEW"), 16);
}

TEST(Bots, ComeOneByOneAndPlayLikeRivals) {
  Entrant entrant = Newcomer();
  entrant.UnlockedPowers = {"stop"};
  int lateBids = 0, emojis = 0, stops = 0;
  for (std::uint64_t seed = 0; seed < 50; ++seed) {
    Table table({entrant}, seed);
    const AuctionState& state = table.match.State();
    // The human joins at 0 s and a bot follows every 2 s. At 5.999 s two have come, and the third
    // fills the table at 6 s.
    table.Wait(5999ms);
    EXPECT_EQ(state.players.size(), 3);
    table.Wait(1ms);
    ASSERT_EQ(state.status, "PLAY");
    std::set<std::string> names;
    for (const auto& [id, player] : state.players) {
      EXPECT_TRUE(names.insert(player.name).second);
      EXPECT_NEAR(player.trophies, 100, 20);
      // Bots are equipped only with powers that a human at the table has unlocked, here "stop".
      EXPECT_FALSE(player.powers.contains("calculator"));
    }
    // Compares the lot before and after each event. A fall of dole from 2 to 0 during PLAY means a
    // bid in the last step before the sale.
    for (LotState before = table.Lot(); table.match.Advance(1h); before = table.Lot())
      lateBids += before.dole == 2 && table.Lot().status == "PLAY" && table.Lot().dole == 0;
    emojis += static_cast<int>(table.match.TakeMessages().size());
    for (const auto& [id, player] : state.players)
      for (const auto& [name, power] : player.powers) stops += power.expiration != 0;
  }
  EXPECT_GT(lateBids, 25);
  EXPECT_GT(emojis, 25);
  EXPECT_GT(stops, 25);
}

// The percentage of matches won by a player who bids up to this share of the fair guess, always after a second.
static int PercentWon(const Venue& venue, double share) {
  constexpr int matches = 500;
  int won = 0;
  for (std::uint64_t seed = 0; seed < matches; ++seed) {
    Match match(venue, Random(seed), 0s);
    const std::string id = match.Reserve({.UserId = "user", .Start = {.money = venue.MinimumMoney}});
    match.Join(id);
    Testing::PlayMatch(match, id, venue, share);
    // A shared first place counts as a win.
    won += match.Results().back().Place == 0;
  }
  return won * 100 / matches;
}

TEST(Match, IsWorthPlaying) {
  // An even chance among four would be 25 percent. Careful bidding must beat that without winning
  // most matches by far, while bidding without limit or not at all must do worse.
  const int prudent = PercentWon(City01(), 0.9);
  EXPECT_GE(prudent, 35);
  EXPECT_LT(prudent, 60);
  EXPECT_LT(PercentWon(City01(), 1000), 35);
  EXPECT_LT(PercentWon(City01(), 0), 5);
}

}  // namespace LocalServices
