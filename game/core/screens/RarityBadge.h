#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

// How a rarity looks, on every screen. Rarities are the ids of the configuration, in any letter case.
//
//   cell.rarity = AddRarityBadge(card, "Rarity");
//   cell.rarity->SetRarity(item.Rarity);
//   card.Surface = Theme::Surface(RarityStyleOf(item.Rarity).Shade, Theme::CardRadius, 4);

namespace Gavelon {

struct RarityStyle {
  std::string_view Id;
  Theme::Shade Shade;  // for surfaces; `Top` suits a glow, and `Bottom` a text on a panel
  std::string_view TextKey;
  std::string_view PictureKey;  // a white emblem, to be tinted
};

// An unknown rarity looks like the common one.
const RarityStyle& RarityStyleOf(std::string_view rarity);

// A pill in the rarity's colour, with its emblem and its name in the player's language. Scale its object for a small
// cell.
class RarityBadge : public Box {
 public:
  Ref<Image> emblem;
  Ref<Label> text;

  // An empty rarity hides the badge. An unknown one is shown as it is written.
  void SetRarity(std::string_view rarity);
};

RarityBadge& AddRarityBadge(WidgetParent parent, std::string name, std::string_view rarity = {});

// The emblem alone, for a card in the rarity's colour that has no room for the badge. The emblems differ in shape, for
// those who can't tell the colours apart.
Image& AddRarityEmblem(WidgetParent parent, std::string_view rarity);

}  // namespace Gavelon
