/*
 * Tests the room against a server played by the test itself, with real frames over in-process
 * sockets. Script holds the server's side: `match` is its state, `respond` writes its answer to
 * each new connection, and `server` is its end of the latest one. ScriptedRoom adds a log of
 * signals, and its helpers send a frame, let time pass and return what was logged. Most tests join
 * first, then patch, message or break the connection and compare the log. The last ones run the
 * base class without a server, and feed a room thousands of damaged frames.
 */
#include "game/auction/room/AuctionRoom.h"

#include <gtest/gtest.h>
#include <random>

#include "engine/data/Text.h"
#include "engine/net/InProcessWebSockets.h"
#include "engine/net/SharedState.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/room/TestSignalLog.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

using Lines = TestSignalLog::Lines;

constexpr char Reservation[] = R"({"room":{"roomId":"r1","processId":"secret"},"sessionId":"me"})";

// "me" stands between two others, so an answer that follows the state's order differs from one
// that puts the local player first or last. Only lot 0 has bids; the other two are left at their
// defaults.
AuctionState StartedMatch() {
  return {.status = "PLAY",
          .lots = {{.bidValue = 30, .nextBidValue = 40}, {}, {}},
          .players = {{"zoe", {.name = "Zoe"}}, {"me", {.name = "Me"}}, {"al", {.name = "Al"}}}};
}

// The full state travels as a patch from an empty one. The schema can be replaced to play a server
// whose state is laid out differently.
std::string JoinedFrame(const AuctionState& state, const std::string& schema = DescribeSchema<AuctionState>()) {
  return R"({"type":"joined","roomId":"r1","sessionId":"me","schema":)" + schema + R"(,"state":)" +
         MakePatch(AuctionState{}, state) + "}";
}
std::string PatchFrame(const std::string& patch) { return R"({"type":"patch","patch":)" + patch + "}"; }
std::string MessageFrame(const std::string& message) { return R"({"type":"message","message":)" + message + "}"; }

// A room, and a server that the test plays frame by frame.
struct Script {
  explicit Script(Runtime& runtime) {
    // Runs for each connection, rejoins included. It captures `this`, so a Script must stay where
    // it was built.
    runtime.Provide<IWebSockets, InProcessWebSockets>([this](const WebSocketAddress&, WebSocket socket) {
      joinTimes.push_back(System<Clock>().RealTime());
      server.emplace(std::move(socket));
      // An empty response sends nothing, which plays a server that accepts the connection and then
      // stays silent.
      if (const std::string response = respond(); !response.empty()) server->Send(response);
    });
    GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>());
    GameServices::RegisterService<SignalBoard>(std::make_unique<SignalBoard>());
    CreateRoom();
  }

  void CreateRoom() {
    auto handler = std::make_unique<ConnectionHandler>();
    // The address has no effect here, because the callback above ignores it.
    handler->ConnectToServer("ws://rooms:1");
    room = std::make_shared<AuctionRoom>(std::move(handler));
  }

  AuctionState match = StartedMatch();
  // Reads `match` when a connection arrives, not when it is set, so a rejoin gets the state as the
  // test has left it by then.
  std::function<std::string()> respond = [this] { return JoinedFrame(match); };
  std::optional<WebSocket> server;
  std::vector<double> joinTimes;
  std::shared_ptr<AuctionRoom> room;
};

class ScriptedRoom : public testing::Test, protected Testing::Stage, protected Script {
 protected:
  // The base classes are built in the order they are declared, and `signals` after them. Stage is
  // therefore ready when Script asks for its runtime, and the dispatcher and the first room exist
  // before the log does.
  ScriptedRoom() : Script(Runtime()) { signals.AddEventsOf(*room); }

