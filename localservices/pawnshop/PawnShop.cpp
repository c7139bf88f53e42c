/*
 * Puts stacks from the storage on shelves and sells them to the customers who come for them. A
 * stack keeps its id and its shelf from Pawn until Sell removes it; a refused customer only
 * changes its customer, offer and timer. Handlers that act on a customer go through
 * RequireInQueue, and those that report a changed queue note the queue first and compare it
 * afterwards in StatusAfter. Both families of calls share these helpers and differ mainly in the
 * shape of their answers.
 */
#include <algorithm>
#include <iterator>
#include <utility>

#include "localservices/Balances.h"
#include "localservices/Features.h"
#include "localservices/Items.h"
#include "localservices/pawnshop/Customers.h"

// The calls below /pawnshop are those of the game. The older ones below /pawn follow the same rules.

namespace LocalServices {
namespace {

// What the client sees of a pawned stack. The member names are the keys in the JSON, so renaming
// one changes the response.
struct TimerRecord {
  std::string id;
  std::string item;
  DateTime expiration;
  int quantity = 0;
  std::string state;
  std::string customerId;
  int offerValue = 0;
  int moreOfferCost = 0;
  int bestOfferCost = 0;
  int nextOfferCount = 0;
};
BOOST_DESCRIBE_STRUCT(TimerRecord, (),
                      (id, item, expiration, quantity, state, customerId, offerValue, moreOfferCost, bestOfferCost,
                       nextOfferCount))

TimerRecord RecordOf(const PawnedStack& stack, const Transaction& transaction) {
  const JsonNode prices = transaction.Content["pawnShop"];
  return {.id = stack.id,
          .item = stack.itemId,
          .expiration = stack.ends,
          .quantity = stack.quantity,
          .state = stack.state,
          .customerId = stack.customerId,
          .offerValue = stack.offer,
          .moreOfferCost = prices["moreOfferBaseCostHc"].Int(),
          .bestOfferCost = prices["bestOfferBaseCostHc"].Int(),
          .nextOfferCount = stack.spins};
}

// Takes a range so that PawnItems can answer with just the new stacks, while AllRecords covers the
// whole list.
std::vector<TimerRecord> Records(auto first, auto last, const Transaction& transaction) {
  std::vector<TimerRecord> records;
  std::transform(first, last, std::back_inserter(records),
                 [&](const PawnedStack& stack) { return RecordOf(stack, transaction); });
  return records;
}

std::vector<TimerRecord> AllRecords(const Player& player, const Transaction& transaction) {
  return Records(player.pawned.begin(), player.pawned.end(), transaction);
}

// These are the ids of the stacks, which the claim and refuse calls take, and not those of the
// customers.
std::vector<std::string> QueuedIds(Player& player, const Transaction& transaction) {
  std::vector<std::string> ids;
  for (const PawnedStack* stack : QueueOf(player, transaction)) ids.push_back(stack->id);
  return ids;
}

// When the next customer comes; empty when no timer is running.
std::string NextArrival(const Player& player, DateTime now) {
  // The maximum stands for "none found" and becomes an empty text below.
  DateTime next = DateTime::Maximum();
  for (const PawnedStack& stack : player.pawned)
    if (stack.ends > now) next = std::min(next, stack.ends);
  return next == DateTime::Maximum() ? "" : next.ToIso();
}

// ---- the shelves ----

constexpr char Permanent[] = "permanent", Temporary[] = "temporary";

// The kind of shelf that the client names, or the other one if those are all taken. The client may have lost track of
// which stack lies where, so it is refused only when no shelf is free at all.
std::string FindShelf(const Player& player, const std::string& slotType) {
  if (slotType != Permanent && slotType != Temporary) throw Refusal(42200, "There is no such kind of shelf");
  // Free shelves aren't stored. They follow from the number of stacks that carry this kind, so a
  // stack's slotType must stay the kind that was chosen here.
  const auto hasRoom = [&](const char* kind, int shelves) {
    return std::ranges::count(player.pawned, kind, &PawnedStack::slotType) < shelves;
  };
  const bool hasPermanent = hasRoom(Permanent, player.currencies.storageSlots);
  const bool hasTemporary = hasRoom(Temporary, player.currencies.storageSlotsTemporary);
  if (!hasPermanent && !hasTemporary) throw Refusal(40900, "No shelf is free");
  // If the client asks for a permanent shelf while 2 of 2 are taken, a free temporary one is used.
  // If it asks for a temporary one and none is free, the stack goes on a permanent one.
  return hasTemporary && (slotType == Temporary || !hasPermanent) ? Temporary : Permanent;
}

// It extends Stack so that it can be passed as it is to RequireValidStack and TakeItems.
struct PawnRequest : Stack {
  std::string slotType;
};
BOOST_DESCRIBE_STRUCT(PawnRequest, (Stack), (slotType))

void Pawn(Player& player, const PawnRequest& request, const Call& call) {
  RequireValidStack(request, call.Content);
  // The shelf is chosen before the stack joins the list, or the stack would count against its own
  // place. It also comes before the items are taken, so a full shop is reported as such even when
  // the items would run out too.
  std::string slotType = FindShelf(player, request.slotType);
  TakeItems(player, request, TakeFrom::Storage);
  PawnedStack& stack = player.pawned.emplace_back(PawnedStack{.id = call.Random.Guid(),
                                                              .itemId = request.itemId,
                                                              .quantity = request.quantity,
                                                              .state = request.state,
                                                              .slotType = std::move(slotType)});
  // The stack is in the list by now but has no customer yet, so it doesn't block anyone in the
  // draw.
  FindCustomer(stack, player, call);
}

// All stacks are put on sale, or none.
std::string PawnItems(Player& player, const Call& call) {
  // A position is kept instead of an iterator, because adding stacks may invalidate iterators.
  // With 2 stacks on sale before, the answer starts at index 2.
  const std::size_t before = player.pawned.size();
  // Each request sees what the earlier ones have taken, both shelves and items.
  for (const auto& request : call.RequireBody<std::vector<PawnRequest>>()) Pawn(player, request, call);
  return ToJson(Records(player.pawned.begin() + static_cast<std::ptrdiff_t>(before), player.pawned.end(), call));
}

std::string GetTimers(Player& player, const Call& call) { return ToJson(AllRecords(player, call)); }

// The client says that the player has watched a video.
std::string RentShelves(Player& player, const Call& call) {
  const int quantity = call.Require<int>("quantity");
  // This check also keeps the bounds of the clamp below in order, which std::clamp requires.
  if (quantity < 1) throw Refusal(42200, "A wrong number of shelves");
  // With a maximum of 4 and 3 held, a request for 3 gets 1, and the next one gets 0 without a
  // refusal. The difference is negative if more are held than the maximum, and the clamp turns
  // that into 0 as well.
  const int free = call.Content["game"]["maxStorageSlotsTemporary"].Int() - player.currencies.storageSlotsTemporary;
  Credit(player, "storageSlotsTemporary", std::clamp(free, 0, quantity), call);
  return JsonObject("currencies", player.currencies);
}

// ---- the counter ----

struct Counter {
  // Despite the name, this holds the ids of stacks, the oldest end time first.
  std::vector<std::string> currentQueueCustomers;
  std::string queueExpiration;
};
BOOST_DESCRIBE_STRUCT(Counter, (), (currentQueueCustomers, queueExpiration))

// What is still on the truck can't be put out yet.
bool HasSomethingToPutOut(const Player& player) {
  return std::ranges::any_of(player.storage, [](const StoredItem& item) { return item.quantity > item.haulQuantity; });
}

// The two warnings compare with the places at the counter: one says that there are fewer shelves
// than places, the other that fewer stacks are on sale although the storage could supply more.
// hasExpired means that no timer is running, so it is true for an empty shop too.
std::string GetShop(Player& player, const Call& call) {
  const int places = call.Content["pawnShop"]["maxCustomersInside"].RequireInt();
  const Counter counter{QueuedIds(player, call), NextArrival(player, call.Now)};
  const int shelves = player.currencies.storageSlots + player.currencies.storageSlotsTemporary;
  return JsonObject("items", AllRecords(player, call), "pawnShop", counter, "notEnoughSlots", shelves < places,
                    "notEnoughItemsOnSale", std::ssize(player.pawned) < places && HasSomethingToPutOut(player),
                    "hasExpired", counter.queueExpiration.empty());
}

std::string HurryTimers(Player& player, const Call& call) {
  HurryCustomers(player, call);
  return GetTimers(player, call);
}

std::string HurryQueue(Player& player, const Call& call) {
  HurryCustomers(player, call);
  return GetShop(player, call);
}

struct QueueStatus {
  std::vector<std::string> itemStatusesQueue;
  std::string queueExpiration;
};
BOOST_DESCRIBE_STRUCT(QueueStatus, (), (itemStatusesQueue, queueExpiration))

// The queue after a customer has left. The next arrival is now when one who has waited outside takes the place.
QueueStatus StatusAfter(const std::vector<std::string>& before, Player& player, const Call& call) {
  const std::vector<std::string> queue = QueuedIds(player, call);
  // If a, b and c stood at the counter and d outside, the queue is b, c and d once a has left. As
  // d is new, the time is now. If nobody waited outside, it is the end of the next running timer.
  const auto isNew = [&](const std::string& id) { return std::ranges::find(before, id) == before.end(); };
  return {queue, std::ranges::any_of(queue, isNew) ? call.Now.ToIso() : NextArrival(player, call.Now)};
}

void EarnEnergy(Player& player, const Call& call) {
  const JsonNode config = call.Content["pawnShop"];
  // Purchases can lift the energy above this maximum, so the difference may be negative. With a
  // maximum of 30, a player who has 49 earns nothing and keeps the 49.
  const int room = std::max(0, config["energyMaxAmount"].Int() - player.currencies.energy);
  Credit(player, "energy", std::min(room, config["energyEarned"].Int()), call);
}

struct Sale {
  int Coins;
  RankProgression Earned;
};

Sale Sell(Player& player, const std::string& id, const Call& call) {
  // This has to be a copy: the next line erases the stack, and its offer, items and shelf are
  // still needed below.
  const PawnedStack stack = RequireInQueue(player, id, call);
  // Removing the stack also frees its shelf, and a repeated claim then fails in RequireInQueue
  // instead of paying again.
  std::erase_if(player.pawned, [&](const PawnedStack& other) { return other.id == id; });
  if (stack.slotType == Temporary) PayUpTo(player, "storageSlotsTemporary", 1);  // it serves one sale
  Credit(player, "softCurrency", stack.offer, call);
  EarnEnergy(player, call);
  const Stack sold{stack.itemId, stack.quantity, stack.state};
  return {.Coins = stack.offer, .Earned = EarnTrophiesOfSale(player, {&sold, 1}, call)};
}

std::string Claim(Player& player, const Call& call) {
  const std::vector<std::string> before = QueuedIds(player, call);
  // The sale stands in a statement of its own because C++ doesn't fix the order in which arguments
  // are evaluated, and the balances and the queue must be read after it.
  const Sale sale = Sell(player, call.Parameters[0], call);
  return JsonObject("currencies", player.currencies, "pawnshop", StatusAfter(before, player, call), "rankProgression",
                    sale.Earned);
}

std::string ClaimForCoins(Player& player, const Call& call) {
  return JsonObject("id", "softCurrency", "quantity", Sell(player, call.Parameters[0], call).Coins);
}

std::string ClaimAll(Player& player, const Call& call) {
  // The ids are fixed before the first sale. Customers who move up from outside meanwhile aren't
  // served by this call: with five finished stacks and three places, two stay.
  const std::vector<std::string> ids = QueuedIds(player, call);
  for (const std::string& id : ids) Sell(player, id, call);
  return JsonObject("claimedPawnIds", ids);
}

// Sends the customer away. The stack gets another one, with a new timer.
std::string Refuse(Player& player, const Call& call) {
  const std::vector<std::string> before = QueuedIds(player, call);
  const std::string& id = call.Parameters[0];
  // A timer that is still running means that the stack has a new customer already, as when the
  // client repeats a request. The call then changes nothing and answers with the present queue, so
  // the new customer isn't sent away as well.
  const auto isRunning = [&](const PawnedStack& stack) { return stack.id == id && stack.ends > call.Now; };
  if (std::ranges::none_of(player.pawned, isRunning)) FindCustomer(RequireInQueue(player, id, call), player, call);
  return ToJson(StatusAfter(before, player, call));
}

std::string RenewOffer(Player& player, const Call& call) {
  PawnedStack& stack = RequireInQueue(player, call.Parameters[0], call);
  const JsonNode config = call.Content["pawnShop"];
  // FindCustomer resets the spins, so the first spin with each new customer costs energy and the
  // later ones cost hard currency. Payment precedes the spin, so a player who can't pay keeps the
  // old offer.
  if (stack.spins == 0)
    Pay(player, "energy", config["negotiationOvertaxRouletteEnergy"].RequireInt());
  else
    Pay(player, "hardCurrency", config["negotiationOvertaxRouletteRollHc"].RequireInt());
  SpinForOffer(stack, call);
  return JsonObject("pawnItem", RecordOf(stack, call), "currencies", player.currencies);
}

}  // namespace

// Spinning is the same handler under both prefixes. The claims aren't: the older one answers with
// the coins of the sale, the newer one with balances, queue and rank. Likewise, the older call
// that reduces timers lists all stacks, while the newer one describes the whole shop.
std::vector<Route> PawnShopRoutes() {
  constexpr char stack[] =
      R"([{"itemId":"item101","quantity":1,"haulQuantity":0,"state":"NEW","slotType":"permanent"}])";
  return {
      {"GET", "/pawn", GetTimers},
      {"POST", "/pawn/multiple-v2", PawnItems, {.Body = stack}},
      {"POST", "/pawn/actions/rent-slot", RentShelves, {.Body = R"({"quantity":1})"}},
      {"POST", "/pawn/actions/reduce-timers", HurryTimers},
      {"POST", "/pawn/actions/claim-all", ClaimAll},
      {"POST", "/pawn/{id}/actions/claim", ClaimForCoins, {.Path = "/pawn/x/actions/claim"}},
      {"POST", "/pawn/{id}/actions/renewOffer", RenewOffer, {.Path = "/pawn/x/actions/renewOffer"}},
      {"GET", "/pawnshop", GetShop},
      {"POST", "/pawnshop/actions/reduce-timer", HurryQueue},
      {"POST", "/pawnshop/{id}/actions/claim", Claim, {.Path = "/pawnshop/x/actions/claim"}},
      {"POST", "/pawnshop/{id}/actions/refusePawnOffer", Refuse, {.Path = "/pawnshop/x/actions/refusePawnOffer"}},
      {"POST", "/pawnshop/{id}/actions/renewOffer", RenewOffer, {.Path = "/pawnshop/x/actions/renewOffer"}},
  };
}

}  // namespace LocalServices
