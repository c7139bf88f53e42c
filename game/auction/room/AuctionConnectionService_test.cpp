#include "game/auction/room/AuctionConnectionService.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <ranges>
#include <thread>

#include "engine/net/BeastWebSockets.h"
#include "engine/net/CurlHttp.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/auction/room/TestSignalLog.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/Endpoints.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/items/ItemConfig.h"
#include "localservices/Loopback.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using LocalServices::RoomTrouble;
using Lines = TestSignalLog::Lines;

constexpr int Fee = 30;  // of City01
constexpr int TrophiesByPlace[] = {20, 12, 6, 2};
constexpr int CoinsForRank2 = 430;

Lines WholeMatch() {
  Lines phases = {"start"};
  for (int lot = 0; lot < 5; ++lot)
    for (const char* phase : {"inspect", "play", "sold"}) phases.push_back(Format("{0} {1}", phase, lot));
  phases.insert(phases.end(), {"finish", "OnAuctionFinish"});
  return phases;
}

// A scripted player in City01, against the room server of the local services.
class OnlineMatch : public testing::Test {
 protected:
  OnlineMatch() { Prepare(); }

  void Prepare() {
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
    signals.emplace();
  }
  AuctionConnectionService& Connections() { return stage.GetService<AuctionConnectionService>(); }

  virtual void Wait() { stage.Runtime().Frame(0); }  // a frame in which no clock moves
  virtual void Step() { stage.Pass(0.1, 0.1); }
  virtual void ChangePlayer(const std::function<void(LocalServices::Player&)>& change) { stage.ChangePlayer(change); }