  void Join() {
    Await(room->ConnectWithReservation(Reservation, "City01", false));
    // Drops what the join itself has announced, so a test's first comparison sees only what it
    // causes.
    signals.Take();
  }
  Lines Deliver(const std::string& frame) {
    server->Send(frame);
    Pass(0.1);
    return signals.Take();
  }
  Lines Patch(const std::string& patch) {
    const JsonDocument document(patch);
    // The server's own state takes the patch as well. Otherwise a later rejoin would bring back
    // the older match.
    ApplyPatch(match, document.Root());
    return Deliver(PatchFrame(patch));
  }
  Lines ReceivedByServer() {
    Pass(0.1);
    Lines frames;
    while (const auto frame = server->Receive()) frames.push_back(*frame);
    return frames;
  }
  void RefuseJoins(int count) {
    for (int i = 0; i < count; ++i) ExpectLog("refuses the join: full");
    // The lambda owns its copy of `count`, which runs down with each connection: with 2, two joins
    // are refused and the third succeeds. Once it is used up, later joins succeed as well.
    respond = [this, count]() mutable {
      return count-- > 0 ? R"({"type":"error","message":"full"})" : JoinedFrame(match);
    };
  }
  static SignalBoard& Board() { return GameServices::GetService<SignalBoard>(); }

  TestSignalLog signals;
};

TEST_F(ScriptedRoom, SendsItsJoinAndItsCommands) {
  room->SendBid();  // goes nowhere
  Join();
  room->SendBid();
  room->SendLotReady();
  room->SendEmoji("wow");
  room->SendPower("calculator");
  room->SendPower("stop", "al");
  room->ReloadPowerAmount("stop");
  room->LeaveRoom();
  // The room is gone before the server reads anything, so the commands must have been handed over
  // by then and the closure must still be a normal one. The bid sent before the join is missing
  // from the expected frames.
  room.reset();
  EXPECT_EQ(ReceivedByServer(),
            (Lines{R"({"type":"join","roomId":"r1","sessionId":"me","processId":"secret"})",
                   MessageFrame(R"({"command":"AUCTION_BID","commandIndex":0})"),
                   MessageFrame(R"({"command":"AUCTION_LOT_READY","commandIndex":0})"),
                   MessageFrame(R"({"command":"EMOJI","commandIndex":0,"args":{"emoji":"wow"}})"),
                   MessageFrame(R"({"command":"POWER","commandIndex":0,"args":{"powerId":"calculator"}})"),
                   MessageFrame(R"({"command":"POWER","commandIndex":0,"args":{"powerId":"stop","targetId":"al"}})"),
                   MessageFrame(R"({"command":"BUY_POWER","commandIndex":0,"args":{"powerId":"stop"}})")}));
  EXPECT_EQ(server->End().value().Code, NormalClosure);
}

TEST_F(ScriptedRoom, AFailedJoinThrowsAndChangesNothing) {
  const std::string otherSchema = Replace(DescribeSchema<AuctionState>(), "uint8", "int32");
  // The silent server has to stay last, since the check of the ten seconds below uses the latest
  // join time.
  const std::pair<std::string, std::string> cases[] = {
      {R"({"type":"error","message":"full"})", "full"},
      {JoinedFrame(match, otherSchema), "schema"},
      {JoinedFrame({.currentLot = 256}), "currentLot"},
      {"hello", "can't be read"},
      {"", "doesn't respond"},
  };
  for (const auto& [response, error] : cases) {
    respond = [&] { return response; };
    const auto join = room->ConnectWithReservation(Reservation, "City01", true);
    // The limit lies just above the ten seconds that a join waits for a response, so the silent
    // case can finish too.
    PassUntil([&] { return join.IsFinished(); }, 10.1);
    EXPECT_TRUE(join.Failure() && Describe(join.Failure()).contains(error)) << error;
  }
  EXPECT_NEAR(System<Clock>().RealTime() - joinTimes.back(), 10, 0.05);
  // None of the failed attempts may leave its ids or its city behind in the room.
  EXPECT_EQ(room->GetRoomId() + room->GetSessionId() + room->CityId(), "");
  EXPECT_FALSE(room->Reconnected());
  EXPECT_EQ(signals.Take(), Lines{});
}

