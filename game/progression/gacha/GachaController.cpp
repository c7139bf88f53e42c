#include "game/progression/gacha/GachaController.h"

#include <algorithm>

#include "engine/core/AppEvents.h"
#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "framework/core/async/Patience.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/api/ServerClock.h"
#include "game/core/config/GameConfig.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/progression/gacha/GachaAnalytics.h"
#include "game/progression/gacha/GachaRules.h"
#include "game/progression/milestones/MilestoneConfig.h"

namespace Gavelon {

namespace {

constexpr GameCall<> GetGachaChests = {.Path = "/gacha"};
constexpr GameCall<> GetTimers = {.Path = "/gacha-timer"};
constexpr GameCall<> OpenChest = {.Method = "POST", .Path = "/gacha/{0}/actions/open"};
constexpr GameCall<> OpenTimer = {.Method = "POST", .Path = "/gacha-timer/{0}/actions/open"};
constexpr GameCall<> UnlockTimer = {.Method = "POST", .Path = "/gacha-timer/{0}/actions/unlock", .Attempts = 3};
constexpr GameCall<> OpenPending = {.Method = "POST", .Path = "/gacha-timer/pending/open", .Attempts = 3};
constexpr GameCall<> DiscardPending = {.Method = "POST", .Path = "/gacha-timer/pending/discard", .Attempts = 3};

constexpr char PayingBody[] = "{\n\"paying\": true}";
constexpr char FreeBody[] = "{\n\"paying\": false}";

constexpr double LongestTurn = 10;  // seconds: then the next chest can be opened, though the server is silent

DateTime Now() { return System<ServerClock>().UtcNow(); }

const GachaTimer* Find(const std::vector<GachaTimer>& timers, std::string_view id) {
  const auto found = std::ranges::find(timers, id, &GachaTimer::Id);
  return found == timers.end() ? nullptr : &*found;
}

double GemsPerMinute() { return GameServices::GetService<GameConfigRepository>().GetConfig().GachaHcPerMinute; }

}  // namespace

// A request that opens a chest.
struct GachaController::Opening {
  GameCall<> Call;
  bool CostsGems = false;
  std::string Source = {};  // of the payment, for the analytics
  std::string Body = "{}";
  std::string Id = {};
};

GachaController::GachaController(GameApiClient& client, CurrencyModel& balances, const GachaRepository& records,
                                 SignalDispatcher& signals)
    : api(client), currencyModel(balances), chests(records), dispatcher(signals) {
  signals.AddListener<MilestoneProgressionNewRankSignal>(*this, [this](const auto& signal) {
    InvalidateCache();
    LogCaughtChests(signal.newRank);
  });
  // Any transaction may have granted chests, such as those of a new rank.
  signals.AddListener<InvalidateInventoryAndCurrenciesSignal>(*this, [this] { InvalidateCache(); });
  signals.AddListener<GameUserChangedSignal>(*this, [this] { Forget(); });
  System<AppEvents>().GotFocus.Listen(*this,
                                      [this] { InvalidateCache(); });  // the player may have been on another phone
  const auto logFailure = [](const auto& failure) { KvDebug::LogError(failure.what()); };
  counts.OnRequestFailure.Listen(*this, logFailure);
  slots.OnRequestFailure.Listen(*this, logFailure);
}

void GachaController::InvalidateCache() {
  counts.Invalidate();
  slots.Invalidate();
  OnUpdateGacha();
}

void GachaController::Forget() {
  counts.Clear();
  slots.Clear();
  InvalidateCache();
}

void GachaController::SwitchTo(bool offline) {
  isOffline = offline;
  Forget();
}

void GachaController::RequireOnline() const {
  if (isOffline) throw RequestFailureException(NetworkError("The chests are offline"));
}

// Null if the chest has no record. The log then says which operation has failed.
const GachaChestConfig* GachaController::GetGachaChestConfig(const std::string& id, const char* failure) const {
  const GachaChestConfig* chest = chests.FindConfig(id);
  if (!chest) KvDebug::LogError(failure + id);
  return chest;
}

// ---- Counted chests ------------------------------------------------------------------------------------------------

Task<GachaController::ChestCounts> GachaController::FetchCounts() {
  RequireOnline();
  const JsonDocument response = co_await api.Call(GetGachaChests);
  if (!response.Root().IsObject()) throw JsonError("[GachaController] Could not parse gacha chest list json");
  ChestCounts received;
  for (const auto [id, amount] : response.Root().Members()) received.emplace_back(id, amount.Int());
  co_return received;
}

// Returns no chests after a failure, so that nobody opens one that may be gone.
Task<GachaController::ChestCounts> GachaController::GetCounts() {
  try {
    co_return *co_await counts.GetFresh();
  } catch (const RequestFailureException&) {
    co_return ChestCounts();
  }
}

Task<int> GachaController::GetGachaTypeAmount(std::string type) {
  int total = 0;
  const ChestCounts owned = co_await GetCounts();
  for (const auto& [id, amount] : owned) {
    const GachaChestConfig* chest =
        GetGachaChestConfig(id, "[GachaController][GetGachaAmount] Could not found 'Gacha Chest Config' for id=");
    if (chest && chest->type == type) total += amount;
  }
  co_return total;
}

Task<int> GachaController::GetGachaAmount(std::string chestId) {
  const ChestCounts owned = co_await GetCounts();
  const auto count = std::ranges::find(owned, chestId, &ChestCounts::value_type::first);
  co_return count == owned.end() ? 0 : count->second;
}

Task<std::vector<std::string>> GachaController::GetGachaIds(std::string type) {
  std::vector<std::string> ids;
  for (const auto& [id, amount] : co_await GetCounts())
    if (const GachaChestConfig* chest = chests.FindConfig(id); chest && chest->type == type && amount > 0)
      ids.push_back(id);
  co_return ids;
}

Task<std::optional<GachaOpenResponse>> GachaController::OpenGachaChest(std::string type) {
  Subscription turn = co_await opening;
  const ChestCounts owned = co_await GetCounts();
  for (const auto& [id, amount] : owned) {
    const GachaChestConfig* chest =
        GetGachaChestConfig(id, "[GachaController][OpenGachaChest] Could not find 'Gacha Chest Config' for id=");
    if (chest && chest->type == type && amount > 0) co_return co_await OpenCounted(*chest, std::move(turn));
  }
  co_return std::nullopt;
}

Task<std::optional<GachaOpenResponse>> GachaController::OpenGachaById(std::string chestId) {
  const GachaChestConfig* chest =
      GetGachaChestConfig(chestId, "[GachaController][OpenGachaById] Could not found 'Gacha Chest Config' for id=");
  if (!chest) co_return std::nullopt;
  Subscription turn = co_await opening;
  if (co_await GetGachaAmount(chestId) < 1) {
    KvDebug::LogError("[GachaController][OpenGachaById] User does not have chests with id=" + chestId);
    co_return std::nullopt;
  }
  co_return co_await OpenCounted(*chest, std::move(turn));
}

Task<std::optional<GachaOpenResponse>> GachaController::OpenCounted(GachaChestConfig chest, Subscription turn) {
  const int stash = co_await GetGachaTypeAmount(chest.type);
  auto opened = co_await Open(chest, {.Call = OpenChest, .Id = chest.id}, std::move(turn));
  if (opened) LogGachaOpen(*opened, stash);
  co_return opened;
}

Task<> GachaController::LogCaughtChests(int rank) {
  const MilestoneConfig* milestone = GameServices::GetService<MilestoneRepository>().FindConfig(std::to_string(rank));
  if (!milestone) co_return;
  const auto caught = std::ranges::count(milestone->rewards, RewardTypes::GACHA, &RewardConfig::rewardType);
  for (int i = 0; i < caught; ++i) LogGachaCaught(co_await GetGachaTypeAmount("pawn"));
}

// ---- Chests in slots -----------------------------------------------------------------------------------------------

Task<GachaController::Slots> GachaController::FetchSlots() {
  RequireOnline();
  const JsonDocument response = co_await api.Call(GetTimers);
  co_return ReadSlots(response.Root());
}

GachaController::Slots GachaController::ReadSlots(JsonNode response) const {
  Slots received{.Progression = FromJson<GachaProgression>(response["gachaProgression"])};
  for (const JsonNode node : response["gachaTimers"].Items()) {
    const std::optional<GachaTimer> timer = ReadTimer(node);
    if (timer && !Find(received.Timers, timer->Id))
      received.Timers.push_back(*timer);
    else
      KvDebug::LogError("[GachaController] Left out the malformed timer with id=" + node["id"].Text());
  }
  return received;
}

std::optional<GachaTimer> GachaController::ReadTimer(JsonNode node) const {
  const auto state = EnumValue<GachaTimerState>(node["state"].Text());
  GachaTimer timer{.Id = node["id"].Text(), .ChestId = node["chest"].Text()};
  if (!state || timer.Id.empty() || !chests.FindConfig(timer.ChestId)) return std::nullopt;
  timer.State = *state;
  if (timer.State == GachaTimerState::LOCKED) return timer;
  const auto expiration = DateTime::Parse(node["expiration"].Text());
  if (!expiration) return std::nullopt;
  timer.Expiration = expiration->ToUtc();
  return timer;
}

Task<std::vector<GachaTimer>> GachaController::GetGachaTimers() {
  const auto known = co_await slots.Get();
  co_return known ? known->Timers : std::vector<GachaTimer>();
}

Task<std::optional<GachaTimer>> GachaController::GetGachaTimerById(std::string timerId) {
  const std::vector<GachaTimer> timers = co_await GetGachaTimers();
  const GachaTimer* timer = Find(timers, timerId);
  co_return timer ? std::optional(*timer) : std::nullopt;
}

Task<bool> GachaController::IsTimerOpening() {
  const std::vector<GachaTimer> timers = co_await GetGachaTimers();
  co_return std::ranges::count(timers, GachaTimerState::OPENING, &GachaTimer::State) > 0;
}

Task<bool> GachaController::IsSlotsFull() {
  const auto taken = std::ssize(co_await GetGachaTimers());
  co_return taken >= GameServices::GetService<GameConfigRepository>().GetConfig().GachaSlots;
}

Task<bool> GachaController::UnlockGachaTimerById(std::string timerId) {
  const std::vector<GachaTimer> timers = co_await GetGachaTimers();
  const GachaTimer* timer = Find(timers, timerId);
  if (!timer || timer->State != GachaTimerState::LOCKED) {
    KvDebug::LogError("[GachaController][UnlockGachaTimerById] User does not have chests with id=" + timerId +
                      " or they're not locked to be unlocked");
    co_return false;
  }
  const bool isUnlocked = co_await ChangeSlots(UnlockTimer, timerId);
  if (isUnlocked) LogGachaUnlocked(*timer, timers);
  co_return isUnlocked;
}

Task<std::optional<GachaOpenResponse>> GachaController::OpenGachaTimerById(std::string timerId, bool isPaying) {
  Subscription turn = co_await opening;
  const std::vector<GachaTimer> timers = co_await GetGachaTimers();
  const GachaTimer* timer = Find(timers, timerId);
  if (!timer || (!isPaying && !IsReady(*timer, Now()))) {
    KvDebug::LogError("[GachaController][OpenGachaTimerById] User does not have timers with id=" + timerId +
                      " or they're not expired yet");
    co_return std::nullopt;
  }
  const int price = PriceOf(*timer);
  auto opened = co_await Open(*chests.GetConfig(timer->ChestId),
                              {.Call = OpenTimer,
                               .CostsGems = isPaying,
                               .Source = isPaying ? ScreenAnalyticConstants::HurryOpenGacha : "",
                               .Body = isPaying ? PayingBody : FreeBody,
                               .Id = timerId},
                              std::move(turn));
  if (!opened) co_return std::nullopt;
  if (timer->State == GachaTimerState::LOCKED) LogGachaUnlocked(*timer, timers);
  LogGachaTimerOpen(*opened, *timer, price);
  co_return opened;
}

int GachaController::PriceOf(const GachaTimer& timer) const {
  return Gavelon::GetOpenPrice(timer, *chests.GetConfig(timer.ChestId), GemsPerMinute(), Now());
}

Task<int> GachaController::GetOpenPrice(std::string timerId) {
  const std::optional<GachaTimer> timer = co_await GetGachaTimerById(timerId);
  co_return timer ? PriceOf(*timer) : -1;
}

Task<bool> GachaController::CanAffordGachaTimerOpen(std::string timerId) {
  const int price = co_await GetOpenPrice(timerId);
  const auto balances = co_await currencyModel.Get();
  co_return balances && balances->HardCurrency >= price;
}

// ---- The pending chest ---------------------------------------------------------------------------------------------

Task<std::optional<GachaChestConfig>> GachaController::GetPendingChest() {
  const auto known = co_await slots.Get();
  if (!known || known->Progression.gachaChestPendingIndex == -1) co_return std::nullopt;
  const auto& [round, pending] = known->Progression;
  const bool isInRound = pending >= 0 && pending < std::ssize(round);
  const GachaChestConfig* chest = isInRound ? chests.GetConfig(round[static_cast<std::size_t>(pending)]) : nullptr;
  if (chest) co_return *chest;
  KvDebug::LogError(Format("[GachaController] There is no pending chest with index={0}", pending));
  co_return std::nullopt;
}

Task<std::optional<GachaOpenResponse>> GachaController::OpenPendingGachaChest() {
  Subscription turn = co_await opening;
  const std::optional<GachaChestConfig> chest = co_await GetPendingChest();
  if (!chest) {
    KvDebug::LogError("[GachaController][OpenPendingGachaChest] Invalid pending gacha.");
    co_return std::nullopt;
  }
  auto opened = co_await Open(
      *chest, {.Call = OpenPending, .CostsGems = true, .Source = ScreenAnalyticConstants::PendingOpenGacha},
      std::move(turn));
  if (opened) LogGachaOpen(*opened);
  co_return opened;
}

Task<bool> GachaController::DiscardPendingGachaChest() {
  // A payment for it has failed, because it is still there. Repeated later, it would pay for the next one.
  if (slots.IsFresh())
    if (const auto chest = co_await GetPendingChest())
      if (const auto payment = EarnedClaims::Find(OpenPending.Path, chest->id)) EarnedClaims::Settle(*payment);
  co_return co_await ChangeSlots(DiscardPending, "");
}

// ---- Requests that change the chests -------------------------------------------------------------------------------

Task<bool> GachaController::ChangeSlots(GameCall<> call, std::string timerId) {
  const LogicalTime sentAt = LogicalTime::Now();
  try {
    RequireOnline();
    Receive(co_await api.Call(call, "{}", timerId), sentAt);
    co_return true;
  } catch (const RequestFailureException& failure) {
    KvDebug::LogError(failure.what());
  }
  InvalidateCache();  // the server may have processed the request all the same
  co_return false;
}

// Only the response says what was in the chest. So its claim stays until the player has seen that, also over a kill.
Task<std::optional<GachaOpenResponse>> GachaController::Open(GachaChestConfig chest, Opening how, Subscription turn) {
  const std::string path = Format(how.Call.Path, PercentEncode(how.Id));
  std::optional<EarnedClaim> claim = EarnedClaims::Find(path, chest.id);  // of an earlier tap
  if (claim && (claim->Body != how.Body || !api.CanRepeat())) {
    EarnedClaims::Settle(*claim);
    claim.reset();
  }
  if (!claim) claim = EarnedClaims::Note(path, how.Body, chest.id, how.CostsGems);
  const auto sending = Send(*claim, how.Call.Attempts, how.Source);
  Patience patience(LongestTurn);
  co_await patience.Await(sending);
  turn.Cancel();
  co_return co_await sending;
}

Task<std::optional<GachaOpenResponse>> GachaController::OpenAgain(EarnedClaim claim) {
  if (co_await WouldPay(claim)) co_return std::nullopt;
  if (api.CanRepeat() && chests.FindConfig(claim.Chest)) co_return co_await Send(claim);
  EarnedClaims::Settle(claim);
  co_return std::nullopt;
}

// The payment has not arrived when its chest is still there, and by now the player may have decided against it. Another
// chest in its place would be paid for. So the slots have to be known as they are at this moment.
Task<bool> GachaController::WouldPay(EarnedClaim claim) {
  if (!claim.CostsGems) co_return false;
  slots.Invalidate();
  const auto known = co_await slots.Get();
  if (!slots.IsFresh()) co_return true;
  if (claim.Path == OpenPending.Path) co_return known->Progression.gachaChestPendingIndex != -1;
  co_return std::ranges::any_of(known->Timers, [&](const GachaTimer& timer) {
    return claim.Path == Format(OpenTimer.Path, PercentEncode(timer.Id));
  });
}

Task<std::optional<GachaOpenResponse>> GachaController::Send(EarnedClaim claim, int attempts, std::string source) {
  const GachaChestConfig chest = *chests.FindConfig(claim.Chest);
  try {
    const JsonDocument response = co_await Request(claim, attempts, source);
    Receive(response, claim.NotedAt);
    InvalidateGoods();
    co_return GachaOpenResponse{FromJson<GachaChestRewardsResponse>(response.Root()), chest, claim};
  } catch (const RequestFailureException& failure) {
    if (failure.IsRefusal()) EarnedClaims::Settle(claim);
    const bool isPoor = failure.HasErrorCode(ServerError::NotEnoughCurrency);
    KvDebug::LogError(isPoor ? "Not enough hardcurrency." : failure.what());
  } catch (const JsonError& error) {
    EarnedClaims::Settle(claim);
    KvDebug::LogError(
        Format("[GachaController] The opening of {0} has an unreadable response: {1}", chest.id, error.what()));
  }
  // The chest may have been opened all the same.
  dispatcher.Dispatch<InvalidateInventoryAndCurrenciesSignal>();
  InvalidateGoods();
  co_return std::nullopt;
}

// When the response got lost, the same request follows as soon as the server can be reached again. A chest that the
// player has discarded meanwhile has no claim any more.
Task<JsonDocument> GachaController::Request(EarnedClaim claim, int attempts, std::string source) {
  const GameCall<> call = {.Method = "POST", .Path = claim.Path, .Attempts = attempts};
  auto response = co_await api.Transact(source, call, claim);
  if (!response && response.error().MayBeProcessed()) {
    co_await currencyModel.Get();  // doesn't throw: its failure says nothing about the chest
    GameApiClient::RequireSameUser(claim.GameUserId);
    const auto noted = EarnedClaims::Find(claim.Path, claim.Chest);
    if (api.CanRepeat() && noted && noted->Key == claim.Key) response = co_await api.Transact(source, call, claim);
  }
  if (!response) throw response.error();
  co_return *response;
}

// A response with timers has all slots.
void GachaController::Receive(const JsonDocument& response, LogicalTime sentAt) {
  if (!response["gachaTimers"]) return InvalidateCache();
  slots.Put(ReadSlots(response.Root()), sentAt);
  OnUpdateGacha();
}

// Chests give items and characters, and the response has only the new balances.
void GachaController::InvalidateGoods() {
  dispatcher.Dispatch<InvalidateInventoryItems>();
  GameServices::GetService<CharacterModel>().InvalidateCachedCharacterList();
}

// ---- The introduction ----------------------------------------------------------------------------------------------

bool GachaController::HasSeenGachaIntro() const {
  return KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::HAS_SHOWN_GACHA_INTRO, false);
}

void GachaController::MarkGachaIntroSeen() { KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_GACHA_INTRO, true); }

}  // namespace Gavelon
