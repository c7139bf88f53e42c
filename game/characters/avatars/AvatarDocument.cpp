#include "game/characters/avatars/AvatarDocument.h"

#include <boost/json.hpp>
#include <utility>

#include "engine/data/Format.h"
#include "engine/data/Record.h"

namespace Gavelon {

namespace {

// The position of the slot's entry, or the length of the list if there is none.
std::size_t IndexOf(JsonNode slots, AvatarSlotCategory category) {
  std::size_t index = 0;
  while (index < slots.Size() && slots[index]["category"].Int(-1) != std::to_underlying(category)) ++index;
  return index;
}

JsonNode FindSlot(const JsonDocument& tree, AvatarSlotCategory category) {
  return tree["slotData"][IndexOf(tree["slotData"], category)];
}

boost::json::object& FindOrAddSlot(boost::json::object& root, AvatarSlotCategory category) {
  boost::json::value& list = root["slotData"];
  boost::json::array& slots = list.is_array() ? list.get_array() : list.emplace_array();
  const std::size_t index = IndexOf(list, category);
  if (index == slots.size())
    slots.push_back(
        boost::json::object{{"category", std::to_underlying(category)}, {"partName", ""}, {"partPackage", ""}});
  return slots[index].as_object();
}

template <class Change>
JsonDocument Changed(const JsonDocument& tree, Change change) {
  boost::json::value root(*tree.Root().Value(), boost::json::storage_ptr());
  change(root.as_object());
  return JsonDocument(ToJson(JsonNode(root)));
}

std::optional<Color> ReadColor(JsonNode node) {
  if (!node.IsObject()) return std::nullopt;
  const auto channel = [&](std::string_view name, double fallback) {
    return static_cast<float>(std::clamp(node[name].Number(fallback), 0.0, 1.0));
  };
  return Color{channel("r", 0), channel("g", 0), channel("b", 0), channel("a", 1)};
}

// Goes through text, where a float has only the digits that it needs.
boost::json::value WriteColor(Color color) {
  return boost::json::parse(JsonObject("r", color.r, "g", color.g, "b", color.b, "a", color.a));
}

}  // namespace

std::optional<AvatarDocument> AvatarDocument::Parse(std::string_view json) {
  AvatarDocument document;
  document.tree = JsonDocument(json);
  const JsonNode slots = document.tree["slotData"];
  if (!document.tree.Root().IsObject() || (slots && !slots.IsArray())) return std::nullopt;
  return document;
}

std::string AvatarDocument::ToJson(JsonLayout layout) const { return Engine::ToJson(tree.Root(), {layout}); }

std::string AvatarDocument::GetPart(AvatarSlotCategory category) const {
  return FindSlot(tree, category)["partName"].Text();
}

void AvatarDocument::SetPart(AvatarSlotCategory category, std::string_view name) {
  tree = Changed(tree, [&](boost::json::object& root) { FindOrAddSlot(root, category)["partName"] = name; });
}

std::optional<Color> AvatarDocument::GetColor(AvatarSlotCategory category, int number) const {
  const std::string member = Format("color{0}", number);
  return ReadColor(FindSlot(tree, category)[member]);
}

void AvatarDocument::SetColor(AvatarSlotCategory category, Color color) {
  tree = Changed(tree, [&](boost::json::object& root) {
    FindOrAddSlot(root, category)["color1"] = WriteColor(color);
    if (category == AvatarSlotCategory::BodySkin) root["skinColor"] = WriteColor(color);
  });
}

std::optional<Color> AvatarDocument::GetSkinColor() const {
  return ReadColor(tree["skinColor"]).or_else([this] { return GetColor(AvatarSlotCategory::BodySkin); });
}

}  // namespace Gavelon
