#include "game/auction/results/CachedRoom.h"

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "game/auction/results/ResultsRules.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/items/IInventoryModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

std::vector<int> CachedRoom::WonLots() const {
  std::vector<int> won;
  for (int lot = static_cast<int>(lotOwners.size()) - 1; lot >= 0; --lot)
    if (lotOwners[lot] && lotOwners[lot]->PlayerId == localPlayerData.PlayerId) won.push_back(lot);
  return won;
}

static std::vector<std::optional<PlayerData>> GetLotOwners(const IAuctionRoom& room) {
  std::vector<std::optional<PlayerData>> owners;
  for (int lot = 0; lot < room.GetLotCount(); ++lot) owners.push_back(room.GetLotOwner(lot));
  return owners;
}

CachedRoom CacheRoomData(const IAuctionRoom& room) {
  const PlayerData player = room.GetLocalPlayerData();
  return {.localPlayerData = player,
          .localPlayerTrophiesAmount = room.GetPlayerTrophies(player.PlayerId),
          .didLocalPlayerRankedUp = room.RankedUp(),
          .newLocalPlayerRank = room.GetNewRank(),
          .lotOwners = GetLotOwners(room)};
}

void PersistLastAuctionData(const IAuctionRoom& room) {
  KvPlayerPrefs::Set(PlayerPrefsConstants::LAST_ROOM_ID, room.GetRoomId());
  if (const auto result = EventResultOf(room)) StoreEventResult(*result);
}

Task<> UpdatePlayerProgression(Ref<Owner>, CachedRoom cachedRoom) {
  auto& progression = GameServices::GetService<MilestoneProgressionModel>();
  const int previousRank = co_await progression.GetCurrentRank();  // the cached balances are from before the match
  const auto milestones = co_await progression.GetMilestones();
  if (previousRank < std::ssize(*milestones) - 1) progression.AddTrophiesEarned(cachedRoom.localPlayerTrophiesAmount);
  if (cachedRoom.didLocalPlayerRankedUp) progression.SetNewRank(cachedRoom.newLocalPlayerRank);
  auto& signals = GameServices::GetService<SignalDispatcher>();
  if (!cachedRoom.WonLots().empty()) signals.Dispatch<InvalidateInventoryItems>();
  signals.Dispatch<InvalidateInventoryAndCurrenciesSignal>();
}

}  // namespace Gavelon
