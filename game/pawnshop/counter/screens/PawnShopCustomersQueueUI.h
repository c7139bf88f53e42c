#pragma once

#include <string>
#include <vector>

#include "game/pawnshop/counter/screens/PawnShopCustomerUI.h"
#include "game/pawnshop/shop/IPawnShopController.h"

namespace Gavelon {

// The customers at the counter, one for each stack that the server names. The first one can be tapped.
//
//   queue.Populate(response.pawnshop);                          // adds those who are new
//   queue.OnCustomerSelected.Listen(*this, [this](const std::string& timerId) { ... });
//   queue.DeactivateCurrentCustomer(isRefused);                 // the player has decided
//   queue.Pop(PawnShopCustomerExitReaction::ACCEPT);            // the first one leaves, and the others move up
class PawnShopCustomersQueueUI final : public Component {
 public:
  Event<const std::string&> OnCustomerSelected;  // with the id of the stack's timer

  void Created() override;

  // A later call replaces the one that is running. Nobody on the screen is sent away.
  void Populate(const PawnShopStatus& status);
  Task<> Pop(PawnShopCustomerExitReaction reaction);
  void DeactivateCurrentCustomer(bool isRefused);

 private:
  struct Customer {
    std::string timerId;
    Ref<PawnShopCustomerUI> figure;
  };

  Task<> PopulateAsync(std::vector<std::string> timerIds);
  bool Push(const std::string& timerId);
  void ActivateCurrentCustomer();
  void OnClickCustomer();
  static bool SayOffer(const Customer& customer);  // false when its timer is gone

  std::vector<Customer> queue;
  bool isServing = false;  // the first one has got an answer, and is about to leave
  Task<> populating;
};

}  // namespace Gavelon
