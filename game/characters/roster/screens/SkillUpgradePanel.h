#pragma once

#include "engine/ui/Widgets.h"
#include "game/characters/roster/SkillConfig.h"

namespace Gavelon {

inline constexpr float SkillRowHeight = 124;

// What a skill does at a character's level, and by how much the next level raises its chance: "15% → 18%".
void AddSkillUpgradePanel(WidgetParent column, const SkillConfig& skill, int currentLevel);

}  // namespace Gavelon
