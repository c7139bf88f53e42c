#include "game/pawnshop/shop/PawnShopModel.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/core/AppEvents.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/ads/IAdsService.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/core/config/GameConfig.h"
#include "game/core/constants/AdLocationConstants.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/items/InventoryItemData.h"
#include "game/pawnshop/shop/PawnShopAnalytics.h"
#include "game/pawnshop/shop/PawnShopConfig.h"
#include "game/pawnshop/shop/PawnShopRemoteConfig.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/RankProgression.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

namespace {

struct ClaimResponse {
  SerializedCurrencies currencies;
  RankProgression rankProgression;
};
BOOST_DESCRIBE_STRUCT(ClaimResponse, (), (currencies, rankProgression))

constexpr GameCall<> GetShop = {.Path = "/pawnshop", .Events = GameApiAnalytics::GetPawnTimerStatus, .Attempts = 5};
constexpr GameCall<> HurryQueue = {.Method = "POST",
                                   .Path = "/pawnshop/actions/reduce-timer",
                                   .Events = GameApiAnalytics::ReducePawnTimer,
                                   .Attempts = 5};
constexpr GameCall<> Pawn = {
    .Method = "POST", .Path = "/pawn/multiple-v2", .Events = GameApiAnalytics::PawnItemRequest, .Attempts = 5};
constexpr GameCall<ClaimResponse> Claim = {
    .Method = "POST", .Path = "/pawnshop/{0}/actions/claim", .Events = GameApiAnalytics::ClaimItem, .Attempts = 5};
constexpr GameCall<> Refuse = {.Method = "POST",
                               .Path = "/pawnshop/{0}/actions/refusePawnOffer",
                               .Events = GameApiAnalytics::ClaimItem,
                               .Attempts = 5};
constexpr GameCall<> Spin = {.Method = "POST", .Path = "/pawnshop/{0}/actions/renewOffer", .Attempts = 3};
constexpr GameCall<> RentSlots = {.Method = "POST", .Path = "/pawn/actions/rent-slot", .Attempts = 5};

// Older calls
constexpr GameCall<> ClaimOlder = {
    .Method = "POST", .Path = "/pawn/{0}/actions/claim", .Events = GameApiAnalytics::ClaimItem, .Attempts = 5};
constexpr GameCall<> ClaimAll = {
    .Method = "POST", .Path = "/pawn/actions/claim-all", .Events = GameApiAnalytics::ClaimItem, .Attempts = 5};
constexpr GameCall<> HurryAll = {.Method = "POST",
                                 .Path = "/pawn/actions/reduce-timers",
                                 .Events = GameApiAnalytics::ReducePawnTimer,
                                 .Attempts = 5};
constexpr GameCall<> RenewOlder = {.Method = "POST", .Path = "/pawn/{0}/actions/renewOffer"};

constexpr double ClaimItemsCooldown = 1;  // seconds

const PawnShopConfig& Config() { return GameServices::GetService<PawnShopRepository>().GetConfig(); }

std::string BodyFor(const std::vector<ItemSellingStatus>& stacks) {
  std::vector<InventoryItemData> items;
  for (const ItemSellingStatus& stack : stacks)
    items.push_back({.itemId = stack.Id, .quantity = stack.Quantity, .state = stack.State, .slotType = stack.SlotType});
  return ToJson(items, {.EnumNames = true});
}

PawnShopStatus ReadQueue(JsonNode ids, JsonNode expiration) {
  return {.itemStatusesQueue = TextsOf(ids),
          .queueExpiration = DateTime::Parse(expiration.Text()).transform(&DateTime::ToUtc)};
}

void LogOffer(const char* offerId, const char* type, const char* currency, int amount, int endsIn = 0) {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualOffer(
      {.Location = ScreenAnalyticConstants::PawnShopScreen,
       .OfferId = offerId,
       .OfferType = type,
       .CurrencyType = {currency},
       .CurrencyValue = {amount},
       .EndsIn = endsIn});
}

}  // namespace

