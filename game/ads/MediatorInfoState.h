#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/data/DateTime.h"
#include "engine/data/OrderedMap.h"
#include "framework/core/app/ISession.h"
#include "game/ads/AdTypes.h"

namespace Gavelon {

// Counts the ads that were shown, by kind and placement: in this session, and since the installation. The lifetime
// counts and the times of the last shows are stored; stored counts that can't be read start again at 0.
class MediatorInfoState final : public Owner {
 public:
  static constexpr char StorageKey[] = "_MediatorInfoState";

  MediatorInfoState(std::size_t timestampCountCap, ISession& sessionManager);

  // Without a location: the sum over all placements.
  int GetAdsCountInSession(AdTypes adType, std::optional<std::string_view> location = {}) const;
  int GetAdsCountInLifetime(AdTypes adType, std::optional<std::string_view> location = {}) const;

  // Counts one show, and saves.
  void UpdateAdShowInfo(AdTypes adType, std::string_view adLocation);

 private:
  struct MediatorInfoStateByLocation {
    int adsInSession = 0;
    int adsInLifetime = 0;
    std::vector<DateTime> LastSeenAdsLifetime;  // the oldest first
  };

  int Count(int MediatorInfoStateByLocation::* counter, AdTypes adType, std::optional<std::string_view> location) const;
  void AddTimestamp(MediatorInfoStateByLocation& state, DateTime time) const;
  void StartSession();
  void Load();
  void Save() const;

  std::size_t capCount;
  std::map<AdTypes, OrderedMap<MediatorInfoStateByLocation>> infoStateByType;
};

}  // namespace Gavelon
