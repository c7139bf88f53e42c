#pragma once

#include <string>
#include <vector>

#include "localservices/Transaction.h"

// The customers of a player's pawn shop. Each stack on a shelf has one, who comes to the counter when its timer has
// ended. There are only a few places at the counter; the others wait outside.

namespace LocalServices {

// Starts the timer of one of the player's stacks, and draws the customer and the offer that it ends with. A customer
// who waits for another stack already is drawn only when no other is free.
void FindCustomer(PawnedStack& stack, const Player& player, const Transaction& transaction);

// The customer spins the wheel: the new offer is one of its sectors. The higher it is, the rarer.
void SpinForOffer(PawnedStack& stack, const Transaction& transaction);

// The stacks whose timers have ended, the oldest first.
std::vector<PawnedStack*> FinishedStacks(Player& player, DateTime now);
// Those of them whose customers stand at the counter.
std::vector<PawnedStack*> QueueOf(Player& player, const Transaction& transaction);
// Refuses when the stack's customer doesn't stand at the counter: only they can buy, haggle or be sent away.
PawnedStack& RequireInQueue(Player& player, const std::string& stackId, const Transaction& transaction);

// Takes time off every running timer. None gets ahead of a customer who is here already.
void HurryCustomers(Player& player, const Transaction& transaction);

}  // namespace LocalServices