  template <class T>
  T Await(Task<T> task) {
    for (int i = 0; i < 20'000 && task.IsRunning(); ++i) Wait();
    return stage.Await(task);
  }

  void Join() {
    room = Await(Connections().ConnectToNewRoom("City01", "", ""));
    signals->AddEventsOf(*room);
  }

  // Is always ready, and bids up to the list prices of the loose items.
  void PlayUntil(const std::function<bool()>& condition) {
    for (int step = 0; !condition(); ++step) {
      if (step == 20'000) throw std::runtime_error("The match doesn't get there");
      if (step % 5 == 0) Act();
      Step();
    }
  }
  void Act() {
    const int lot = room->GetCurrentLotIndex();
    int limit = 0;
    for (const Auction::ItemData& item : room->GetItemIds(lot)) limit += ConfigOf(item).Price;
    if (room->GetCurrentLotStatus() == LotStatus::WAITING) room->SendLotReady();
    if (room->GetCurrentLotStatus() == LotStatus::PLAY && !IsOurs(lot) && room->GetNextBidValue() <= limit)
      room->SendBid();
  }
  void PlayUntilLot(int lot) {
    PlayUntil([&] { return room->GetCurrentLotIndex() == lot && room->GetCurrentLotStatus() == LotStatus::PLAY; });
  }
  void PlayToRewards() {
    PlayUntil([&] { return room->GetAuctionStatus() >= AuctionStatus::REWARDS; });
  }

  bool IsOurs(int lot) const { return room->GetLotOwner(lot).value_or(PlayerData{}).PlayerId == room->GetSessionId(); }
  const ItemConfig& ConfigOf(const Auction::ItemData& item) {
    return *stage.GetService<ItemRepository>().GetConfig(item.Id);
  }
  int Place() const {
    const int profit = room->GetPlayerTotalProfit(room->GetSessionId());
    return static_cast<int>(
        std::ranges::count_if(room->GetResults(), [&](auto& row) { return row.PlayerProfit > profit; }));
  }

  // Compares /me with what the room has shown, for a player who came with 40 trophies, 2000 coins and no items.
  void ExpectSettled() {
    const int trophies = TrophiesByPlace[Place()];
    const bool rises = 40 + trophies >= 50;
    int coins = 2000 - Fee + (rises ? CoinsForRank2 : 0);
    std::map<std::string, int> won, stored;
    for (int lot = 0; lot < room->GetLotCount(); ++lot) {
      if (!IsOurs(lot)) continue;
      coins -= room->GetLotBidValue(lot);
      std::vector<Auction::ItemData> items = room->GetItemIds(lot);
      for (const Auction::BoxData& box : room->GetBoxes(lot))
        if (!box.Item.Id.empty()) items.push_back(box.Item);
      for (const Auction::ItemData& item : items)
        ConfigOf(item).Category == "junk" ? coins += ConfigOf(item).Price : ++won[item.Id + item.State];
    }
    const JsonDocument me = Await(stage.GetService<GameApiClient>().GetProfile());
    for (const JsonNode item : me["storage"].Items())
      stored[item["itemId"].Text() + item["state"].Text()] += item["quantity"].Int();
    EXPECT_EQ(stored, won);
    EXPECT_EQ(me["currencies"]["softCurrency"].Int(), coins);
    EXPECT_EQ(me["currencies"]["trophies"].Int(), 40 + trophies);
    EXPECT_EQ(room->GetPlayerTrophies(room->GetSessionId()), trophies);
    EXPECT_EQ(room->GetNewRank(), rises ? 2 : 0);
  }
  void ResetPlayer() {
    ChangePlayer([](LocalServices::Player& player) {
      player.currencies.trophies = 40;
      player.currencies.rank = 1;
      player.currencies.softCurrency = 2000;
      player.storage.clear();
    });
  }

  void PlayAndCheckAWholeMatch() {
    ResetPlayer();
    std::vector<int> bids;
    auto& dispatcher = stage.GetService<SignalDispatcher>();
    const Subscription opening =
        dispatcher.AddListener<OnLotStartedSignal>([&](auto& lot) { EXPECT_EQ(lot.InitialBid, 30); });
    const Subscription bidding = dispatcher.AddListener<OnChangeBidValueSignal>([&](auto& bid) {
      if (bid.LotIndex == 0) bids.push_back(bid.BidValue);
    });
    Join();
    EXPECT_EQ(Connections().GetConnectedRoom(), room);
    EXPECT_TRUE(Connections().HasActiveAuction());
    EXPECT_FALSE(room->Reconnected());
    PlayToRewards();
    room->LeaveRoom();

    EXPECT_EQ(signals->Take(), WholeMatch());
    bids.resize(2);
    EXPECT_EQ(bids, (std::vector{30, 40}));
    EXPECT_FALSE(Connections().GetConnectedRoom());
    EXPECT_FALSE(Connections().HasActiveAuction());
    ExpectSettled();
  }

  void Cut(int refusedJoins) {
    stage.Services.Add({.Room = RoomTrouble::Cut});
    if (refusedJoins > 0) stage.Services.Add({.Room = RoomTrouble::RefuseJoin, .Times = refusedJoins});
    for (int i = 0; i < refusedJoins; ++i) stage.ExpectLog("refuses the join");
  }
  // The seconds from now until each of the next attempts to rejoin, and until the room has given up.
  std::vector<double> TimeRejoin(double duration) {
    std::vector<double> times;
    const auto note = [&] { times.push_back(System<Clock>().RealTime()); };
    const Subscription givenUp = room->OnRoomDisconnect.Listen(note);
    const Subscription attempts = System<Console>().Written.Listen([&](const ConsoleMessage& line) {
      if (line.text == "Trying to reconnect") note();
    });
    stage.Pass(duration, 0.001);
    for (double& time : times | std::views::reverse) time = std::round((time - times.front()) * 10) / 10;
    return times;
  }

  // Kills the game, and starts it again after the matches have run on for this long.
  void KillFor(double seconds) {
    room.reset();
    signals.reset();
    stage.Kill();
    stage.MatchClock += seconds;
    Prepare();
  }

  Testing::GameStage stage;
  std::optional<TestSignalLog> signals;
  std::shared_ptr<AuctionRoom> room;
};

TEST_F(OnlineMatch, APlayerPlaysWholeMatchesUntilAWinRaisesTheRank) {
  for (int match = 0; match < 20 && !HasFailure() && (!room || Place() > 0); ++match) PlayAndCheckAWholeMatch();
  EXPECT_EQ(room->GetPlayerTrophies(room->GetSessionId()), 20);
  EXPECT_TRUE(room->RankedUp());
  const JsonDocument reservation(room->ConnectionData()->ReservationJson);
  const std::string secret = reservation["room"]["processId"].RequireText();
  for (const Lines& texts : {stage.Log(), stage.Events})
    EXPECT_TRUE(std::ranges::none_of(texts, [&](auto& text) { return text.contains(secret); }));
}

// A machine that has been switched off.
class SilentWebSockets final : public IWebSockets {
  void Connect(const WebSocketAddress&, std::shared_ptr<WebSocketQueues>) override {}
};

class OnlineMatchOverSockets : public OnlineMatch {
 protected:
  OnlineMatchOverSockets() {
    stage.Runtime().Provide<IHttp, CurlHttp>();
    stage.Runtime().Provide<IWebSockets, BeastWebSockets>();
    ConnectTo(server.Address());
    server.Run([](LocalServices::Services& services) { services.Seed(1); });
    KvApp::Auth().LogoutGameUser();
    Await(KvApp::Auth().LoginWithInstallation());
    Await(stage.GetService<GameApiClient>().PostProfileInfo("Guest", "default"));
  }

  // Only the server's clock moves, so nothing times out on a busy machine.
  void Step() override {
    server.Run([&](LocalServices::Services& services) {
      serverClock += 0.1;
      services.Step();
    });
    Wait();
  }
  void Wait() override {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    OnlineMatch::Wait();
  }
  void ChangePlayer(const std::function<void(LocalServices::Player&)>& change) override {
    const std::string id = KvApp::Auth().GetGameUserId();
    server.Run([&](LocalServices::Services& services) {
      services.Transact("a test", [&](const LocalServices::Transaction& all) { change(all.Players.Get(id)); });
    });
  }

  double serverClock = 0;  // used only on the server's thread
  LocalServices::Loopback server{{.SteadySeconds = [this] { return serverClock; }}};
};

TEST_F(OnlineMatchOverSockets, APlayerPlaysAWholeMatch) {
  EXPECT_EQ(Endpoints::GetAuctionEndpoint(), Format("ws://127.0.0.1:{0}", server.Port()));
  PlayAndCheckAWholeMatch();
}

TEST_F(OnlineMatch, CutInTheSecondLotTheRoomGoesOnAndRepeatsOnlyTheStart) {
  ResetPlayer();
  Join();
  PlayUntilLot(1);
  Cut(2);
  EXPECT_EQ(TimeRejoin(2), (std::vector<double>{0, 0.5, 1.5}));
  PlayToRewards();

  Lines expected = WholeMatch();
  expected.insert(std::ranges::find(expected, "sold 1"), "start");
  EXPECT_EQ(signals->Take(), expected);
  EXPECT_FALSE(room->Reconnected());
  ExpectSettled();
}

TEST_F(OnlineMatch, CutBeforeTheLastSaleAndLetInAfterTheRewardsItAnnouncesSaleAndEndOnce) {
  ResetPlayer();
  Join();
  PlayUntilLot(4);
  signals->Take();
  Cut(1);
  stage.Pass(0.3);
  stage.MatchClock += 200;
  stage.PassUntil([&] { return room->GetAuctionStatus() == AuctionStatus::REWARDS; });
  room->LeaveRoom();
  EXPECT_EQ(signals->Take(), (Lines{"sold 4", "finish", "OnAuctionFinish"}));
  EXPECT_FALSE(Connections().HasActiveAuction());
  ExpectSettled();
}

TEST_F(OnlineMatch, FiveRefusalsGiveOneDisconnection) {
  Join();
  PlayUntilLot(0);
  signals->Take();
  Cut(5);
  EXPECT_EQ(TimeRejoin(12), (std::vector<double>{0, 0.5, 1.5, 3, 5, 7.5}));
  EXPECT_EQ(signals->Take(), Lines{"OnRoomDisconnect"});
  EXPECT_TRUE(Connections().HasActiveAuction());
}

TEST_F(OnlineMatch, ARoomThatIsLostBeforeAnySceneHoldsItIsForgottenButItsMatchIsNot) {
  Join();
  room.reset();
  Cut(5);
  stage.Pass(8);
  EXPECT_EQ(signals->Take(), Lines{"OnRoomDisconnect"});
  EXPECT_FALSE(Connections().GetConnectedRoom());
  EXPECT_TRUE(Await(Connections().TryToReconnect()));
}

// If the first device took its seat back, the two would do so in turns for the rest of the match.
TEST_F(OnlineMatch, ASeatThatThePlayersOtherDeviceTakesIsLeftToIt) {
  Join();
  const AuctionConnectionData seat = *room->ConnectionData();
  auto handler = std::make_unique<ConnectionHandler>();
  handler->ConnectToServer(seat.ServerEndpoint);
  const auto other = std::make_shared<AuctionRoom>(std::move(handler));
  Await(other->ConnectWithReservation(seat.ReservationJson, seat.CityId, true));
  stage.Pass(1);
  EXPECT_EQ(signals->Take().back(), "OnRoomDisconnect");
  EXPECT_FALSE(Connections().HasActiveAuction());
}

// As when the router reloads the game in the middle of a match. The first connection is still open.
TEST_F(OnlineMatch, TheGamesOwnReturnToItsSeatKeepsTheMatchStored) {
  Join();
  ASSERT_TRUE(Await(Connections().TryToReconnect()));
  stage.Pass(1);
  EXPECT_TRUE(Connections().HasActiveAuction());
  EXPECT_TRUE(Connections().GetConnectedRoom());
}

TEST_F(OnlineMatch, AfterAKillTheRunningMatchIsFoundAndPlayedToItsEnd) {
  ResetPlayer();
  Join();
  PlayUntilLot(1);
  const std::string session = room->GetSessionId();
  KillFor(5);

  stage.Services.Add({.Room = RoomTrouble::RefuseJoin});
  stage.ExpectLog("refuses the join");
  EXPECT_FALSE(Await(Connections().TryToReconnect()));
  ASSERT_TRUE(Await(Connections().TryToReconnect()));
  room = Connections().GetConnectedRoom();
  EXPECT_TRUE(room->Reconnected());
  EXPECT_EQ(room->CityId() + " " + room->GetSessionId(), "City01 " + session);
  PlayToRewards();
  EXPECT_FALSE(Connections().HasActiveAuction());
  ExpectSettled();
}

TEST_F(OnlineMatch, AfterAKillAnEndedMatchIsForgottenAndSettledOnce) {
  for (const bool rewardsFail : {true, false}) {
    ResetPlayer();
    Join();
    PlayUntilLot(4);
    if (rewardsFail) {
      stage.Services.Add({.Room = RoomTrouble::FailRewards});
      stage.ExpectLog("Failed to Send Rewards!");
    }
    KillFor(200);
    const std::string settled = ToJson(stage.StoredPlayer());
    EXPECT_EQ(stage.StoredPlayer().currencies.trophies > 40, !rewardsFail);

    EXPECT_FALSE(Await(Connections().TryToReconnect()));
    EXPECT_FALSE(Connections().HasActiveAuction());
    EXPECT_FALSE(Connections().GetConnectedRoom());
    stage.Pass(600, 10);
    EXPECT_EQ(ToJson(stage.StoredPlayer()), settled);
  }
}

TEST_F(OnlineMatch, AMatchThatCanNoLongerRunIsForgottenWithoutAWait) {
  for (const bool isOld : {false, true}) {
    Join();
    PlayUntilLot(0);
    KillFor(isOld ? 0 : 1000);  // or the server has forgotten it
    if (isOld) {
      stage.Runtime().Provide<IWebSockets, SilentWebSockets>();
      System<Clock>().Sleep(TimeSpan::FromDays(7));
      Await(stage.GetService<GameApiClient>().GetProfile());
    }
    EXPECT_FALSE(stage.Await(Connections().TryToReconnect(), 1));
    EXPECT_FALSE(Connections().HasActiveAuction());
  }
}

TEST_F(OnlineMatch, ASeatForWhichThePlayerNoLongerWaitsIsLeftAgain) {
  stage.Services.Add({.Path = "/request-room", .Delay = 5});
  const auto connecting = Connections().ConnectToNewRoom("City01", "", "");
  stage.Pass(1);
  Connections().GiveUp();
  EXPECT_FALSE(stage.Await(connecting));
  EXPECT_FALSE(Connections().HasActiveAuction());
  stage.MatchClock += 1000;
  stage.Pass(1);
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, 2000) << "a match has taken its fee";
}

TEST_F(OnlineMatch, AFailedConnectionKeepsThePreviousMatch) {
  Join();
  PlayUntilLot(0);  // a new request would free a seat in a room that still waits
  const auto storedMatch = [] {
    return KvPlayerPrefs::Get("CURRENT_AUCTION", AuctionConnectionData{}).ReservationJson;
  };
  const auto connect = [&] { Await(Connections().ConnectToNewRoom("City01", "", "")); };
  stage.Events.clear();
  stage.Services.Add({.Path = "/request-room", .Status = 500});
  EXPECT_THROW(connect(), RequestFailureException);
  EXPECT_TRUE(stage.Events.at(0).starts_with("reserve_auction_room_failed status_code=500"));
  for (const char* body : {R"({"reservation":{}})", R"({"host":{"ip":"a","port":1}})"}) {
    stage.Services.Add({.Path = "/request-room", .Status = 200, .Body = body});
    EXPECT_THROW(connect(), JsonError);
  }
  stage.Services.Add({.Room = RoomTrouble::RefuseJoin});
  EXPECT_THROW(connect(), RoomJoinException);
  EXPECT_EQ(Connections().GetConnectedRoom(), room);
  EXPECT_EQ(storedMatch(), room->ConnectionData()->ReservationJson);
}

TEST_F(OnlineMatch, TheEndOfAnOlderMatchKeepsTheNewOneAndAnotherUserDoesNot) {
  Join();
  const auto older = room;
  Join();
  older->OnAuctionFinish();
  EXPECT_EQ(Connections().GetConnectedRoom(), room);
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  EXPECT_THROW(Await(Connections().ReconnectToActiveRoom()), AuctionConnectionFailException);
}

TEST_F(OnlineMatch, MatchmakingGetsEncodedIdsAndTheTestGroup) {
  stage.RemoteValues["GameServerGroup"] = R"("B")";
  EXPECT_THROW(Await(Connections().ConnectToNewRoom("City 1&x={2}", "$power1$", "a#b")), RequestFailureException);
  const HttpRequest& request = stage.Http.Requests.back();
  EXPECT_EQ(request.Url,
            Endpoints::GetMatchMakingEndpoint() +
                "/actions/request-room?character=char1&city=City%201%26x%3D%7B2%7D&power0=%24power1%24&power1=a%23b");
  EXPECT_EQ(request.Headers.back().Name + "=" + request.Headers.back().Value, "abtestgroup=B");
}

TEST_F(OnlineMatch, TheDevelopmentJoinNeedsNoMatchmakingAndSurvivesACut) {
  auto handler = std::make_unique<ConnectionHandler>();
  handler->ConnectToServer(Endpoints::GetAuctionEndpoint());
  room = std::make_shared<AuctionRoom>(std::move(handler));
  const AuctionConnectionData seat = Await(room->Connect("City01", "", ""));
  EXPECT_EQ(seat.SessionId, room->GetSessionId());
  EXPECT_EQ(room->GetLocalPlayerData().PlayerCharacter, "char1");
  PlayUntilLot(0);
  Cut(0);
  PlayUntilLot(1);
  EXPECT_EQ(stage.Http.Count("GET", "/request-room"), 0);
}

}  // namespace
}  // namespace Gavelon
