#include "game/progression/milestones/screens/LevelWidgets.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"
#include "game/core/constants/ContentConstants.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {

LevelStar& AddLevelStar(WidgetParent parent, float size) {
  LevelStar& star = AddWidget<LevelStar>(parent, "LevelStar").Sized(size, size);
  star.SetPicture(System<Assets>().ReadPicture("Milestones/star"));
  star.number = AddOutlinedText(star, "Level", "", size * 0.36f)
                    .At(Anchor::Center, {0, -size * 0.035f})
                    .Sized(size * 0.66f, size * 0.52f);
  star.number->Style.outlineColor = Theme::Brick.Edge;
  star.number->Style.wraps = false;
  return star;
}

std::string CityBadgeOf(const std::string& cityId) {
  const RewardLook look = LookOf({cityId, RewardTypes::CITY});
  if (look.IsShown() && System<Assets>().HasPicture(look.Picture)) return look.Picture;
  KvDebug::LogError("Failed to load city badge! " + cityId + " ");
  return "";
}

}  // namespace Gavelon
