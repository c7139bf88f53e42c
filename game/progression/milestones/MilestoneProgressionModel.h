#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/progression/milestones/MilestoneRules.h"
#include "game/progression/milestones/TrophySteps.h"

namespace KvKit {
class SQLDatabase;
}

namespace Gavelon {

class CurrencyModel;

// The player's level, the way to the next one, and the features that are open. The server decides rank and trophies;
// this model joins them with the milestones of the configuration.
//
//   if (milestones.IsUnlocked(UnlockId::Pawnshop)) OpenPawnShop();
//   if (const auto current = co_await milestones.GetCurrentMilestone()) ShowLevel(current->Config->rank + 1);
//
// Rules:
// - A rank counts from 0; the level that screens show is one more.
// - Feature ids may have any letter case.
// - Every task throws as CurrencyModel::Require() does, unless its comment says otherwise.
class MilestoneProgressionModel : public Owner {
 public:
  MilestoneProgressionModel(CurrencyModel& balances, const MilestoneRepository& records, SignalDispatcher& signals,
                            SQLDatabase& clientDatabase);

  Task<int> GetCurrentRank();
  Task<int> GetCurrentTrophies();
  Task<std::shared_ptr<const Milestones>> GetMilestones();
  Task<std::optional<Milestone>> GetCurrentMilestone();
  // Null while the balances are stale.
  const std::shared_ptr<const Milestones>& CachedMilestones() const { return cachedMilestones; }

  // All go by the last list that was built. The loading sequence builds the first.
  bool IsUnlocked(std::string_view id) const;
  bool IsLocked(std::string_view id) const { return GetLevelUnlock(id) != 0 && !IsUnlocked(id); }
  int GetLevelUnlock(std::string_view id) const;  // a level, not a rank; 0 when no milestone lists the feature

  // Whether the player has seen the feature's unlock animation on this device.
  bool GetHasShownUnlock(std::string_view id);
  void SetHasShownUnlock(std::string_view id);

  // Pending trophies: the server has counted them, and the lobby has yet to animate them. They outlast a restart.
  void SetTrophiesEarned(int playerTrophies);  // replaces those that are pending
  void AddTrophiesEarned(int trophies);
  bool HasNewTrophies() const;
  int GetNewTrophies() const;
  void ConsumeTrophies(int trophiesToConsume);
  void ConsumeTrophies();

  // Call this before a match or a sale. If the device never learns what that has earned, because the game was killed or
  // the connection was lost, the next loading sequence finds it in the balances.
  void ExpectTrophies();
  Task<> AddMissedTrophies();

  // The pending trophies with the totals that include them. Throws as CurrencyModel::GetFresh() does, because the last
  // known balances may be from before the gain.
  Task<TrophyGain> GetPendingGain();
  // The ranks that the pending trophies have brought.
  Task<int> GetNewRanks();
  Task<bool> HasNewRank();
  int GetNewRanks(int totalTrophies, int newTrophies, int currentRank) const;
  // Whether the player had the last rank even without the pending trophies.
  Task<bool> HasAlreadyReachedMaxRank();

  // Announces a rank that the server has reported, and the features of that rank (MilestoneSignals.h).
  void SetNewRank(int rank);
  bool HasLoggedMilestoneAnalytics() const;
  void ConsumeLogMilestoneAnalytics();

 private:
  Task<> OnUpdateCurrencies();
  void Update(const CurrencyAmounts& balances);
  void IndexUnlocks(const Milestones& milestones);
  void AnnounceUnlocks(const MilestoneConfig& milestone);

  CurrencyModel& currencyModel;
  const MilestoneRepository& milestoneRepository;
  SignalDispatcher& signalDispatcher;
  SQLDatabase& database;
  std::set<std::string> unlocks;
  std::map<std::string, int> unlockLevel;
  std::shared_ptr<const Milestones> cachedMilestones;
  std::pair<int, int> cachedRankAndTrophies;
};

}  // namespace Gavelon
