#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/Cached.h"
#include "game/core/api/GameApiClient.h"
#include "game/progression/gacha/GachaRecords.h"

namespace Gavelon {

class CurrencyModel;

// The player's chests. Those of type "timed" are won in matches, and wait in the slots of the lobby's row; one that was
// won while all slots were taken is pending. The others are bought or earned with a level. They are only counted, and
// are opened on the spot, or else when the lobby opens next.
//
//   if (const auto opened = co_await chests.OpenGachaById("storesmall")) co_await RevealChest(*opened);
//
// - An operation that fails is logged and gives nothing, so a screen just stays as it is. If the slots can't be read,
//   they are as last known.
// - Openings are tasks of this service. The balances are up to date when they end. They take turns; a silent
//   server holds up the next one for ten seconds at most.
// - The server draws the rewards: see localservices/chests/. RevealChest shows them, and nothing depends on it.
class GachaController : public Owner {
 public:
  GachaController(GameApiClient& client, CurrencyModel& balances, const GachaRepository& records,
                  SignalDispatcher& signals);

  Event<> OnUpdateGacha;  // the chests have changed, or may have: read them again

  // Counted chests
  Task<int> GetGachaTypeAmount(std::string type);
  Task<int> GetGachaAmount(std::string chestId);
  Task<std::vector<std::string>> GetGachaIds(std::string type);  // of the player's chests
  Task<std::optional<GachaOpenResponse>> OpenGachaChest(std::string type);
  Task<std::optional<GachaOpenResponse>> OpenGachaById(std::string chestId);

  // Chests in slots
  Task<std::vector<GachaTimer>> GetGachaTimers();  // in the order of the slots
  Task<std::optional<GachaTimer>> GetGachaTimerById(std::string timerId);
  Task<bool> IsTimerOpening();  // whether any chest is being unlocked, or is ready
  Task<bool> IsSlotsFull();
  Task<bool> UnlockGachaTimerById(std::string timerId);
  // Free when the chest is ready, and otherwise only for a payment of GetOpenPrice.
  Task<std::optional<GachaOpenResponse>> OpenGachaTimerById(std::string timerId, bool isPaying);
  int PriceOf(const GachaTimer& timer) const;   // in gems, at this moment
  Task<int> GetOpenPrice(std::string timerId);  // the same; -1 for an unknown timer
  Task<bool> CanAffordGachaTimerOpen(std::string timerId);

  // The pending chest
  Task<std::optional<GachaChestConfig>> GetPendingChest();
  Task<std::optional<GachaOpenResponse>> OpenPendingGachaChest();
  Task<bool> DiscardPendingGachaChest();

  // For a chest's claim that is still noted: the game was killed, or the screen closed, before the player has seen what
  // was inside. Never pays for a chest: a payment that hasn't arrived is left to the player.
  Task<std::optional<GachaOpenResponse>> OpenAgain(EarnedClaim claim);

  // Call it when the server has granted chests in another way: by a match, an offer or a rank.
  void InvalidateCache();

  bool HasSeenGachaIntro() const;
  void MarkGachaIntroSeen();

  // Offline, every operation fails as without a network.
  void SwitchToOfflineModel() { SwitchTo(true); }
  void SwitchToOnlineModel() { SwitchTo(false); }

 private:
  using ChestCounts = std::vector<std::pair<std::string, int>>;  // by chest id
  struct Slots {
    std::vector<GachaTimer> Timers;
    GachaProgression Progression;
  };
  struct Opening;

  Task<ChestCounts> FetchCounts();
  Task<ChestCounts> GetCounts();
  Task<Slots> FetchSlots();
  Task<> LogCaughtChests(int rank);
  Slots ReadSlots(JsonNode response) const;
  std::optional<GachaTimer> ReadTimer(JsonNode node) const;
  const GachaChestConfig* GetGachaChestConfig(const std::string& id, const char* failure) const;

  Task<bool> ChangeSlots(GameCall<> call, std::string timerId);
  Task<std::optional<GachaOpenResponse>> OpenCounted(GachaChestConfig chest, Subscription turn);
  Task<std::optional<GachaOpenResponse>> Open(GachaChestConfig chest, Opening how, Subscription turn);
  Task<bool> WouldPay(EarnedClaim claim);
  Task<std::optional<GachaOpenResponse>> Send(EarnedClaim claim, int attempts = 1, std::string source = {});
  Task<JsonDocument> Request(EarnedClaim claim, int attempts, std::string source);
  void Receive(const JsonDocument& response, LogicalTime sentAt);
  void InvalidateGoods();
  void Forget();
  void SwitchTo(bool offline);
  void RequireOnline() const;

  GameApiClient& api;
  CurrencyModel& currencyModel;
  const GachaRepository& chests;
  SignalDispatcher& dispatcher;
  bool isOffline = false;
  Lock opening;  // with a look at which chests are left: two screens may want to open the same one
  // Each read has one attempt: a screen shows what is known, and asks again when it opens.
  Cached<ChestCounts> counts{[this] { return FetchCounts(); }, 1};
  Cached<Slots> slots{[this] { return FetchSlots(); }, 1};
};

}  // namespace Gavelon