PawnShopModel::PawnShopModel(GameApiClient& client, CurrencyModel& balances, IInventoryModel& items,
                             SQLDatabase& clientDatabase, SignalDispatcher& signals)
    : api(client), currencyModel(balances), inventory(items), dispatcher(signals), timers(client, clientDatabase) {
  timers.OnRequestFailure.Listen(*this, [this](const auto& failure) { OnRequestFailure(failure); });
  signals.AddListener<GameUserChangedSignal>(*this, [this] {
    timers.Clear();
    timers.Put({});  // for tasks that go on with the last known list
    timers.Invalidate();
  });
  System<AppEvents>().GotFocus.Listen(*this, [this] {  // the player may have been on another phone
    timers.Invalidate();
    dispatcher.Dispatch<OnUpdatePawnShopSignal>();
  });
}

// ---- what is on sale ----

Task<> PawnShopModel::Init() {
  timers.Invalidate();
  const auto onSale = std::ssize(co_await LoadTimers());
  if (onSale > co_await GetPlayerSlotAmount() + co_await GetUnlockedTemporarySlotsAmount())
    KvDebug::LogError("User has more timers than slots!");
}

bool PawnShopModel::MayReopen() const { return System<Clock>().RealTime() - reopenedAt > 60 && IsLoaded(); }

void PawnShopModel::NoteReopening() { reopenedAt = System<Clock>().RealTime(); }

// Each with its shelf. Throws when the request fails.
Task<std::vector<SellTimerStatus>> PawnShopModel::LoadTimers() {
  co_await timers.GetFresh();
  if (const auto balances = co_await currencyModel.Get())
    timers.GiveShelves(balances->StorageSlots, balances->StorageSlotsTemporary);
  co_return *timers.LastKnown();
}

Task<std::vector<SellTimerStatus>> PawnShopModel::GetCurrentSellTimers() {
  try {
    co_return co_await LoadTimers();
  } catch (const RequestFailureException&) {
    co_return {};
  }
}

std::optional<SellTimerStatus> PawnShopModel::GetTimerById(const std::string& timerId) const {
  return timers.Find(timerId);
}

Task<bool> PawnShopModel::HasFinishedTimers() {
  const std::vector<SellTimerStatus> onSale = co_await GetCurrentSellTimers();
  const DateTime now = System<ServerClock>().UtcNow();
  co_return std::ranges::any_of(onSale, [&](const SellTimerStatus& timer) { return timer.IsFinished(now); });
}

// Counts every shelf that could be rented: a player who must watch a video for it can put something up too.
Task<bool> PawnShopModel::CanSellItems() {
  const std::vector<SellTimerStatus> onSale = co_await GetCurrentSellTimers();
  const int shelves = co_await GetPlayerSlotAmount() + GetMaxTemporarySlotAmount();
  const std::vector<ItemData> items = co_await inventory.GetInventoryItems();
  const DateTime now = System<ServerClock>().UtcNow();
  const auto running = std::ranges::count_if(onSale, [&](const auto& timer) { return !timer.IsFinished(now); });
  if (running >= shelves) co_return false;
  co_return std::ranges::any_of(items, [](const ItemData& item) { return item.Amount > 0; });
}

// ---- shelves ----

Task<int> PawnShopModel::GetPlayerSlotAmount() {
  const auto balances = co_await currencyModel.Get();
  co_return balances ? balances->StorageSlots : 0;
}

Task<int> PawnShopModel::GetUnlockedTemporarySlotsAmount() {
  const auto balances = co_await currencyModel.Get();
  co_return balances ? balances->StorageSlotsTemporary : 0;
}

int PawnShopModel::GetMaxTemporarySlotAmount() const {
  return std::min(PawnShopRemoteConfig::Current().SlotAdAmount,
                  GameServices::GetService<GameConfigRepository>().GetConfig().MaxTemporarySlotsAmount);
}

Task<int> PawnShopModel::GetSlotsRentedByAd() {
  const int missing = GetMaxTemporarySlotAmount() - co_await GetUnlockedTemporarySlotsAmount();
  co_return std::clamp(missing, 0, std::max(0, PawnShopRemoteConfig::Current().SlotAdViewTimes));
}

bool PawnShopModel::AreTemporarySlotsActive() const { return PawnShopRemoteConfig::Current().SlotAdActive; }