TEST_F(ScriptedRoom, AnnouncesAPatchInAFixedOrderAfterApplyingAllOfIt) {
  // The match starts out without a status, so the first patch can bring it to PLAY.
  match.status = "";
  Join();
  // Asks the room for the bid during the very first signal. The answer is 35 and not 30, although
  // the signal for that bid follows later, which shows that the whole patch was applied before
  // anything was announced.
  signals.On<OnAuctionStartedSignal>(
      [&](auto& start) { return Format("{0} at {1}", start.RoomId, room->GetCurrentBidValue()); });
  signals.On<OnChangeBidValueSignal>([](auto& bid) { return Format("bid {0} on {1}", bid.BidValue, bid.LotIndex); });
  signals.On<OnChangeBidOwnerSignal>([](auto& bid) { return Format("{0} leads {1}", bid.BidOwner, bid.LotIndex); });
  signals.On<OnChangeCountdownSignal>([](auto& countdown) { return Format("dole {0}", countdown.Dole); });
  signals.On<OnLotStartedSignal>([](auto& lot) { return Format("of {0}, from {1}", lot.LotCount, lot.InitialBid); });
  signals.On<OnLotFinishedSignal>([](auto& lot) { return "to " + lot.WinnerName.value_or("nobody"); });
  signals.On<PlayerPowersChangedSignal>([](auto& player) { return player.playerId + ToJson(player.powers); });
  signals.On<PlayerEffectsChangedSignal>(
      [](auto& player) { return Format("{0} {1}", player.playerId, player.effects.size()); });

  // The patch names the lots before the status, yet the start comes first: the order is the
  // room's, not the patch's.
  EXPECT_EQ(Patch(R"({"lots":{"0":{"status":"INSPECT","bidValue":35}},"status":"PLAY"})"),
            (Lines{"start", "r1 at 35", "bid 35 on 0", "inspect 0"}));
  EXPECT_LT(System<Clock>().UtcNow() - Board().Look<OnLotInspectSignal>()->StartInspectPhase,
            TimeSpan::FromSeconds(0.2));
  EXPECT_EQ(Patch(R"({"lots":{"0":{"status":"PLAY"}}})"), (Lines{"play 0", "of 3, from 35"}));
  EXPECT_FALSE(Board().Look<OnLotInspectSignal>());
  // The patch lists "al" before "me" and the players before the lots. The signals follow the state
  // instead: lot 0, then "me", then "al". The change of money raises none.
  EXPECT_EQ(Patch(R"({"players":{"al":{"money":5,"effects":{"stop":{}}},"me":{"powers":{"stop":{"amount":2}}}},)"
                  R"("lots":{"0":{"dole":1,"bidOwner":"al","bidValue":40}}})"),
            (Lines{"bid 40 on 0", "al leads 0", "dole 1", R"(me[{"id":"","expiration":0,"amount":2}])", "al 1"}));
  // Values that are sent again unchanged raise nothing, and neither does the next bid value, which
  // has no signal.
  EXPECT_EQ(Patch(R"({"status":"PLAY","lots":{"0":{"dole":1,"nextBidValue":50}}})"), Lines{});
  // A null removes the entry, so the signal for "al" carries an empty list of effects.
  EXPECT_EQ(Patch(R"({"currentLot":1,"lots":{"0":{"status":"FINISHED"}},"players":{"al":{"effects":{"stop":null}}}})"),
            (Lines{"sold 0", "to Al", "al 0"}));

  ExpectLog("Failed to Send Rewards!");
  // Lot 1 jumps over two phases and the match jumps over FINISHED. Each phase skipped is still
  // announced, the lots before the match.
  EXPECT_EQ(Patch(R"({"status":"REWARDS_ERROR","lots":{"1":{"status":"FINISHED"}}})"),
            (Lines{"inspect 1", "play 1", "of 3, from 0", "sold 1", "to nobody", "finish", "OnAuctionFinish",
                   "OnRoomResultFailed"}));
}

