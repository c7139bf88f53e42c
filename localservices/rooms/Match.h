#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Random.h"
#include "localservices/rooms/AuctionState.h"
#include "localservices/rooms/Bot.h"
#include "localservices/rooms/Entrant.h"
#include "localservices/rooms/Powers.h"
#include "localservices/rooms/Settlement.h"

// The rules of one match, over a state, a time and a Random. It knows no connection and no stored player.
//
//   Match match(venue, Random(seed), now);
//   const std::string id = match.Reserve(entrant);
//   match.Join(id);
//   while (match.Advance(later)) Publish(match.State(), match.TakeMessages());
//   match.Bid(id);
//
// Rules:
// - Time moves from event to event, so a match runs the same in small steps and in one leap.
// - Commands act at the time of the last Advance(). One that the rules don't allow is ignored.
// - Players are named by their session ids, and commands come only from those who have joined.

namespace LocalServices {

std::string NewSessionId(Random& random);

bool MayBid(const PlayerState& player, const LotState& lot);

struct Message {
  std::string To;  // a session id; empty for everybody
  std::string Json;
};

class Match {
 public:
  Match(const Venue& place, const Random& draws, Time start) : venue(place), random(draws), now(start) {}
  Match(const Match&) = delete;  // its bots and powers refer to its members

  const AuctionState& State() const { return state; }
  const LotState& CurrentLot() const { return state.lots.at(state.currentLot); }
  Time Now() const { return now; }
  std::vector<Message> TakeMessages() { return std::exchange(messages, {}); }

  // Runs the next event if it is due by then, and returns true. Otherwise only moves the time.
  bool Advance(Time until);

  // Seats (MatchSeats.cpp)
  bool IsWaiting() const { return state.status.empty(); }
  int TakenSeats() const { return static_cast<int>(humans.size() + bots.size()); }
  bool HasFreeSeat() const { return IsWaiting() && TakenSeats() < Figures::Seats; }
  bool TakesNewcomers() const { return HasFreeSeat() && now < closesAt; }
  bool HasSeatFor(const std::string& id) const { return humans.contains(id); }
  // Holds a free seat for a while, and returns the session id.
  std::string Reserve(Entrant entrant);
  // Takes the seat, or returns to it.
  void Join(const std::string& id);
  void Disconnect(const std::string& id);
  // Leaves with consent. Before the first lot opens this gives up the seat; later the player is still settled.
  void Leave(const std::string& id);

  // Commands
  void Ready(const std::string& id);
  void Bid(const std::string& id);
  void UsePower(const PowerUse& use);
  // Adds uses that the player has bought, also of a power that they haven't brought.
  void AddPower(const std::string& id, const std::string& powerId, int uses);
  void SendEmoji(const std::string& id, const std::string& emoji);

  // The end
  bool AwaitsSettlement() const { return state.status == "FINISHED"; }
  std::vector<Result> Results() const;
  void ShowTrophies(const std::string& id, int earned) { state.players[id].trophiesEarned = earned; }
  void EndSettlement(bool booked) { state.status = booked ? "REWARDS_SENT" : "REWARDS_ERROR"; }

 private:
  struct Human : Entrant {
    Time ReservedUntil;  // Never once the player has joined
    bool IsReady = false;
    bool HasLeft = false;
    bool HasSeenALot = false;
  };
  using Phase = void (Match::*)();

  void MoveTo(Time time);
  void Schedule(Time delay, Phase phase);
  bool IsLeftToBots() const;
  int Pace() const { return IsLeftToBots() ? Figures::PaceOfBots : 1; }
  void SeatBot();
  void StartWhenFull();
  void EquipBots();

  void Start();
  void AwaitPlayers();
  void OpenLotWhenReady();
  void OpenLot();
  void StartBidding();
  void RestartCountdown();
  void CountDown();
  void Sell();
  void MoveOn();

  LotState& Lot() { return state.lots.at(state.currentLot); }
  bool HasOpenedALot() const { return !IsWaiting() && !state.lots.front().status.empty(); }
  bool IsBidding() const { return !IsWaiting() && CurrentLot().status == "PLAY"; }
  int OpeningPrice() const { return venue.MinimumMoney / Figures::OpeningPrice; }
  int PriceAfter(int price) const;
  void SetPrice(int price);
  void RollHints();
  void EndNextEffect();
  void PlanTurn(Bot& bot) { bot.Plan(CurrentLot(), state.players[bot.Id()], now, Pace()); }
  Result ResultOf(const PlayerState& player) const;

  const Venue& venue;
  Random random;
  Random ids{random.NewSeed()};  // for session ids, so that they give away nothing of the lots' draws
  Time now;
  Time closesAt = Never;  // the match then admits no more players
  AuctionState state;
  std::vector<LotState> secrets;  // the lots with their values and the contents of their boxes
  std::map<std::string, Human> humans;
  std::vector<Bot> bots;
  Powers powers{state.players, venue.Content};
  std::map<std::string, Time> nextEmoji;
  std::vector<Message> messages;
  Phase nextPhase = nullptr;
  Time nextPhaseAt = Never;
};

}  // namespace LocalServices
