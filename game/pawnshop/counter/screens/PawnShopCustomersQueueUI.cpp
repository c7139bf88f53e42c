#include "game/pawnshop/counter/screens/PawnShopCustomersQueueUI.h"

#include <algorithm>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/pawnshop/shop/PawnShopSignals.h"

namespace Gavelon {

static constexpr double SecondsBetweenArrivals = 0.3;

static IPawnShopModel& Model() { return GameServices::GetService<IPawnShopController>().Model(); }

void PawnShopCustomersQueueUI::Created() {
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<CustomerSelectSignal>(*this, [this] {
    if (!queue.empty()) OnClickCustomer();
  });
  dispatcher.AddListener<RouletteStartSpinSignal>(*this, [this] {
    if (queue.empty()) return;
    queue.front().figure->SetFace(CustomerFace::Suspicious);
    queue.front().figure->SayDialogue(PawnShopCustomerSayDialogue::OVERTAX);
  });
  dispatcher.AddListener<RouletteFinishSpinSignal>(*this, [this] {
    if (!queue.empty()) SayOffer(queue.front());
  });
}

void PawnShopCustomersQueueUI::Populate(const PawnShopStatus& status) {
  populating.Stop();
  populating = PopulateAsync(status.itemStatusesQueue);
}

Task<> PawnShopCustomersQueueUI::PopulateAsync(std::vector<std::string> timerIds) {
  for (const std::string& timerId : timerIds)
    if (std::ranges::find(queue, timerId, &Customer::timerId) == queue.end() && Push(timerId))
      co_await Seconds(SecondsBetweenArrivals);
  ActivateCurrentCustomer();
}

bool PawnShopCustomersQueueUI::Push(const std::string& timerId) {
  const auto timer = Model().GetTimerById(timerId);
  if (!timer) {
    KvDebug::LogWarning("[PawnShopCustomersQueueUI] Skipped a customer without a timer. Id=" + timerId);
    return false;
  }
  PawnShopCustomerUI& customer = AddCustomer(*this);
  customer.Init(GameServices::GetService<PawnShopCustomersRepository>().FindConfig(timer->CustomerId));
  customer.GetObject().SetSiblingIndex(0);  // behind the others
  customer.button->Clicked.Listen(*this, [this] { OnClickCustomer(); });
  customer.Enter();
  customer.SetCurrent(false);
  queue.push_back({timerId, customer});
  customer.UpdatePosition(static_cast<int>(queue.size()) - 1);
  return true;
}

void PawnShopCustomersQueueUI::ActivateCurrentCustomer() {
  if (queue.empty() || isServing) return;
  KvApp::Audio().PlaySound("sfx_pawn_new_client");
  queue.front().figure->SetFace(CustomerFace::Happy);
  queue.front().figure->SetCurrent(true);
}

void PawnShopCustomersQueueUI::DeactivateCurrentCustomer(bool isRefused) {
  isServing = true;
  if (queue.empty()) return;
  queue.front().figure->SetCurrent(false);
  if (isRefused) queue.front().figure->SetFace(CustomerFace::Angry);
}

Task<> PawnShopCustomersQueueUI::Pop(PawnShopCustomerExitReaction reaction) {
  if (!queue.empty()) {
    const Ref<PawnShopCustomerUI> leaving = queue.front().figure;
    queue.front().timerId.clear();  // another customer may come for the same stack meanwhile
    co_await leaving->Exit(reaction);
    queue.erase(queue.begin());
    leaving->GetObject().Destroy();
    for (int index = 0; const Customer& customer : queue) customer.figure->UpdatePosition(index++);
  }
  isServing = false;
  ActivateCurrentCustomer();
}

void PawnShopCustomersQueueUI::OnClickCustomer() {
  if (!SayOffer(queue.front())) {
    DeactivateCurrentCustomer(true);
    Pop(PawnShopCustomerExitReaction::REJECT);
    return;
  }
  KvApp::Audio().PlaySound("sfx_pawn_tablet_open");
  OnCustomerSelected(queue.front().timerId);
}

bool PawnShopCustomersQueueUI::SayOffer(const Customer& customer) {
  const auto timer = Model().GetTimerById(customer.timerId);
  if (timer)
    customer.figure->SayDialogue(PawnShopCustomerSayDialogue::MAKE_OFFER, timer->ItemId, timer->OfferValue);
  else
    KvDebug::LogError("[PawnShopCustomersQueueUI] The timer of a waiting customer is gone. Id=" + customer.timerId);
  return timer.has_value();
}

}  // namespace Gavelon