TEST_F(ScriptedRoom, RanksResultsAndAnswersEmptyValuesForWhatTheStateLacks) {
  // Zoe's lots bring 50 - 100 = -50 and 40 - 20 = 20, together -30. The 490 of lot 1 belong to
  // "ghost", who is no player, and so appear in no row. Lot 3 would earn more than an int holds.
  match.lots = {{.bidValue = 100, .bidOwner = "zoe", .lotItemsPrice = 50},
                {.bidValue = 10,
                 .bidOwner = "ghost",
                 .items = {{"b", {"lamp", "NEW"}}, {"a", {"vase", "OLD"}}},
                 .boxes = {{"x", {"crate", "ring", "WORN"}}},
                 .lotItemsPrice = 500},
                {.bidValue = 20, .bidOwner = "zoe", .lotItemsPrice = 40},
                {.bidValue = -5, .lotItemsPrice = INT_MAX}};
  match.players["al"].trophiesEarned = 20;
  // There are four lots, so index 4 is one past the end and every query about the current lot has
  // to answer from an empty record.
  match.currentLot = 4;
  Join();
  Lines rows;
  for (const Results& row : room->GetResults())
    rows.push_back(Format("{0} {1} {2}", row.PlayerData.PlayerName, row.PlayerProfit, row.PlayerTrophies));
  // "Me" and "Al" tie at 0 and keep the state's order; the 20 trophies don't lift Al above.
  EXPECT_EQ(rows, (Lines{"Me 0 0", "Al 0 20", "Zoe -30 0"}));
  EXPECT_EQ(room->GetLocalPlayerData().PlayerName, "Me");
  EXPECT_EQ(room->GetEnemiesData().at(1).PlayerId, "al");
  // Items keep the order in which the state has them, not that of their keys: "b" comes first, so
  // index 1 is the vase of "a".
  EXPECT_EQ(room->GetItemIds(1).at(1).Id, "vase");
  EXPECT_EQ(room->GetBoxes(1).at(0).Item.Id, "ring");
  EXPECT_EQ(room->GetLotProfit(3), INT_MAX);

  // These are a negative index, an owner who is no player, a lot without a bidder and an index
  // past the end.
  for (const int lot : {-1, 1, 3, 4}) EXPECT_FALSE(room->GetLotOwner(lot)) << lot;
  EXPECT_EQ(room->GetCurrentLotStatus(), LotStatus::WAITING);
  EXPECT_EQ(room->GetNextBidValue() + room->GetRandomSeed() + room->GetPlayerTrophies("ghost"), 0);
  EXPECT_EQ(room->GetPlayerDataById("ghost").PlayerName, "");
}

TEST_F(ScriptedRoom, TurnsMessagesIntoSignalsAndSkipsBrokenOnes) {
  Join();
  signals.On<OnLotEffectSignal>([](auto& effect) { return ToJson(effect.highlight) + ToJson(effect.xray); });
  signals.On<OnArriveEmojiSignal>([](auto& emoji) { return emoji.playerId + ": " + emoji.emojiId; });
  // A highlight without an item id is dropped, and no signal is raised if none is left. An X-ray
  // entry is kept even when empty, and an empty X-ray list still shows the skill. The last case
  // raises two lot effects from one message, so that each carries a single list, and then the
  // emoji.
  const struct {
    const char* Message;
    Lines Signals;
    bool ShowsSkill;
  } cases[] = {
      {R"({"highlight":[{"id":"a"}]})", {}, false},
      {R"({"xray":[]})", {}, true},
      {R"({"emoji":"wow","client":"al","xray":[{},{"boxId":"b","itemId":"i","index":2}],"highlight":[{},{"itemId":"a"}]})",
       {R"(["a"][])", R"([][{"boxId":"","itemId":"","index":0},{"boxId":"b","itemId":"i","index":2}])", "al: wow"},
       true},
  };
  for (const auto& [message, expected, showsSkill] : cases) {
    EXPECT_EQ(Deliver(MessageFrame(message)), expected);
    const auto skill = Board().Consume<OnPlayerPassiveSkillSignal>();
    EXPECT_EQ(skill ? skill->playerId + " " + skill->skillId : "", showsSkill ? "me xray" : "");
  }
  // The second message has a valid rank beside a broken field. It is dropped as a whole, which is
  // why RankedUp() is still false afterwards.
  for (const char* broken : {R"({"rank":"high"})", R"({"rank":3,"xray":5})", "[]"}) {
    ExpectLog("broken message");
    EXPECT_EQ(Deliver(MessageFrame(broken)), Lines{});
  }
  EXPECT_FALSE(room->RankedUp());
  Deliver(MessageFrame(R"({"rank":2})"));
  EXPECT_TRUE(room->RankedUp());
  EXPECT_EQ(room->GetNewRank(), 2);
  // Unlike a broken patch, a broken message doesn't cost the connection: the first join is still
  // the only one.
  EXPECT_EQ(joinTimes.size(), 1u);
}

