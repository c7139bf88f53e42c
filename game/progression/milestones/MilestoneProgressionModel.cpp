#include "game/progression/milestones/MilestoneProgressionModel.h"

#include "engine/data/Text.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "game/characters/avatars/AvatarModel.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "game/progression/milestones/MilestoneUnlockDao.h"

namespace Gavelon {

static constexpr char EARNED_TROPHIES_KEY[] = "trophiesEarned";
static constexpr char KnownTrophiesKey[] = "trophiesKnown";  // stored while a match or a sale is under way
static constexpr char LOGGED_ANALYTICS_KEY[] = "newRankAnalyticsLogged";

MilestoneProgressionModel::MilestoneProgressionModel(CurrencyModel& balances, const MilestoneRepository& records,
                                                     SignalDispatcher& signals, SQLDatabase& clientDatabase)
    : currencyModel(balances), milestoneRepository(records), signalDispatcher(signals), database(clientDatabase) {
  balances.OnInvalidateCache.Listen(*this, [this] { cachedMilestones = nullptr; });
  balances.OnUpdateCache.Listen(*this, [this] { OnUpdateCurrencies(); });
  signals.AddListener<GameUserChangedSignal>(*this, [this] {
    ConsumeTrophies();
    KvPlayerPrefs::DeleteValue(KnownTrophiesKey);
    KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::HAS_NEW_AVATAR_ITEM);
    KvPlayerPrefs::DeleteValue(PlayerPrefsConstants::LAST_SHOWN_CITY_UNLOCK);
    for (const auto& shown : database.GetTable<MilestoneUnlockDao>()) database.DeleteData(shown);
  });
}

Task<int> MilestoneProgressionModel::GetCurrentRank() { co_return (co_await currencyModel.Require())->Rank; }
Task<int> MilestoneProgressionModel::GetCurrentTrophies() { co_return (co_await currencyModel.Require())->Trophies; }

Task<std::shared_ptr<const Milestones>> MilestoneProgressionModel::GetMilestones() {
  Update(*co_await currencyModel.Require());
  co_return cachedMilestones;
}

Task<std::optional<Milestone>> MilestoneProgressionModel::GetCurrentMilestone() {
  co_return CurrentMilestone(*co_await GetMilestones());
}

Task<> MilestoneProgressionModel::OnUpdateCurrencies() {
  if (const auto balances = co_await currencyModel.Get()) Update(*balances);
}

void MilestoneProgressionModel::Update(const CurrencyAmounts& balances) {
  const std::pair rankAndTrophies(balances.Rank, balances.Trophies);
  const bool isCached = cachedMilestones && !cachedMilestones->empty();  // balances arrive before the configuration
  if (isCached && rankAndTrophies == cachedRankAndTrophies) return;
  cachedMilestones = std::make_shared<const Milestones>(BuildMilestones(milestoneRepository, balances));
  cachedRankAndTrophies = rankAndTrophies;
  IndexUnlocks(*cachedMilestones);
}

void MilestoneProgressionModel::IndexUnlocks(const Milestones& milestones) {
  unlocks.clear();
  unlockLevel.clear();
  for (const Milestone& milestone : milestones) {
    for (const std::string& id : milestone.Config->unlocks) {
      if (!unlockLevel.try_emplace(id, milestone.Config->rank + 1).second)
        KvDebug::LogError(Format("Trying to add unlock level for id {0} more than once", id));
      else if (milestone.Unlocked)
        unlocks.insert(id);
    }
  }
}

bool MilestoneProgressionModel::IsUnlocked(std::string_view id) const { return unlocks.contains(ToLower(id)); }

int MilestoneProgressionModel::GetLevelUnlock(std::string_view id) const {
  const auto found = unlockLevel.find(ToLower(id));
  return found == unlockLevel.end() ? 0 : found->second;
}

bool MilestoneProgressionModel::GetHasShownUnlock(std::string_view id) {
  if (const auto row = database.GetObjectOrDefault<MilestoneUnlockDao>("Id", ToLower(id))) return row->HasShown;
  database.InsertData(MilestoneUnlockDao{ToLower(id), false});
  return false;
}

void MilestoneProgressionModel::SetHasShownUnlock(std::string_view id) {
  database.InsertData(MilestoneUnlockDao{ToLower(id), true});
}

