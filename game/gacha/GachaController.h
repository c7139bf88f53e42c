#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/gacha/GachaRecords.h"

namespace Gavelon {

// The player's chests. Those of type "timed" wait in slots; one that was won while all slots were taken is pending. The
// others are only counted, and are opened at once.
//
//   if (const auto opened = co_await chests.OpenGachaById("storesmall")) co_await RevealChest(*opened);
//
// - An operation that fails is logged and gives nothing, so a screen just stays as it is.
// - Openings are tasks of this service. The balances are up to date when they end.
class GachaController : public Owner {
 public:
  Event<> OnUpdateGacha;  // the chests may have changed

  // Counted chests
  Task<int> GetGachaTypeAmount(std::string type);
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
  Task<int> GetOpenPrice(std::string timerId);  // in gems, at this moment; -1 for an unknown timer
  Task<bool> CanAffordGachaTimerOpen(std::string timerId);

  // The pending chest
  Task<std::optional<GachaChestConfig>> GetPendingChest();
  Task<std::optional<GachaOpenResponse>> OpenPendingGachaChest();
  Task<bool> DiscardPendingGachaChest();

  // Call it when the server has granted chests in another way: by a match, an offer or a rank.
  void InvalidateCache();

  bool HasSeenGachaIntro() const;
  void MarkGachaIntroSeen();
};

}  // namespace Gavelon
