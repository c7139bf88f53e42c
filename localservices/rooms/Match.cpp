/*
 * Runs a match as a chain of timed events, with commands arriving in between. Advance carries out
 * one due event per call: the end of an effect, the next phase or a bot's turn. A lot passes
 * through OpenLot, StartBidding, CountDown, Sell and MoveOn, and a phase schedules its successor
 * until the last lot is done. The drawn lots stay in secrets, while state holds sealed copies
 * until Sell reveals them.
 */
#include "localservices/rooms/Match.h"

#include <algorithm>
#include <ranges>

#include "engine/data/Record.h"
#include "localservices/rooms/Lots.h"

namespace LocalServices {

// ---- time ----------------------------------------------------------------------------------------------------------

bool Match::Advance(Time until) {
  const auto bot = std::ranges::min_element(bots, {}, &Bot::NextTurn);
  const Time next = std::min({powers.NextExpiry(), nextPhaseAt, bot == bots.end() ? Never : bot->NextTurn()});
  MoveTo(std::min(next, until));
  if (next > until) return false;
  // When several events fall on the same moment, an effect ends first, then the phase runs, then
  // the bot acts.
  if (next == powers.NextExpiry()) {
    EndNextEffect();
  } else if (next == nextPhaseAt) {
    // Both members are cleared before the call, because the phase usually schedules the next one
    // itself, and clearing afterwards would erase that.
    nextPhaseAt = Never;
    (this->*std::exchange(nextPhase, nullptr))();
  } else {
    bot->TakeTurn(*this);
  }
  return true;
}

void Match::MoveTo(Time time) {
  now = std::max(now, time);
  std::erase_if(humans, [&](const auto& entry) { return entry.second.ReservedUntil <= now; });
}

// There is one next phase: this replaces the one that was scheduled.
void Match::Schedule(Time delay, Phase phase) {
  // At a pace of 3, a stage of 2000 ms shrinks to 666 ms.
  nextPhaseAt = now + delay / Pace();
  nextPhase = phase;
}

// True while no person in the match leads or can pay the next bid. The leader is left the time to hope for the hammer.
bool Match::IsLeftToBots() const {
  if (IsWaiting()) return false;
  const LotState& lot = CurrentLot();
  // Before a lot opens its prices aren't set, so the first bid it will ask for is worked out here.
  const int nextBid = lot.status.empty() ? PriceAfter(OpeningPrice()) : lot.nextBidValue;
  const auto canBid = [&](const auto& entry) {
    const auto& [id, human] = entry;
    return !human.HasLeft && (lot.bidOwner == id || state.players.Find(id)->money >= nextBid);
  };
  return std::ranges::none_of(humans, canBid);
}

// ---- the phases, in their order ------------------------------------------------------------------------------------

void Match::Start() {
  state.status = "PLAY";
  for (int i = 0; i < Figures::Lots; ++i) state.lots.push_back(Sealed(secrets.emplace_back(DrawLot(venue, random))));
  // The roll goes into the state only. Start.money keeps the amount before it, which Results
  // reports as the stake.
  for (const auto& [id, human] : humans) state.players[id].money = RollMoney(human.Skills, human.Start.money, random);
  EquipBots();
  AwaitPlayers();
}

void Match::AwaitPlayers() {
  // Scheduled first, because OpenLotWhenReady acts only while OpenLot is the next phase.
  Schedule(Figures::ReadyTimeout, &Match::OpenLot);
  OpenLotWhenReady();
}

// A player whose connection is lost is awaited too, but only until another player is ready.
void Match::OpenLotWhenReady() {
  const bool isAnybodyReady = std::ranges::any_of(humans | std::views::values, &Human::IsReady);
  const auto isAwaited = [&](const auto& entry) {
    const auto& [id, human] = entry;
    return !human.IsReady && !human.HasLeft && !(isAnybodyReady && !state.players.Find(id)->connected);
  };
  // The check of the phase keeps a report of readiness during the bidding from cutting the lot
  // short. If no humans are left, the lot opens at once.
  if (nextPhase == &Match::OpenLot && std::ranges::none_of(humans, isAwaited)) Schedule(Time::zero(), &Match::OpenLot);
}

void Match::OpenLot() {
  Lot().status = "INSPECT";
  // The price has to be set before IsLeftToBots is asked below, which reads the next bid of an
  // opened lot.
  SetPrice(OpeningPrice());
  for (auto& [id, player] : state.players) player.lastBid = 0;
  for (auto& [id, human] : humans) human.HasSeenALot |= state.players[id].connected;
  for (Bot& bot : bots) bot.Appraise(Lot());
  RollHints();
  const Time inspection(venue.Content["game"]["inspectDuration"].RequireInt());
  Schedule(IsLeftToBots() ? Figures::GlanceOfBots : inspection, &Match::StartBidding);
}

void Match::StartBidding() {
  // The status has to change first, since the bots' planning asks MayBid, which requires PLAY.
  Lot().status = "PLAY";
  RestartCountdown();
}

void Match::RestartCountdown() {
  Lot().dole = 0;
  Schedule(Figures::CountdownStage, &Match::CountDown);
  for (Bot& bot : bots) PlanTurn(bot);
}

// The first call raises dole to 1 and schedules another, the second raises it to 2 and schedules
// the sale. A lot is thus sold three stages after its last bid.
void Match::CountDown() { Schedule(Figures::CountdownStage, ++Lot().dole < 2 ? &Match::CountDown : &Match::Sell); }

void Match::Sell() {
  LotState& lot = Lot();
  lot.status = "FINISHED";
  lot.boxes = secrets[state.currentLot].boxes;
  lot.lotItemsPrice = secrets[state.currentLot].lotItemsPrice;
  // Without a bid the owner is empty, no player is found and nobody pays.
  if (PlayerState* winner = state.players.Find(lot.bidOwner)) winner->money -= lot.bidValue;
  powers.Reset();
  // The lot is FINISHED by now, so planning cancels the turns that were still pending.
  for (Bot& bot : bots) PlanTurn(bot);
  for (auto& [id, human] : humans) human.IsReady = false;  // also if they reported it while the lot was open
  Schedule(Time::zero(), &Match::MoveOn);                  // an event of its own, so that the sale has its own patch
}

void Match::MoveOn() {
  if (state.currentLot + 1u == state.lots.size()) {
    state.status = "FINISHED";
    // A cancel without a connection never arrives, so a player who has missed the whole match counts as having left it.
    std::erase_if(humans, [](const auto& entry) { return !entry.second.HasSeenALot; });
    return;
  }
  ++state.currentLot;
  AwaitPlayers();
}

int Match::PriceAfter(int price) const {
  // With a minimum money of 6000, a price of 300 rises by 100 to 400, and 2000 rises by 200 to
  // 2200. The 1 keeps the price rising when both divisions give 0.
  return price + std::max({price / Figures::Raise, venue.MinimumMoney / Figures::SmallestRaise, 1});
}

void Match::SetPrice(int price) {
  Lot().bidValue = price;
  Lot().nextBidValue = PriceAfter(price);
}

void Match::RollHints() {
  for (const auto& [id, human] : humans)
    for (const Skill& skill : human.Skills)
      if (const auto hint = RollHint(skill, secrets[state.currentLot], venue, random)) messages.push_back({id, *hint});
}

void Match::EndNextEffect() {
  const auto bot = std::ranges::find(bots, powers.ExpireNext(), &Bot::Id);
  // A bot that gave up while the effect lasted gets a new chance, but a turn already planned isn't
  // postponed.
  if (bot != bots.end() && bot->NextTurn() == Never) PlanTurn(*bot);
}

// ---- commands ------------------------------------------------------------------------------------------------------

bool MayBid(const PlayerState& player, const LotState& lot) {
  return lot.status == "PLAY" && lot.bidOwner != player.id && !player.effects.contains(StopPower) &&
         player.money >= lot.nextBidValue;
}

void Match::Ready(const std::string& id) {
  humans.at(id).IsReady = true;
  OpenLotWhenReady();
}

void Match::Bid(const std::string& id) {
  // A bid names no amount: it takes the next price at the moment it is handled, and one that isn't
  // allowed is dropped silently.
  if (!IsBidding() || !MayBid(state.players[id], Lot())) return;
  Lot().bidOwner = id;
  SetPrice(Lot().nextBidValue);
  state.players[id].lastBid = Lot().bidValue;
  RestartCountdown();
}

void Match::UsePower(const PowerUse& use) {
  if (IsBidding()) powers.Use(use, secrets[state.currentLot].lotItemsPrice, now, random);
}

void Match::AddPower(const std::string& id, const std::string& powerId, int uses) {
  // Both records grow by the same number, so that the difference in Results still counts just the
  // uses: 1 brought, 2 added and 1 used give 3 - 2 = 1.
  for (PlayerState* player : {&humans.at(id).Start, &state.players[id]}) {
    PowerState& power = player->powers[powerId];
    power.id = powerId;
    power.amount += uses;
  }
}

void Match::SendEmoji(const std::string& id, const std::string& emoji) {
  // The first emoji of a player finds its time set to now and passes. An unknown emoji starts no
  // cooldown.
  Time& next = nextEmoji.try_emplace(id, now).first->second;
  if (now < next || !Find(venue.Content["emojis"], emoji)) return;
  next = now + Time(venue.Content["game"]["playerEmojiCooldownMs"].Int());
  messages.push_back({.Json = JsonObject("emoji", emoji, "client", id)});
}

// ---- results -------------------------------------------------------------------------------------------------------

static int ProfitOf(const std::string& id, const AuctionState& state) {
  int profit = 0;
  for (const LotState& lot : state.lots)
    if (lot.bidOwner == id) profit += lot.lotItemsPrice - lot.bidValue;
  return profit;
}

Result Match::ResultOf(const PlayerState& player) const {
  Result result{.SessionId = player.id, .Rank = player.rank};
  const int profit = ProfitOf(player.id, state);
  // Players with equal profits share a place: profits of 500, 200, 200 and -50 add 0, 1, 1 and 3.
  for (const auto& [id, rival] : state.players) result.Place += ProfitOf(id, state) > profit;
  for (const LotState& lot : state.lots)
    if (lot.bidOwner == player.id) result.Lots.push_back({lot.bidValue, lot.lotItemsPrice, ThingsIn(lot)});
  return result;
}

std::vector<Result> Match::Results() const {
  std::vector<Result> results;
  for (const Bot& bot : bots) results.push_back(ResultOf(*state.players.Find(bot.Id())));
  for (const auto& [id, human] : humans) {
    const PlayerState& player = *state.players.Find(id);
    Result& result = results.emplace_back(ResultOf(player));
    result.UserId = human.UserId;
    result.Stake = human.Start.money;
    for (const auto& [power, brought] : human.Start.powers)
      result.PowerUses[power] = brought.amount - player.powers.Find(power)->amount;
  }
  return results;
}

}  // namespace LocalServices
