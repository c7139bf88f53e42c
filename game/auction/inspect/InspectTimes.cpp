#include "game/auction/inspect/InspectTimes.h"

#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"
#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

BOOST_DESCRIBE_STRUCT(ItemInspectTime, (), (Id, AuctionInspectTimeSeconds))

static std::vector<ItemInspectTime> ReadRemoteTimes(std::string_view json) {
  if (json.empty()) return {};
  try {
    return FromJson<std::vector<ItemInspectTime>>(json);
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("InspectRemoteConfig is ignored: {0}", error.what()), "InspectTimes", SourceTypes::Game);
    return {};
  }
}

InspectTimes::InspectTimes(const RarityRepository& rarities, std::string_view remoteConfig) {
  for (const RarityConfig& rarity : rarities.GetAllConfigs())
    inspectTimeConfigs[rarity.id] = rarity.auctionInspectTimeSeconds;
  inspectTimeConfigs[HardcodedContent::JunkCategory] = 0;
  for (const ItemInspectTime& time : ReadRemoteTimes(remoteConfig))
    inspectTimeConfigs[time.Id] = time.AuctionInspectTimeSeconds;
}

float InspectTimes::GetItemInspectTime(const ItemConfig& item) const {
  for (const std::string* key : {&item.Id, &item.Category, &item.Rarity})
    if (const auto found = inspectTimeConfigs.find(*key); found != inspectTimeConfigs.end()) return found->second;
  return 0;
}

}  // namespace Gavelon