Task<bool> PawnShopModel::ShowRentSlotsAd() {
  auto& ads = GameServices::GetService<IAdsService>();
  co_return co_await ads.ShowRewardedVideo(AdLocationConstants::RentTemporarySlotsAdLocation) &&
      co_await RentTemporarySlots();
}

Task<bool> PawnShopModel::RentTemporarySlots() {
  const auto before = currencyModel.FreshOrNull();  // no request may delay the claim
  const std::string body = JsonObject("quantity", PawnShopRemoteConfig::Current().SlotAdViewTimes);
  const auto rental = co_await api.Claim("AdTemporarySlot", RentSlots, body);
  if (rental) co_return true;
  KvDebug::LogError(rental.error().Describe("PawnShopModel"));
  if (!before) co_return false;
  // Only the response may have been lost.
  co_return co_await GetUnlockedTemporarySlotsAmount() > before->StorageSlotsTemporary;
}

Task<> PawnShopModel::PawnItems(std::vector<ItemSellingStatus> stacks) {
  std::ranges::copy(stacks, std::back_inserter(beingPlaced));
  Subscription placing([this, stacks] {
    for (const ItemSellingStatus& stack : stacks)
      std::erase_if(beingPlaced, [&](const auto& other) { return other.SlotIndex == stack.SlotIndex; });
  });
  const std::vector<ItemSellingStatus> placed = co_await PlaceOnSale(std::move(stacks));
  placing.Cancel();
  if (!placed.empty()) OnItemsSuccessfullySold(placed);
  dispatcher.Dispatch<OnUpdatePawnShopSignal>();
  dispatcher.Dispatch<InvalidateInventoryItems>();
  for (const ItemSellingStatus& stack : placed) PawnShopAnalytics::LogItemPlaced(stack);
}

// Those that are on sale now, with their timers.
Task<std::vector<ItemSellingStatus>> PawnShopModel::PlaceOnSale(std::vector<ItemSellingStatus> stacks) {
  Subscription lock = co_await claims;
  const auto response = co_await TryCall(Pawn, BodyFor(stacks));
  CoolDown(std::move(lock));
  timers.Invalidate();  // also after a failure: the server may have processed the request
  std::vector<ItemSellingStatus> placed;
  if (!response) co_return placed;
  for (const JsonNode node : response->Root().Items()) {
    auto timer = timers.Read(node);
    const auto stack = timer ? std::ranges::find(stacks, timer->ItemId, &ItemSellingStatus::Id) : stacks.end();
    if (stack == stacks.end()) continue;
    timer->SlotIndex = stack->SlotIndex;
    timers.Change(*timer);
    stack->TimerStatus = std::move(timer);
    placed.push_back(std::move(*stack));
    stacks.erase(stack);
  }
  co_return placed;
}

void PawnShopModel::ReportFailure(const RequestFailureException& failure) {
  if (!failure.IsOfAnotherUser) OnRequestFailure(failure);
}

// ---- the counter ----

Task<PawnShopResponse> PawnShopModel::GetPawnShop() { return LoadShop(GetShop, ""); }

Task<std::optional<PawnShopResponse>> PawnShopModel::HurryQueueTimer(Task<bool> ad) {
  if (!co_await ad) co_return std::nullopt;
  co_return co_await LoadShop(HurryQueue, "{}");
}

Task<PawnShopResponse> PawnShopModel::LoadShop(GameCall<> call, std::string body) {
  const Subscription lock = co_await claims;
  const LogicalTime sentAt = LogicalTime::Now();
  try {
    const JsonDocument shop = co_await api.Call(call, std::move(body));
    timers.PutList(shop["items"], sentAt);
    co_return {.pawnshop = ReadQueue(shop["pawnShop"]["currentQueueCustomers"], shop["pawnShop"]["queueExpiration"]),
               .notEnoughSlots = shop["notEnoughSlots"].Bool(),
               .notEnoughItemsOnSale = shop["notEnoughItemsOnSale"].Bool(),
               .hasExpired = shop["hasExpired"].Bool()};
  } catch (const RequestFailureException& failure) {
    ReportFailure(failure);
    throw;
  }
}

