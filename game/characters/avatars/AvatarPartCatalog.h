#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/characters/avatars/AvatarDocument.h"

namespace Gavelon {

// What one slot of an avatar can hold.
struct AvatarPartPack {
  std::vector<std::string> parts;  // their names
  std::vector<Color> palette;      // the colours that the player can choose from
  bool canBeEmpty = true;

  bool Has(std::string_view part) const;
};

// The parts that this version of the game can draw, from assets/Avatars/. The README there says how to add one. Prices
// and ownership come from the server: see AvatarModel.
class AvatarPartCatalog {
 public:
  static constexpr bool IsSystem = true;

  // Throws if the files are missing or malformed.
  AvatarPartCatalog();

  // In ascending order of their categories.
  const std::map<AvatarSlotCategory, AvatarPartPack>& Packs() const { return packs; }
  // An empty pack for an unknown category.
  const AvatarPartPack& Pack(AvatarSlotCategory category) const;

  // Has an entry for each slot. It supplies the colours and the required parts that another document lacks.
  const AvatarDocument& DefaultAvatar() const { return defaultAvatar; }

 private:
  std::map<AvatarSlotCategory, AvatarPartPack> packs;
  AvatarDocument defaultAvatar;
};

}  // namespace Gavelon
