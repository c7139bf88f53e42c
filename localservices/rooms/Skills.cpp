/*
 * Reads a character's skills from the content and rolls them during a match. SkillsOf fixes each
 * skill's chance for the level; RollMoney and RollHint then use that list without going back to
 * the content. A hint can fail to appear for two reasons, a lost roll or a lot with nothing to
 * show, and both give an empty optional.
 */
#include "localservices/rooms/Skills.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "localservices/rooms/Figures.h"

namespace LocalServices {
namespace {

struct HighlightedItem {
  std::string itemId;
};
BOOST_DESCRIBE_STRUCT(HighlightedItem, (), (itemId))

struct XRayedBox {
  std::string boxId;
  std::string itemId;
  int index = 0;  // among all boxes of the lot
};
BOOST_DESCRIBE_STRUCT(XRayedBox, (), (boxId, itemId, index))

constexpr char XRayOfEveryBox[] = "xrayVision";

// A level that the table lacks has the chance of the next lower one.
float ChanceAt(int level, JsonNode table) {
  // The rows can be in any order. With rows for levels 1, 5 and 10, level 7 gets the row of 5; of
  // two rows with the same level the later one wins.
  JsonNode best;
  for (const JsonNode row : table.Items())
    if (row["level"].Int() <= level && row["level"].Int() >= best["level"].Int()) best = row;
  return static_cast<float>(best["probability"].Number());
}

std::optional<std::string> Highlight(const Skill& skill, const LotState& lot, const Venue& venue) {
  std::vector<HighlightedItem> found;
  for (const auto& [key, item] : lot.items)
    if (std::ranges::count(skill.Rarities, venue.Things.at(item.itemId).Rarity)) found.push_back({item.itemId});
  if (found.empty()) return std::nullopt;
  return JsonObject("highlight", found);
}

std::optional<std::string> XRay(const Skill& skill, const LotState& lot, Random& random) {
  std::vector<XRayedBox> filled;
  // Empty boxes are counted as well, so the index stays the position in the whole lot: if only the
  // second box is filled, it is reported as 1.
  for (int index = 0; const auto& [key, box] : lot.boxes) {
    if (!box.itemId.empty()) filled.push_back({box.boxId, box.itemId, index});
    ++index;
  }
  if (filled.empty()) return std::nullopt;
  return JsonObject("xray", skill.SeesEveryBox ? filled : std::vector{random.Pick(filled)});
}

}  // namespace

std::vector<Skill> SkillsOf(const std::string& character, int level, const Content& content) {
  std::vector<Skill> skills;
  for (const JsonNode id : Find(content["characters"], character)["skills"].Items()) {
    const JsonNode skill = Find(content["skills"], id.Text());
    skills.push_back({skill["type"].Text(), ChanceAt(level, skill["levelProgression"]),
                      FromJson<std::vector<std::string>>(skill["rarity"]), id.Text() == XRayOfEveryBox});
  }
  return skills;
}

int RollMoney(const std::vector<Skill>& skills, int money, Random& random) {
  // The type is tested first, so other skills use up no random number. The search stops at the
  // first success, so several such skills still add the bonus only once.
  const auto works = [&](const Skill& skill) { return skill.Type == "pimpmybid" && random.Chance(skill.Chance); };
  return std::ranges::any_of(skills, works) ? money + money / Figures::SkillBonus : money;
}

std::optional<std::string> RollHint(const Skill& skill, const LotState& lot, const Venue& venue, Random& random) {
  if (skill.Type == "highlight" && random.Chance(skill.Chance)) return Highlight(skill, lot, venue);
  if (skill.Type == "xray" && random.Chance(skill.Chance)) return XRay(skill, lot, random);
  return std::nullopt;
}

}  // namespace LocalServices