TEST_F(ScriptedRoom, ABrokenPatchIsALostConnection) {
  Join();
  for (const std::string& broken :
       {PatchFrame(R"({"status":"FINISHED","lots":{"0":{"dole":128}}})"), std::string("{")}) {
    ExpectLog("broken patch");
    // The "start" comes from the rejoin, which finds the match still being played.
    EXPECT_EQ(Deliver(broken), Lines{"start"});
    // Lets the new connection last for a while, since one that breaks right after its rejoin is
    // treated as a failed attempt.
    Pass(5, 0.1);
  }
  EXPECT_EQ(joinTimes.size(), 3u);
}

TEST_F(ScriptedRoom, ANormalClosureIsFinalAndADisconnectionOnlyBeforeTheRewards) {
  const std::pair<const char*, Lines> cases[] = {{"", {"OnRoomDisconnect"}},
                                                 {"PLAY", {"OnRoomDisconnect"}},
                                                 {"FINISHED", {"OnRoomDisconnect"}},
                                                 {"REWARDS_SENT", {}}};
  for (const auto& [status, expected] : cases) {
    match.status = status;
    Join();
    server->Close();
    Pass(9, 0.1);
    EXPECT_EQ(signals.Take(), expected) << status;
  }
  // One join for each case, so nine seconds after a normal closure the room hasn't tried to come
  // back.
  EXPECT_EQ(joinTimes.size(), std::size(cases));
}

TEST_F(ScriptedRoom, AConnectionThatBreaksRightAfterItsRejoinIsAFailedAttempt) {
  Join();
  // Cuts the connection every 0.1 seconds, so no rejoin lasts, and counts the joins that reach the
  // server meanwhile.
  const auto countRejoins = [this](double seconds) {
    joinTimes.clear();
    for (const double end = System<Clock>().RealTime() + seconds; System<Clock>().RealTime() < end; Pass(0.1))
      server.reset();
    return joinTimes.size();
  };
  // The pauses between the attempts are 0.5, 1 and 1.5 seconds long, so quick breaks don't start
  // the series anew.
  EXPECT_EQ(countRejoins(4), 4u);  // after 0, 0.5, 1.5 and 3 seconds
  Pass(8, 0.1);                    // the next one lasts
  signals.Take();
  // After a connection that has lasted, the room gets the full series again: five attempts, and
  // then it gives up although most of the 20 seconds remain.
  EXPECT_EQ(countRejoins(20), 5u);
  EXPECT_EQ(signals.Take().back(), "OnRoomDisconnect");
}

TEST_F(ScriptedRoom, LeavingEndsARejoin) {
  for (const int refusals : {0, 1, 5}) {  // during an attempt, in the first pause, in the last pause
    // Each round needs a new room because the previous one was left, and the log has to be
    // attached to it again.
    CreateRoom();
    signals.AddEventsOf(*room);
    Join();
    // Set only after the join, which would otherwise be refused itself.
    RefuseJoins(refusals);
    joinTimes.clear();
    server.reset();
    // Stops as soon as the expected attempt reaches the server. Without refusals that is before
    // the room has handled the answer; otherwise the next line lets the refusal arrive, so that
    // the room is left during a pause.
    PassUntil([&] { return std::ssize(joinTimes) == std::max(refusals, 1); });
    if (refusals > 0) Pass(0.1);
    room->LeaveRoom();
    // Long enough for any further attempt to show up in `joinTimes`.
    Pass(9, 0.1);
    EXPECT_EQ(signals.Take(), Lines{}) << refusals;
    EXPECT_EQ(std::ssize(joinTimes), std::max(refusals, 1));
    ReceivedByServer();
    // An open attempt is closed normally by leaving. After a refusal that connection had already
    // ended, so leaving has nothing left to close.
    EXPECT_EQ(server->End().value().Code, refusals == 0 ? NormalClosure : AbnormalClosure);
  }
}

TEST_F(ScriptedRoom, ARejoinBringsTheRankTogetherWithTheRewards) {
  Join();
  match.status = "REWARDS_SENT";
  respond = [this] { return Replace(JoinedFrame(match), R"("schema")", R"("rank":2,"schema")"); };
  server.reset();
  // Waits for the status alone, then expects the rank at once: whoever reacts to the rewards must
  // be able to read it already.
  PassUntil([&] { return room->GetAuctionStatus() == AuctionStatus::REWARDS; });
  EXPECT_EQ(room->GetNewRank(), 2);
}

