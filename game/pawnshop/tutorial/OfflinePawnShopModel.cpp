#include "game/pawnshop/tutorial/OfflinePawnShopModel.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <utility>

#include "engine/data/Format.h"
#include "engine/data/Rounding.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/ServerClock.h"
#include "game/core/config/GameConfig.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/tutorial/OfflineInventoryModel.h"
#include "game/pawnshop/tutorial/PawnShopTutorialSignals.h"

namespace Gavelon {
namespace {

DateTime Now() { return System<ServerClock>().UtcNow(); }

int PriceOf(const std::string& itemId, ItemQualityState state) {
  return GameServices::GetService<ItemPriceCalculator>().CalculateItemPrice(itemId, state);
}

TimeSpan Reduction() {
  return TimeSpan::FromMinutes(GameServices::GetService<GameConfigRepository>().GetConfig().PawnTimerReductionMinutes);
}

}  // namespace

SellTimerStatus* OfflinePawnShopModel::Find(const std::string& timerId) {
  const auto found = std::ranges::find(timers, timerId, &SellTimerStatus::TimerId);
  return found == timers.end() ? nullptr : &*found;
}

std::optional<SellTimerStatus> OfflinePawnShopModel::GetTimerById(const std::string& timerId) const {
  const auto found = std::ranges::find(timers, timerId, &SellTimerStatus::TimerId);
  return found == timers.end() ? std::nullopt : std::optional(*found);
}

// ---- the counter ----

PawnShopResponse OfflinePawnShopModel::Shop() const {
  if (isTimeUp) return {.pawnshop = {.itemStatusesQueue = {FirstTimer}, .queueExpiration = Now()}, .hasExpired = true};
  return {.pawnshop = {.queueExpiration = Now() + TimeSpan::FromMinutes(2)}};
}

Task<PawnShopResponse> OfflinePawnShopModel::GetPawnShop() { co_return Shop(); }

Task<std::optional<PawnShopResponse>> OfflinePawnShopModel::HurryQueueTimer(Task<bool> ad) {
  if (!co_await ad) co_return std::nullopt;
  isTimeUp = true;
  signalDispatcher.Dispatch<OnPawnShopHurrySignal>();
  co_return Shop();
}

Task<std::optional<PawnShopStatus>> OfflinePawnShopModel::RefuseOffer(std::string) {
  throw std::logic_error("The tutorial's customer can't be refused");
}

Task<std::optional<SellTimerStatus>> OfflinePawnShopModel::RenewOfferV2(std::string timerId) {
  SellTimerStatus* timer = Find(timerId);
  if (!timer) co_return std::nullopt;
  const auto price = static_cast<float>(PriceOf(timer->ItemId, timer->ItemState));
  timer->OfferValue = Floor(GetNegotiationOvertaxRouletteMultipliers().front() * price);
  timer->TimerEnd = Now() + TimeSpan::FromMinutes(30);
  timer->NextOfferCount = 1;
  co_return *timer;
}

// ---- the shelves ----

SellTimerStatus OfflinePawnShopModel::MakeTimer(const ItemSellingStatus& stack, int offer, DateTime end) {
  return {.TimerId = Format("timer_{0}", ++timerCounter),
          .ItemId = stack.Id,
          .ItemState = stack.State,
          .Quantity = stack.Quantity,
          .TimerEnd = end,
          .CustomerId = Format("customer0{0}", random.Int(1, 5)),
          .OfferValue = offer,
          .MoreOfferCost = 5,
          .BestOfferCost = 10,
          .SlotIndex = stack.SlotIndex};
}

void OfflinePawnShopModel::PutOnSale(std::vector<ItemSellingStatus> stacks) {
  for (const ItemSellingStatus& stack : stacks) {
    timers.push_back(*stack.TimerStatus);
    inventoryModel.RemoveItem(stack.Id, stack.State);
  }
  OnItemsSuccessfullySold(stacks);
  GameServices::GetService<SignalBoard>().Publish(
      OnPawnShopSellItemSignal{.AllRepositoryItems = inventoryModel.InventoryItemCount() < 1});
  signalDispatcher.Dispatch<OnUpdatePawnShopSignal>();
}

Task<> OfflinePawnShopModel::PawnItems(std::vector<ItemSellingStatus> stacks) {
  for (ItemSellingStatus& stack : stacks) {
    const int offer = Truncate(0.8f * static_cast<float>(PriceOf(stack.Id, stack.State)));
    stack.TimerStatus = MakeTimer(stack, offer, Now());
  }
  PutOnSale(std::move(stacks));
  co_return;
}

Task<bool> OfflinePawnShopModel::HasFinishedTimers() {
  co_return std::ranges::any_of(timers, [](const SellTimerStatus& timer) { return timer.IsFinished(Now()); });
}

Task<bool> OfflinePawnShopModel::CanSellItems() {
  const auto waiting = std::ranges::count_if(timers, [](const auto& timer) { return !timer.IsFinished(Now()); });
  const bool hasFreeSlot = waiting < co_await GetPlayerSlotAmount();
  co_return inventoryModel.InventoryItemCount() > 0 && hasFreeSlot;
}

// ---- older calls ----

void OfflinePawnShopModel::SellItem(std::string itemId, int slotIndex, ItemQualityState itemState) {
  PawnItems({{.Id = std::move(itemId), .Quantity = 1, .SlotIndex = slotIndex, .State = itemState}});
}

void OfflinePawnShopModel::PutItemsOnSale(std::vector<ItemSellingStatus> stacks) {
  for (ItemSellingStatus& stack : stacks) {
    const int offer = Truncate(1.15 * PriceOf(stack.Id, stack.State));
    const TimeSpan seconds =
        TimeSpan::FromSeconds(GameServices::GetService<ItemRepository>().GetConfig(stack.Id)->pawnTimerSeconds);
    const DateTime end = stack.TimerStatus ? stack.TimerStatus->TimerEnd : Now() + std::min(seconds, Reduction());
    stack.TimerStatus = MakeTimer(stack, offer, end);
  }
  PutOnSale(std::move(stacks));
}

void OfflinePawnShopModel::RequestVIPOffer(const std::string& timerId) {
  SellTimerStatus* timer = Find(timerId);
  if (!timer) return;
  timer->TimerEnd = Now();
  timer->OfferValue = Truncate(1.2f * static_cast<float>(PriceOf(timer->ItemId, timer->ItemState) * timer->Quantity));
  signalDispatcher.Dispatch<OnUpdatePawnShopSignal>();
  signalDispatcher.Dispatch<OnPawnShopBestOfferSignal>();
}

void OfflinePawnShopModel::HurryTimers() {
  for (SellTimerStatus& timer : timers) timer.TimerEnd = timer.TimerEnd - Reduction();
  signalDispatcher.Dispatch<OnUpdatePawnShopSignal>();
  signalDispatcher.Dispatch<OnPawnShopHurrySignal>();
}

void OfflinePawnShopModel::OnFinishTimer() { signalDispatcher.Dispatch<OnPawnShopTimerFinishSignal>(); }

// Pays the list prices, and returns the ids of the timers.
std::vector<std::string> OfflinePawnShopModel::Claim(const std::function<bool(const SellTimerStatus&)>& isMeant,
                                                     bool isForAll) {
  std::vector<std::string> ids;
  int sum = 0;
  for (const SellTimerStatus& timer : timers) {
    if (!isMeant(timer)) continue;
    ids.push_back(timer.TimerId);
    sum += PriceOf(timer.ItemId, timer.ItemState);
  }
  std::erase_if(timers, isMeant);
  signalDispatcher.Dispatch(
      OnCurrencyOfflineChangeValueSignal{{.id = CurrencyAmounts::SoftCurrencyString, .quantity = sum}});
  GameServices::GetService<SignalBoard>().Publish(OnPawnShopClaimItemSignal{isForAll});
  return ids;
}

void OfflinePawnShopModel::ClaimSell(const std::string& timerId) {
  Claim([&](const SellTimerStatus& timer) { return timer.TimerId == timerId; }, false);
}

std::vector<std::string> OfflinePawnShopModel::ClaimAllItems() {
  return Claim([](const SellTimerStatus& timer) { return timer.IsFinished(Now()); }, true);
}

}  // namespace Gavelon