Task<std::optional<ClaimResult>> PawnShopModel::ClaimSellV2(std::string timerId) {
  const Subscription lock = co_await claims;
  GameServices::GetService<MilestoneProgressionModel>().ExpectTrophies();
  const auto sale = co_await api.Transact("PawnShopClaimItem", Claim, "{}", timerId);
  if (!sale) {
    ReportFailure(sale.error());
    co_return std::nullopt;
  }
  const RankProgression earned = sale->rankProgression;
  if (const auto timer = GetTimerById(timerId)) {
    PawnShopAnalytics::LogItemSoldV2(*timer, earned.trophiesEarned);
    PawnShopAnalytics::LogPawnShopNegotiation(*timer, NegotiationResult::Sold);
  } else {
    KvDebug::LogWarning("[PawnShopModel] Sold a stack without a known timer: " + timerId);
  }
  timers.Remove(timerId);
  ProcessRankProgression(earned, sale->currencies.rank);
  co_await RealSeconds(ClaimItemsCooldown);
  co_return ClaimResult{earned};
}

Task<std::optional<PawnShopStatus>> PawnShopModel::RefuseOffer(std::string timerId) {
  const Subscription lock = co_await claims;
  const auto response = co_await TryCall(Refuse, "{}", timerId);
  if (!response) co_return std::nullopt;
  if (auto timer = GetTimerById(timerId)) {
    ++timer->OffersRefused;
    timers.Change(*timer);
    PawnShopAnalytics::LogPawnShopNegotiation(*timer, NegotiationResult::Refused);
  }
  timers.Invalidate();
  const PawnShopStatus status = ReadQueue((*response)["itemStatusesQueue"], (*response)["queueExpiration"]);
  co_await RealSeconds(ClaimItemsCooldown);
  co_return status;
}

// Raises the event for a request that fails, and then returns nothing.
Task<std::optional<JsonDocument>> PawnShopModel::TryCall(GameCall<> call, std::string body, std::string timerId) {
  try {
    co_return co_await api.Call(call, std::move(body), timerId);
  } catch (const RequestFailureException& failure) {
    ReportFailure(failure);
    co_return std::nullopt;
  }
}

Task<> PawnShopModel::CoolDown(Subscription) { co_await RealSeconds(ClaimItemsCooldown); }

// ---- the wheel ----

Task<std::optional<SellTimerStatus>> PawnShopModel::RenewOfferV2(std::string timerId) {
  return Renew(Spin, "{}", std::move(timerId), false);
}

Task<std::optional<SellTimerStatus>> PawnShopModel::Renew(GameCall<> call, std::string body, std::string timerId,
                                                          bool isBestOffer) {
  const auto seen = GetTimerById(timerId);
  const Subscription lock = co_await claims;
  // The player has tapped again before the response. The next spin has another price.
  const auto current = GetTimerById(timerId);
  if (seen && current && current->NextOfferCount > seen->NextOfferCount) co_return current;
  if (!api.CanRepeat()) call.Attempts = 1;
  RequestBody request(std::move(body));
  if (seen) request.Seen = std::to_string(seen->NextOfferCount);
  const auto response = co_await api.Transact("PawnShopRouletteSpin", call, std::move(request), timerId);
  // Only the response may have been lost.
  const bool hasTurned = response || (seen && response.error().MayBeProcessed() && co_await HasTurnedSince(*seen));
  if (!hasTurned) {
    KvDebug::LogError(response.error().Describe("PawnShopModel"));
    ReportFailure(response.error());
    co_return std::nullopt;
  }
  if (!response) api.Forget(response.error().UnansweredKey);
  currencyModel.DispatchBalances();
  if (!GetTimerById(timerId))
    KvDebug::LogWarning("[PawnShopModel] RenewOfferV2 timer not found for pawnItemId=" + timerId);
  auto timer = response ? timers.Read((*response)["pawnItem"]) : GetTimerById(timerId);
  if (!timer) co_return std::nullopt;
  timer->FastOffer = isBestOffer;
  if (!isBestOffer) ++timer->OffersRefused;
  if (timer->NextOfferCount <= 1)
    timer->RenewEnergySpent += GetNegotiationOvertaxRouletteEnergy();
  else
    timer->RenewHCSpent += GetNegotiationOvertaxRouletteRollHc();
  PawnShopAnalytics::LogPawnShopNegotiation(*timer, NegotiationResult::Overtax);
  timers.Change(*timer);
  co_return GetTimerById(timer->TimerId);
}