TEST_F(ScriptedRoom, ASeatWithoutAReservationIsRejoinedByItsIds) {
  // Joins without the helper, which would drop the first "start". The second one is the repeat
  // after the rejoin.
  Await(room->Reconnect("r1", "me"));
  server.reset();
  Pass(0.1);
  EXPECT_EQ(ReceivedByServer(), Lines{R"({"type":"reconnect","roomId":"r1","sessionId":"me"})"});
  EXPECT_EQ(signals.Take(), (Lines{"start", "start"}));
}

TEST_F(ScriptedRoom, AListenerMayReleaseTheRoom) {
  // The listener drops the test's only pointer in the middle of an announcement. The "finish"
  // expected below comes after that, so the room has to keep itself alive until it is done.
  const Subscription release =
      GameServices::GetService<SignalDispatcher>().AddListener<OnLotFinishedSignal>([&] { room.reset(); });
  for (const bool byRejoin : {false, true}) {
    // The previous round left the match finished, and the join has to begin with one that is being
    // played.
    match = StartedMatch();
    CreateRoom();
    Join();
    match.status = match.lots[0].status = "FINISHED";
    // The same change arrives once as a patch and once as the state of a rejoin, since both ways
    // end in an announcement.
    byRejoin ? server.reset() : server->Send(PatchFrame(MakePatch(StartedMatch(), match)));
    Pass(0.1);
    EXPECT_EQ(signals.Take(), (Lines{"inspect 0", "play 0", "sold 0", "finish"}));
    EXPECT_FALSE(room);
  }
}

// A room that writes its state itself, and skips phases on purpose.
class RoomWithoutServer final : public AuctionRoomBase {
 public:
  void Change(const std::function<void(AuctionState&)>& change) {
    change(state);
    AnnounceChanges({.FillsGaps = false});
  }

  // The overrides from here on only satisfy the interface. Of these, the session id matters to the
  // base class, which uses it to tell the local player from the others.
  bool Reconnected() const override { return false; }
  std::string CityId() const override { return {}; }
  std::optional<AuctionConnectionData> ConnectionData() const override { return {}; }
  Task<AuctionConnectionData> ConnectWithReservation(std::string, std::string, bool) override { return {}; }
  Task<AuctionConnectionData> Connect(std::string, std::string, std::string) override { return {}; }
  Task<> Reconnect(std::string, std::string) override { return {}; }
  void LeaveRoom() override {}
  void SendBid() override {}
  void SendLotReady() override {}
  void SendEmoji(const std::string&) override {}
  void SendPower(const std::string&) override {}
  void SendPower(const std::string&, const std::string&) override {}
  void ReloadPowerAmount(const std::string&) override {}
  std::string GetRoomId() const override { return "offline"; }
  std::string GetSessionId() const override { return "me"; }
  bool RankedUp() const override { return false; }
  int GetNewRank() const override { return 0; }
};

TEST_F(ScriptedRoom, ARoomWithoutAServerMaySkipPhasesAndChangeItsStateInAListener) {
  RoomWithoutServer offline;
  // The start of the match makes the listener change the state while the outer announcement is
  // still running. The inner one raises "play 0", and the outer one doesn't repeat it, because in
  // its copies lot 0 hasn't started.
  GameServices::GetService<SignalDispatcher>().AddListener<OnAuctionStartedSignal>(
      offline, [&] { offline.Change([](AuctionState& state) { state.lots[0].status = "PLAY"; }); });
  offline.Change([](AuctionState& state) { state = StartedMatch(); });
  // Passes over FINISHED, and since gaps aren't filled, no "finish" is expected.
  offline.Change([](AuctionState& state) { state.status = "REWARDS_SENT"; });
  EXPECT_EQ(signals.Take(), (Lines{"start", "play 0"}));
}