void MilestoneProgressionModel::SetTrophiesEarned(int playerTrophies) {
  KvPlayerPrefs::Set(EARNED_TROPHIES_KEY, playerTrophies);
}

void MilestoneProgressionModel::AddTrophiesEarned(int trophies) {
  SetTrophiesEarned(GetNewTrophies() + trophies);
  KvPlayerPrefs::DeleteValue(KnownTrophiesKey);
}

bool MilestoneProgressionModel::HasNewTrophies() const { return KvPlayerPrefs::HasKey(EARNED_TROPHIES_KEY); }
int MilestoneProgressionModel::GetNewTrophies() const { return KvPlayerPrefs::GetOrDefault(EARNED_TROPHIES_KEY, 0); }
void MilestoneProgressionModel::ConsumeTrophies() { KvPlayerPrefs::DeleteValue(EARNED_TROPHIES_KEY); }

void MilestoneProgressionModel::ConsumeTrophies(int trophiesToConsume) {
  const int remaining = GetNewTrophies() - trophiesToConsume;
  remaining > 0 ? SetTrophiesEarned(remaining) : ConsumeTrophies();
}

void MilestoneProgressionModel::ExpectTrophies() {
  const auto balances = currencyModel.FreshOrNull();
  if (balances && !KvPlayerPrefs::HasKey(KnownTrophiesKey)) KvPlayerPrefs::Set(KnownTrophiesKey, balances->Trophies);
}

Task<> MilestoneProgressionModel::AddMissedTrophies() {
  if (!KvPlayerPrefs::HasKey(KnownTrophiesKey)) co_return;
  const auto balances = co_await currencyModel.GetFresh();
  const int missed = balances->Trophies - KvPlayerPrefs::GetOrDefault(KnownTrophiesKey, balances->Trophies);
  KvPlayerPrefs::DeleteValue(KnownTrophiesKey);
  if (missed <= 0) co_return;
  AddTrophiesEarned(missed);
  if (GetNewRanks(balances->Trophies, missed, balances->Rank) > 0) SetNewRank(balances->Rank);
}

Task<TrophyGain> MilestoneProgressionModel::GetPendingGain() {
  const auto balances = co_await currencyModel.GetFresh();
  co_return TrophyGain{GetNewTrophies(), balances->Rank, balances->Trophies};
}

Task<int> MilestoneProgressionModel::GetNewRanks() {
  const auto balances = co_await currencyModel.Require();
  co_return GetNewRanks(balances->Trophies, GetNewTrophies(), balances->Rank);
}

Task<bool> MilestoneProgressionModel::HasNewRank() { co_return co_await GetNewRanks() > 0; }

int MilestoneProgressionModel::GetNewRanks(int totalTrophies, int newTrophies, int currentRank) const {
  return CountNewRanks(milestoneRepository, totalTrophies, newTrophies, currentRank);
}

Task<bool> MilestoneProgressionModel::HasAlreadyReachedMaxRank() {
  const auto milestones = co_await GetMilestones();
  co_return !milestones->empty() && milestones->back().CollectedTrophies >= GetNewTrophies();
}

void MilestoneProgressionModel::SetNewRank(int rank) {
  KvPlayerPrefs::Set(LOGGED_ANALYTICS_KEY, false);
  signalDispatcher.Dispatch(MilestoneProgressionNewRankSignal{rank});
  if (const MilestoneConfig* milestone = milestoneRepository.GetConfig(std::to_string(rank)))
    AnnounceUnlocks(*milestone);
  if (AvatarModel::HasUnlockedAvatarNewItem(rank)) KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_NEW_AVATAR_ITEM, true);
}

void MilestoneProgressionModel::AnnounceUnlocks(const MilestoneConfig& milestone) {
  for (const std::string& id : milestone.unlocks) {
    if (!unlocks.insert(id).second) continue;
    KvDebug::LogInfo("[MilestoneProgressionModel] Add and dispatch unlockId=" + id);
    signalDispatcher.Dispatch(MilestoneUnlockedSignal{id});
  }
}

bool MilestoneProgressionModel::HasLoggedMilestoneAnalytics() const {
  return KvPlayerPrefs::GetOrDefault(LOGGED_ANALYTICS_KEY, false);
}

void MilestoneProgressionModel::ConsumeLogMilestoneAnalytics() { KvPlayerPrefs::Set(LOGGED_ANALYTICS_KEY, true); }

}  // namespace Gavelon