Task<bool> PawnShopModel::HasTurnedSince(SellTimerStatus before) {
  timers.Invalidate();
  co_await GetCurrentSellTimers();
  const auto now = GetTimerById(before.TimerId);
  co_return now && now->NextOfferCount > before.NextOfferCount;
}

bool PawnShopModel::CanAffordEnergyRoulette(const CurrencyAmounts& balances) const {
  return balances.Energy >= GetNegotiationOvertaxRouletteEnergy();
}
bool PawnShopModel::CanAffordHCRoulette(const CurrencyAmounts& balances) const {
  return balances.HardCurrency >= GetNegotiationOvertaxRouletteRollHc();
}
int PawnShopModel::GetNegotiationOvertaxRouletteEnergy() const { return Config().negotiationOvertaxRouletteEnergy; }
int PawnShopModel::GetNegotiationOvertaxRouletteRollHc() const { return Config().negotiationOvertaxRouletteRollHc; }
std::vector<float> PawnShopModel::GetNegotiationOvertaxRouletteMultipliers() const {
  return Config().negotiationOvertaxRouletteMultipliers;
}

// ---- analytics of the offers ----

void PawnShopModel::LogTemporarySlotVirtualOfferAnalytics() {
  LogOffer("pawnshop-rent-temporary-slots", "ads", CurrencyAmounts::StorageSlotsTemporaryString,
           PawnShopRemoteConfig::Current().SlotAdViewTimes);
}
void PawnShopModel::LogHurryVirtualOfferAnalytics() { LogOffer("pawnshop-hurry", "ads", "hurry-ad", 1); }
void PawnShopModel::LogHurryVirtualTransactionAnalytics() {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualTransaction(
      "0", "0", "", ScreenAnalyticConstants::PawnShopScreen);
}

// ---- older calls ----

// Their responses have no balances.
void PawnShopModel::ReloadBalances(const char* source) {
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().SetLastTransactionSource(source);
  currencyModel.InvalidateCache();
}

Task<> PawnShopModel::ClaimSell(std::string timerId) {
  const Subscription lock = co_await claims;
  if (!co_await TryCall(ClaimOlder, "{}", timerId)) co_return;
  if (const auto timer = GetTimerById(timerId)) PawnShopAnalytics::LogItemSold(*timer);
  timers.Remove(timerId);
  ReloadBalances("PawnShopClaimItem");
  co_await RealSeconds(ClaimItemsCooldown);
}

Task<std::vector<std::string>> PawnShopModel::ClaimAllItems() {
  const Subscription lock = co_await claims;
  const auto response = co_await TryCall(ClaimAll, "{}");
  if (!response) co_return {};
  std::vector<std::string> ids = TextsOf((*response)["claimedPawnIds"]);
  for (const std::string& id : ids) {
    if (const auto timer = GetTimerById(id)) PawnShopAnalytics::LogItemSold(*timer);
    timers.Remove(id);
  }
  ReloadBalances("PawnShopClaimAll");
  co_await RealSeconds(ClaimItemsCooldown);
  co_return ids;
}

Task<> PawnShopModel::HurryTimers() {
  const LogicalTime sentAt = LogicalTime::Now();
  if (const auto response = co_await TryCall(HurryAll, "{}")) timers.PutList(response->Root(), sentAt);
}

Task<std::optional<SellTimerStatus>> PawnShopModel::RenewOffer(std::string timerId, bool isBestOffer) {
  const char* body = isBestOffer ? R"({"isBestOffer": true })" : R"({"isBestOffer": false })";
  return Renew(RenewOlder, body, std::move(timerId), isBestOffer);
}

bool PawnShopModel::CanAffordVIPOffer(const std::string& timerId, const CurrencyAmounts& balances) const {
  const auto timer = GetTimerById(timerId);
  return timer && balances.HardCurrency >= timer->BestOfferCost;
}

void PawnShopModel::LogVIPOfferVirtualOfferAnalytics(int price, int endsIn) {
  LogOffer("pawnshop-fast-offer", "hardCurrency", CurrencyAmounts::HardCurrencyString, price, endsIn);
}

}  // namespace Gavelon