// Damages a frame in one place. The frame must not be empty, since its size is used as a divisor.
std::string Mutate(std::string frame, std::mt19937& random) {
  const char* const values[] = {"null", "-1",   "255",    "2147483647",   "-2147483648",
                                "1e99", "\"\"", "\"me\"", "\"FINISHED\"", "\"PLAY\"",
                                "[]",   "{}",   "[[{}]]", "true",         "\"\xff\""};
  const std::size_t at = random() % frame.size();
  // When no colon follows, this is npos, and the search below then starts past the end and finds
  // nothing either. That case returns the frame unchanged.
  const std::size_t colon = frame.find(':', at);
  const std::size_t end = frame.find_first_of(",{}[", colon);
  switch (random() % 8) {
    case 0:
      return frame.erase(at, random() % 20);
    case 1:
      return frame.replace(at, 1, 1, static_cast<char>(random()));
    case 2:
      return frame.insert(at, frame.substr(random() % frame.size(), random() % 30));
    default:  // still JSON, mostly
      // Replaces what stands between a colon and the next delimiter: "dole":1} can become
      // "dole":2147483647}. Five of the eight draws end up here, because damage that can still be
      // parsed gets further into the room than broken JSON.
      return end == std::string::npos ? frame
                                      : frame.replace(colon + 1, end - colon - 1, values[random() % std::size(values)]);
  }
}

TEST(HostileRoomServer, MutatedFramesCrashNothing) {
  Runtime runtime;
  Script script(runtime);
  std::map<MessageType, int> logged;
  System<Console>().quiet = true;
  const Subscription counting =
      System<Console>().Written.Listen([&](const ConsoleMessage& line) { ++logged[line.type]; });
  AuctionState later = script.match;
  later.lots[0] = {90, 99, "al", 2, {{"a", {"vase", "OLD"}}}, {{"b", {"crate", "ring", "NEW"}}}, 7, "FINISHED", 200};
  later.players["me"] = {
      .money = 5, .rank = 1, .powers = {{"stop", {"stop", 1, 2}}}, .effects = {{"c", {.valueInt = 9}}}};
  later.currentLot = 1;
  // The first two frames lead to the later state and back again, so the patches keep having
  // something to change.
  const std::string frames[] = {
      PatchFrame(MakePatch(script.match, later)), PatchFrame(MakePatch(later, script.match)),
      MessageFrame(R"({"rank":2,"highlight":[{"itemId":"a"}],"xray":[{"index":1}],"emoji":"wow","client":"al"})")};
  // The fixed seed gives the same sequence of random numbers in each run.
  std::mt19937 random(1);
  // Three in four joins are answered intact, so that the room is connected often enough to receive
  // the patches; the others are damaged too.
  script.respond = [&] { return random() % 4 ? JoinedFrame(later) : Mutate(JoinedFrame(later), random); };
  Task<AuctionConnectionData> join;
  AuctionRoom& room = *script.room;
  const auto connect = [&] { join = room.ConnectWithReservation(Reservation, "City01", false); };
  const Subscription again = room.OnRoomDisconnect.Listen(connect);
  connect();

  // Counts frames sent, not rounds: a round without an open connection sends nothing and leaves
  // the count alone.
  for (int sent = 0; sent < 10'000;) {
    runtime.Frame(3);
    // A first join that fails isn't repeated by the room and has to be started again here. After a
    // lost connection the listener above does it.
    if (join.Failure()) connect();
    while (script.server->Receive()) continue;
    if (script.server->End()) continue;
    script.server->Send(Mutate(frames[sent++ % std::size(frames)], random));
    // The queries run on whatever state the damaged frames have left, including a current lot that
    // doesn't exist.
    room.GetResults();
    room.GetLotOwner(room.GetCurrentLotIndex());
    room.GetBoxes(room.GetCurrentLotIndex());
  }
  // Bad input has to end as a logged error, not as an exception. The lower bound for errors proves
  // that the damage was really noticed and that the loop didn't just send harmless frames.
  EXPECT_EQ(logged[MessageType::Exception], 0);
  EXPECT_GT(logged[MessageType::Error], 1000);

  // After all this the room must still recover with an intact server. The 40 is the next bid of
  // lot 0 in the fresh match, while the later state had 99 there and pointed to lot 1.
  script.respond = [&] { return JoinedFrame(StartedMatch()); };
  script.server.reset();
  for (int i = 0; i < 10; ++i) runtime.Frame(3);
  EXPECT_EQ(room.GetNextBidValue(), 40);
}

}  // namespace
}  // namespace Gavelon
