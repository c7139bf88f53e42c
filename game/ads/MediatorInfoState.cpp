#include "game/ads/MediatorInfoState.h"

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/persistence/KvObjectSerializer.h"

namespace Gavelon {

namespace {

struct MediatorInfoStateSerialized {
  std::string AdType;
  std::string AdLocation;
  int AdsInLifetime = 0;
  std::vector<DateTime> Timestamps;
};
BOOST_DESCRIBE_STRUCT(MediatorInfoStateSerialized, (), (AdType, AdLocation, AdsInLifetime, Timestamps))

using StoredCounts = std::vector<MediatorInfoStateSerialized>;

}  // namespace

MediatorInfoState::MediatorInfoState(std::size_t timestampCountCap, ISession& sessionManager)
    : capCount(timestampCountCap) {
  Load();
  sessionManager.SessionStart.Listen(*this, [this] { StartSession(); });
}

int MediatorInfoState::GetAdsCountInSession(AdTypes adType, std::optional<std::string_view> location) const {
  return Count(&MediatorInfoStateByLocation::adsInSession, adType, location);
}

int MediatorInfoState::GetAdsCountInLifetime(AdTypes adType, std::optional<std::string_view> location) const {
  return Count(&MediatorInfoStateByLocation::adsInLifetime, adType, location);
}

int MediatorInfoState::Count(int MediatorInfoStateByLocation::* counter, AdTypes adType,
                             std::optional<std::string_view> location) const {
  if (!infoStateByType.contains(adType)) return 0;
  int count = 0;
  for (const auto& [placement, state] : infoStateByType.at(adType))
    if (!location || placement == *location) count += state.*counter;
  return count;
}

void MediatorInfoState::UpdateAdShowInfo(AdTypes adType, std::string_view adLocation) {
  auto& state = infoStateByType[adType][adLocation];
  ++state.adsInSession;
  ++state.adsInLifetime;
  AddTimestamp(state, System<Clock>().UtcNow());
  Save();
}

void MediatorInfoState::AddTimestamp(MediatorInfoStateByLocation& state, DateTime time) const {
  auto& times = state.LastSeenAdsLifetime;
  times.push_back(time);
  if (times.size() > capCount) times.erase(times.begin());
}

void MediatorInfoState::StartSession() {
  for (auto& [adType, placements] : infoStateByType)
    for (auto& [placement, state] : placements) state.adsInSession = 0;
}

void MediatorInfoState::Load() {
  for (const auto& stored : KvObjectSerializer::LoadOrDefault<StoredCounts>(StorageKey)) {
    const auto adType = EnumValue<AdTypes>(stored.AdType);
    if (!adType) continue;
    auto& state = infoStateByType[*adType][stored.AdLocation];
    state.adsInLifetime = stored.AdsInLifetime;
    for (const DateTime time : stored.Timestamps) AddTimestamp(state, time);
  }
}

void MediatorInfoState::Save() const {
  StoredCounts stored;
  for (const auto& [adType, placements] : infoStateByType)
    for (const auto& [placement, state] : placements)
      stored.push_back({std::string(EnumName(adType)), placement, state.adsInLifetime, state.LastSeenAdsLifetime});
  KvObjectSerializer::SerializeAndSave(StorageKey, stored);
}

}  // namespace Gavelon
