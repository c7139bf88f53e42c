/*
 * Plays the shop's controller and its model in one object whose state is mostly public fields.
 * Calls that a test may want to check leave a line through Note() and then answer from those
 * fields. Placing, selling, refusing and spinning also change `Stock`, `Timers` or the queue in
 * `Shop`, so that later calls see the result. The coroutines have no wait of their own, except
 * HurryQueueTimer(), which awaits the ad that it is given.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/data/Format.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/ServerClock.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/pawnshop/shop/IPawnShopController.h"
#include "game/pawnshop/shop/PawnShopSignals.h"

namespace Gavelon {

// For tests: a pawn shop without a server. It answers within the call, as the tutorial's does.
//
//   Testing::GameStage stage;
//   stage.LoadConfiguration();
//   TestPawnShop& shop = TestPawnShop::Register();
//   shop.AddCustomer("item101", 125);
//   stage.Open(SceneNameConstants::PawnShopLobby);
//   EXPECT_EQ(shop.Take(), Lines({"reload"}));
//
// Change the public fields at any time; the screens see it with their next call.
class TestPawnShop final : public IPawnShopController, public IPawnShopModel, public Owner {
 public:
  using Lines = std::vector<std::string>;

  // Replaces the controller and the model of the running game, which then owns this one.
  static TestPawnShop& Register() {
    auto& shop = GameServices::RegisterService<IPawnShopController>(std::make_unique<TestPawnShop>());
    // Registers the same object by reference; the ownership went with the unique_ptr above. Both
    // interfaces therefore share one state.
    GameServices::RegisterService<IPawnShopModel>(shop);
    return shop;
  }

  struct Inventory final : IInventoryModel, Owner {
    std::vector<ItemData> Items;
    Task<std::vector<ItemData>> GetInventoryItems() override { co_return Items; }
  };

  Inventory Stock;
  std::vector<SellTimerStatus> Timers;
  PawnShopResponse Shop;     // the answer of GetPawnShop and HurryQueueTimer
  double SellSeconds = 600;  // until a stack that is put on sale finds a customer
  int Slots = 6;
  int RentedSlots = 0;
  int MaxRentedSlots = 2;
  int SpinEnergy = 5;
  int SpinGems = 4;
  std::vector<float> Multipliers = {1.1f, 1.2f, 1.3f, 1.4f};
  std::optional<int> NextOffer;  // of the next spin; none: the first sector's
  RankProgression Earned;        // by each sale
  bool IsTutorial = false;
  bool HasAd = true;
  bool EarnsAdReward = true;
  bool Fails = false;  // every request that changes something

  // What the screens have asked for since the last call: "reload", "hurry", "sell ID", "refuse ID", "spin ID",
  // "pawn COUNTxITEM SLOT", "ad", "rent".
  Lines Take() { return std::exchange(lines, {}); }

  // Puts a stack on sale whose customer is waiting at the counter. Returns the timer's id.
  std::string AddCustomer(std::string itemId, int offer, std::string customerId = "customer01", int quantity = 1) {
    // Zero seconds sets TimerEnd to the present. IsFinished() compares strictly, so the timer
    // counts as finished once the server clock has moved past that moment.
    const std::string id = AddTimer(std::move(itemId), quantity, 0);
    Timers.back().CustomerId = std::move(customerId);
    Timers.back().OfferValue = offer;
    Shop.pawnshop.itemStatusesQueue.push_back(id);
    return id;
  }

  std::string AddTimer(std::string itemId, int quantity, double seconds) {
    const DateTime now = System<ServerClock>().UtcNow();
    // The index is the number of timers before this one is added: the first gets "timer_1" and
    // shelf 0, the second "timer_2" and shelf 1.
    Timers.push_back({.TimerId = Format("timer_{0}", ++timerCount),
                      .ItemId = std::move(itemId),
                      .Quantity = quantity,
                      .TimerEnd = now + TimeSpan::FromSeconds(seconds),
                      .CustomerId = "customer01",
                      .SlotIndex = static_cast<int>(Timers.size()),
                      .PawnTime = now});
    return Timers.back().TimerId;
  }

  // The next customer comes in this many seconds.
  void StartCountdown(double seconds) {
    Shop.pawnshop.queueExpiration = System<ServerClock>().UtcNow() + TimeSpan::FromSeconds(seconds);
  }

  // IPawnShopController
  IInventoryModel& InventoryModel() override { return Stock; }
  IPawnShopModel& Model() override { return *this; }
  bool IsOnboarding() const override { return IsTutorial; }
  bool CanShowQueueHurryAd() const override { return HasAd; }
  Task<bool> ShowQueueHurryAd() override {
    Note("ad");
    co_return EarnsAdReward;
  }
  Task<bool> CanShowTemporarySlotAd() override { co_return RentedSlots < MaxRentedSlots&& HasAd; }
  Task<bool> ShowRentSlotsAd() override {
    Note("rent");
    if (EarnsAdReward) {
      // One ad rents all that is left up to the maximum, in step with GetSlotsRentedByAd().
      // Without the reward neither the shelves nor the currency cache are touched.
      RentedSlots = MaxRentedSlots;
      GameServices::GetService<CurrencyModel>().OnUpdateCache();
    }
    co_return EarnsAdReward;
  }

  // IPawnShopModel
  Task<std::vector<SellTimerStatus>> GetCurrentSellTimers() override { co_return Timers; }
  std::optional<SellTimerStatus> GetTimerById(const std::string& timerId) const override {
    const auto found = std::ranges::find(Timers, timerId, &SellTimerStatus::TimerId);
    return found == Timers.end() ? std::nullopt : std::optional(*found);
  }

  Task<PawnShopResponse> GetPawnShop() override {
    Note("reload");
    co_return Shop;
  }
  Task<std::optional<PawnShopResponse>> HurryQueueTimer(Task<bool> ad) override {
    // An ad without a reward ends the call before "hurry" is noted, so a test can tell the two
    // cases apart by the lines. The answer is `Shop` as the test has set it; hurrying doesn't
    // change the countdown.
    if (!co_await ad) co_return std::nullopt;
    Note("hurry");
    co_return Shop;
  }
  // The line is noted before `Fails` is looked at, so a failed request shows up in Take() as well.
  // A successful sale takes the timer out of the queue and the list; an id that isn't there still
  // yields a result.
  Task<std::optional<ClaimResult>> ClaimSellV2(std::string timerId) override {
    Note("sell " + timerId);
    if (Fails) co_return std::nullopt;
    LeaveCounter(timerId);
    std::erase_if(Timers, [&](auto& timer) { return timer.TimerId == timerId; });
    co_return ClaimResult{Earned};
  }
  // The customer leaves the queue, but the stack stays in `Timers`, unlike after a sale.
  Task<std::optional<PawnShopStatus>> RefuseOffer(std::string timerId) override {
    Note("refuse " + timerId);
    if (Fails) co_return std::nullopt;
    LeaveCounter(timerId);
    co_return Shop.pawnshop;
  }

  Task<std::optional<SellTimerStatus>> RenewOfferV2(std::string timerId) override {
    Note("spin " + timerId);
    const auto timer = std::ranges::find(Timers, timerId, &SellTimerStatus::TimerId);
    // An unknown id gets the same answer as a failed request, and neither changes the timer.
    if (Fails || timer == Timers.end()) co_return std::nullopt;
    // Without a NextOffer the value stays as it was, though the spin still counts. A NextOffer
    // isn't used up: it holds for later spins until the test changes it.
    if (NextOffer) timer->OfferValue = *NextOffer;
    ++timer->NextOfferCount;
    co_return *timer;
  }
  bool CanAffordEnergyRoulette(const CurrencyAmounts& balances) const override { return balances.Energy >= SpinEnergy; }
  bool CanAffordHCRoulette(const CurrencyAmounts& balances) const override { return balances.HardCurrency >= SpinGems; }
  int GetNegotiationOvertaxRouletteEnergy() const override { return SpinEnergy; }
  int GetNegotiationOvertaxRouletteRollHc() const override { return SpinGems; }
  std::vector<float> GetNegotiationOvertaxRouletteMultipliers() const override { return Multipliers; }

  Task<> PawnItems(std::vector<ItemSellingStatus> stacks) override {
    // Taken by reference, because PutOnSale() writes the new timer into the stack, and
    // OnItemsSuccessfullySold() is then given these same stacks.
    for (ItemSellingStatus& stack : stacks) {
      Note(Format("pawn {0}x{1} {2}", stack.Quantity, stack.Id, stack.SlotIndex));
      if (!Fails) PutOnSale(stack);
    }
    if (!Fails) OnItemsSuccessfullySold(stacks);
    // Sent after a failure too, so listeners hear of the end of the request either way.
    GameServices::GetService<SignalDispatcher>().Dispatch<OnUpdatePawnShopSignal>();
    co_return;
  }
  Task<int> GetPlayerSlotAmount() override { co_return Slots; }
  Task<int> GetUnlockedTemporarySlotsAmount() override { co_return RentedSlots; }
  int GetMaxTemporarySlotAmount() const override { return MaxRentedSlots; }
  // What an ad would still rent: 2 at first with the default fields, 0 once ShowRentSlotsAd() has
  // paid out.
  Task<int> GetSlotsRentedByAd() override { co_return MaxRentedSlots - RentedSlots; }
  bool AreTemporarySlotsActive() const override { return MaxRentedSlots > 0; }

  Task<bool> HasFinishedTimers() override {
    co_return std::ranges::any_of(Timers, [](auto& timer) { return timer.IsFinished(System<ServerClock>().UtcNow()); });
  }
  // A stack takes up its shelf until it is sold, even when its time is over: with 6 shelves and
  // none rented, a sixth timer makes this false.
  Task<bool> CanSellItems() override { co_return !Stock.Items.empty() && std::ssize(Timers) < Slots + RentedSlots; }

 private:
  void Note(std::string line) { lines.push_back(std::move(line)); }

  void LeaveCounter(const std::string& timerId) { std::erase(Shop.pawnshop.itemStatusesQueue, timerId); }

  // The order matters: AddTimer() picks a shelf by counting, which the stack's own replaces, and
  // the copy for the stack is taken after both corrections.
  void PutOnSale(ItemSellingStatus& stack) {
    AddTimer(stack.Id, stack.Quantity, SellSeconds);
    Timers.back().ItemState = stack.State;
    Timers.back().SlotIndex = stack.SlotIndex;
    stack.TimerStatus = Timers.back();
    for (ItemData& item : Stock.Items)
      if (item.Id == stack.Id && item.State == stack.State) item.Amount -= stack.Quantity;
    // Items that are used up must go, since CanSellItems() takes a `Stock` that isn't empty as
    // something to sell.
    std::erase_if(Stock.Items, [](const ItemData& item) { return item.Amount <= 0; });
  }

  Lines lines;
  // Counts up separately from the size of `Timers`, so an id isn't given out again after a sale.
  int timerCount = 0;
};

}  // namespace Gavelon
