/*
 * Gives a pawned stack its customer, offer and timer, and works out who stands at the counter. No
 * queue is stored: QueueOf derives it from the end times on each call, so changing a stack's time
 * or removing the stack is enough to move the others up. The pointers and references handed out
 * point into player.pawned and are to be used before stacks are added or removed.
 */
#include "localservices/pawnshop/Customers.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/data/Rounding.h"
#include "localservices/Items.h"
#include "localservices/Refusal.h"

namespace LocalServices {
namespace {

int ListPriceOf(const PawnedStack& stack, const Content& content) {
  return ValueOf(Stack{stack.itemId, stack.quantity, stack.state}, content);
}

int DrawPercent(JsonNode customer, Random& random) {
  const int highest = customer["maxOffer"].RequireInt();
  return customer["bestOffer"].Bool() ? highest : random.Int(customer["minOffer"].RequireInt(), highest + 1);
}

// A stack that gets a new customer is still in player.pawned with the old one, so whoever was just
// sent away counts as taken too.
JsonNode DrawCustomer(const Player& player, const Transaction& transaction) {
  std::vector<JsonNode> all, free;
  for (const JsonNode customer : transaction.Content["pawnCustomers"].Items()) {
    all.push_back(customer);
    if (!std::ranges::count(player.pawned, customer["id"].Text(), &PawnedStack::customerId)) free.push_back(customer);
  }
  const auto influence = [](JsonNode customer) { return customer["influence"].Int(); };
  return transaction.Random.PickWeighted(free.empty() ? all : free, influence);
}

}  // namespace

// The customer must be drawn before customerId is overwritten. With 5 pieces at 11 each and a
// share of 80 percent, the offer is 44; at 20 seconds a piece, the timer runs for 100.
void FindCustomer(PawnedStack& stack, const Player& player, const Transaction& transaction) {
  const JsonNode customer = DrawCustomer(player, transaction);
  const double share = DrawPercent(customer, transaction.Random) / 100.0;
  const double seconds = Find(transaction.Content["items"], stack.itemId)["pawnTimerSeconds"].Number();
  stack.customerId = customer["id"].Text();
  stack.offer = Truncate(ListPriceOf(stack, transaction.Content) * share);
  stack.ends = transaction.Now + TimeSpan::FromSeconds(seconds * stack.quantity);
  stack.spins = 0;
}

void SpinForOffer(PawnedStack& stack, const Transaction& transaction) {
  // With four sectors the weights are 4, 3, 2 and 1, so the last one comes up once in ten spins on
  // average. This makes high offers rare as long as the multipliers are listed in ascending order.
  const JsonNode multipliers = transaction.Content["pawnShop"]["negotiationOvertaxRouletteMultipliers"];
  const auto sectors = std::views::iota(std::size_t{0}, multipliers.Size());
  const std::size_t sector =
      transaction.Random.PickWeighted(sectors, [&](std::size_t index) { return multipliers.Size() - index; });
  // In single precision and rounded up, as the game labels the sectors.
  const auto price = static_cast<float>(ListPriceOf(stack, transaction.Content));
  // The multiplier applies to the list price and not to the last offer, so spins don't build on
  // each other.
  stack.offer = Ceil(static_cast<float>(multipliers[sector].RequireNumber()) * price);
  ++stack.spins;
}

std::vector<PawnedStack*> FinishedStacks(Player& player, DateTime now) {
  std::vector<PawnedStack*> finished;
  for (PawnedStack& stack : player.pawned)
    if (stack.ends <= now) finished.push_back(&stack);
  // The address breaks ties between equal end times, which HurryCustomers can produce by setting
  // several timers to the present.
  std::ranges::sort(finished, {}, [](const PawnedStack* stack) { return std::pair(stack->ends, stack); });
  return finished;
}

std::vector<PawnedStack*> QueueOf(Player& player, const Transaction& transaction) {
  std::vector<PawnedStack*> queue = FinishedStacks(player, transaction.Now);
  const int places = transaction.Content["pawnShop"]["maxCustomersInside"].RequireInt();
  // Taking the smaller number keeps resize from filling empty places with null pointers, which
  // callers would follow.
  queue.resize(std::min(queue.size(), static_cast<std::size_t>(places)));
  return queue;
}

// An unknown id, a running timer and a customer who waits outside all get the same refusal.
PawnedStack& RequireInQueue(Player& player, const std::string& stackId, const Transaction& transaction) {
  for (PawnedStack* stack : QueueOf(player, transaction))
    if (stack->id == stackId) return *stack;
  throw Refusal(40900, "The customer isn't at the counter");
}

void HurryCustomers(Player& player, const Transaction& transaction) {
  const double seconds = transaction.Content["pawnShop"]["queueReduceTimeSeconds"].RequireNumber();
  for (PawnedStack& stack : player.pawned)
    if (stack.ends > transaction.Now)
      stack.ends = std::max(transaction.Now, stack.ends - TimeSpan::FromSeconds(seconds));
}

}  // namespace LocalServices
