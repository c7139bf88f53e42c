#include "game/characters/avatars/AvatarAnalytics.h"

#include <cmath>

#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "framework/core/analytics/KvAnalytics.h"

namespace Gavelon {

static std::string Describe(const AvatarAnalyticsInfo& slot) {
  const auto channel = [](float value) { return static_cast<int>(std::lround(value * 255)); };
  return Format("[{0},{1},{2},{3},{4},{5},{6}]", slot.ItemIdSelected, slot.PriceType, slot.HasItemChanged,
                channel(slot.Color.r), channel(slot.Color.g), channel(slot.Color.b), slot.HasColorChanged);
}

void LogAvatarCustomization(const std::map<AvatarSlotCategory, AvatarAnalyticsInfo>& slots) {
  IAnalytics::Parameters parameters;
  for (const auto& [category, slot] : slots)
    parameters.emplace_back(ToLower(EnumName(category)) + "_selected", Describe(slot));
  KvAnalytics::Instance().SendEvent("avatar_customization", parameters);
}

}  // namespace Gavelon
