#include "game/characters/roster/screens/SkillUpgradePanel.h"

#include <algorithm>

#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "framework/services/localization/Localize.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float IconSize = 96, ChanceWidth = 220;

// At least two digits: "05".
std::string PercentAt(const SkillConfig& skill, int level) {
  const SkillLevelProgression* progression = skill.GetLevelProgression(level);
  return Format("{0:00}", progression ? progression->Probability * 100 : 0);
}

// Nothing when the next level brings no better chance.
void AddUpgrade(Box& row, const std::string& current, const std::string& next) {
  if (current == next) return;
  Widget& upgrade = AddWidget<Widget>(row, "Upgrade").At(Anchor::Right, {-Tight, 0}).Sized(ChanceWidth, SkillRowHeight);
  AddText(upgrade, "Title", Localized("RareItemHighlight"), Small, Faded).Across(Anchor::Top, 44, 0, -20);
  const auto addValue = [&](const char* name, const std::string& percent, Vector2 side, Color color) {
    Label& value = AddText(upgrade, name, percent + "%", Body, color).At(side, {0, -18}).Sized(92, 60);
    value.Style.weight = FontWeight::Bold;
    value.Style.wraps = false;
  };
  addValue("Current", current, Anchor::Left, Ink);
  AddImage(upgrade, "Arrow", "Roster/arrow").At(Anchor::Center, {0, -18}).Sized(32, 32);
  addValue("Next", next, Anchor::Right, Good);
}

}  // namespace

void AddSkillUpgradePanel(WidgetParent column, const SkillConfig& skill, int currentLevel) {
  const std::string current = PercentAt(skill, currentLevel);
  const std::string next = PercentAt(skill, currentLevel + 1);
  Box& row = AddWidget<Box>(column, skill.Id).Across(Anchor::Top, SkillRowHeight);
  row.Style = Inset(Kraft, CardRadius, 3);
  AddImage(row, "Icon", "Hud/skill_" + skill.Type).At(Anchor::Left, {Tight, 0}).Sized(IconSize, IconSize);
  const std::string description = Replace(Localization::Get(skill.Description), "{value}", current);
  Label& text = AddText(row, "Description", description, Small).Filling(Tight);
  const float right = current == next ? 0 : ChanceWidth;
  text.Size.x -= IconSize + Tight + right;
  text.GetObject().Position.x = (IconSize + Tight - right) / 2;
  text.Style.horizontal = Align::Start;
  AddUpgrade(row, current, next);
}

}  // namespace Gavelon
