/*
 * Reads the part packs and the default avatar from the game's assets when an AvatarPartCatalog is
 * constructed, and answers lookups from memory afterwards. If two packs name the same category,
 * the later one replaces the earlier.
 */
#include "game/characters/avatars/AvatarPartCatalog.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"

namespace Gavelon {

namespace {

std::string ReadAsset(std::string_view path) { return System<Assets>().ReadText(path).value(); }

// From "#RRGGBB".
Color ReadColor(JsonNode node) {
  const int rgb = std::stoi(node.RequireText().substr(1), nullptr, 16);
  // For "#FF8000", the shifts by 16, 8 and 0 give 255, 128 and 0, so the channels are 1, about 0.5
  // and 0.
  const auto channel = [&](int shift) { return static_cast<float>(rgb >> shift & 255) / 255; };
  return {channel(16), channel(8), channel(0), 1};
}

AvatarPartPack ReadPack(JsonNode node) {
  AvatarPartPack pack{.parts = FromJson<std::vector<std::string>>(node["parts"]),
                      .canBeEmpty = node["canBeEmpty"].RequireBool()};
  for (const JsonNode color : node["palette"].Items()) pack.palette.push_back(ReadColor(color));
  return pack;
}

}  // namespace

bool AvatarPartPack::Has(std::string_view part) const { return std::ranges::find(parts, part) != parts.end(); }

AvatarPartCatalog::AvatarPartCatalog() : defaultAvatar(AvatarDocument::Parse(ReadAsset("Avatars/Default")).value()) {
  const JsonDocument catalog(ReadAsset("Avatars/Catalog"));
  if (!catalog) throw JsonError("Avatars/Catalog: " + catalog.Error());
  for (const JsonNode pack : catalog["packs"].Items())
    packs[FromJson<AvatarSlotCategory>(pack["category"])] = ReadPack(pack);
}

const AvatarPartPack& AvatarPartCatalog::Pack(AvatarSlotCategory category) const {
  // Static, because the caller gets a reference that has to stay valid after the return.
  static const AvatarPartPack empty;
  const auto found = packs.find(category);
  return found == packs.end() ? empty : found->second;
}

}  // namespace Gavelon
