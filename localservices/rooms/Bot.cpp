/*
 * Plays the computer rivals of a match. Appraise draws a margin and a limit for a lot, Plan turns
 * the limit into the time of the next turn, and TakeTurn acts on the match at that time. The limit
 * links these steps, so a lot has to be appraised before a turn in it is planned.
 */
#include "localservices/rooms/Bot.h"

#include <algorithm>

#include "localservices/rooms/Lots.h"
#include "localservices/rooms/Match.h"

namespace LocalServices {
namespace {

JsonNode PickFrom(JsonNode list, Random& random) {
  return list[static_cast<std::size_t>(random.Int(0, static_cast<int>(list.Size())))];
}

std::string UnusedName(const AuctionState& state, JsonNode names, Random& random) {
  std::vector<std::string> unused;
  for (const JsonNode name : names.Items()) unused.push_back(name.Text());
  for (const auto& [id, player] : state.players) std::erase(unused, player.name);
  // Once all names are taken, a duplicate is accepted.
  return unused.empty() ? PickFrom(names, random).RequireText() : random.Pick(unused);
}

int TrophiesNear(int trophies, Random& random) {
  // With 200 trophies the spread is 40, so the result lies between 160 and 240. With 10 it is 15,
  // and the clamp cuts off what falls below 0.
  const int spread = std::max(trophies / Figures::TrophySpread, Figures::SmallestTrophySpread);
  const std::int64_t near = std::int64_t{trophies} + random.Int(-spread, spread + 1);
  return static_cast<int>(std::clamp<std::int64_t>(near, 0, std::numeric_limits<int>::max()));
}

int RankWith(int trophies, const Content& content) {
  int rank = 0;
  // The last milestone within reach wins, so the list has to be in rising order.
  for (const JsonNode milestone : content["milestonesV2"].Items())
    if (milestone["trophies"].Int() <= trophies) rank = milestone["rank"].Int();
  return rank;
}

// A value of 1200 and a margin of 20 percent give 1000, since 1000 plus 20 percent is 1200 again.
double LessMargin(double value, double percent) { return value * 100 / (100 + percent); }

}  // namespace

PlayerState NewBotPlayer(const AuctionState& state, int trophies, const Venue& venue, Random& random) {
  PlayerState bot{.id = NewSessionId(random),
                  .name = UnusedName(state, venue.Content["bot"]["names"], random),
                  .photoUrl = "default",
                  .money = venue.MinimumMoney,
                  .character = PickFrom(venue.Content["characters"], random)["id"].Text(),
                  .connected = true,
                  .trophies = TrophiesNear(trophies, random)};
  bot.rank = static_cast<std::int8_t>(RankWith(bot.trophies, venue.Content));
  return bot;
}

void Bot::Equip(PlayerState& self, std::span<const std::string> unlockedPowers) {
  // A bot that leaves here keeps powerLot at -1, which matches no lot.
  if (unlockedPowers.empty() || !random.Chance(Figures::PowerChance)) return;
  power = random.Pick(unlockedPowers);
  powerLot = random.Int(0, Figures::Lots);
  self.powers[power] = {.id = power, .amount = 1};
}

void Bot::Appraise(const LotState& lot) {
  margin = random.Int(venue.Config["profitMarginMinimum"].Int(), venue.Config["profitMarginMaximum"].Int() + 1);
  limit = LessMargin(FairGuess(lot, venue) * random.Float(Figures::LowestGuess, Figures::HighestGuess), margin);
}

void Bot::Plan(const LotState& lot, const PlayerState& self, Time now, int pace) {
  nextTurn = Never;
  if (!MayBid(self, lot) || lot.nextBidValue > limit) return;
  // With a limit of 1000, a next bid above 750 may take up to 5.5 seconds. That is still less than
  // the three countdown stages of 2 seconds each before the sale.
  const bool hesitates = lot.nextBidValue > limit * Figures::HesitatesAbove;
  const Time slowest = hesitates ? Figures::SlowestHesitantBid : Figures::SlowestBid;
  nextTurn = now + Time(random.Int(Figures::QuickestBid.count(), static_cast<int>(slowest.count()) + 1)) / pace;
}

void Bot::TakeTurn(Match& match) {
  // Cleared before acting, because a bid makes the match plan the bots' turns anew, and clearing
  // afterwards would wipe out that plan.
  nextTurn = Never;
  if (!MayBid(*match.State().players.Find(id), match.CurrentLot())) return;  // it was stopped meanwhile
  // The power comes before the bid because it may change the limit that the bid is checked
  // against.
  if (match.State().currentLot == powerLot) UsePower(match);
  if (match.CurrentLot().nextBidValue <= limit) match.Bid(id);
  if (random.Chance(Figures::EmojiChance)) SendEmoji(match);
}

// A "stop" silences the leader whom the bot is about to outbid. The calculator's figure replaces its guess.
void Bot::UsePower(Match& match) {
  match.UsePower({.User = id, .PowerId = power, .Target = match.CurrentLot().bidOwner});
  if (const EffectState* estimate = match.State().players.Find(id)->effects.Find(CalculatorPower))
    limit = LessMargin(estimate->valueInt, margin);
}

void Bot::SendEmoji(Match& match) { match.SendEmoji(id, PickFrom(venue.Content["emojis"], random)["id"].Text()); }

}  // namespace LocalServices
