#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/characters/roster/CharacterModel.h"

namespace Gavelon {

// How many tokens of a character the player has, and how many its next level costs: "12/20".
class TokenBar final : public Widget {
 public:
  Ref<Image> token;
  Ref<Slider> bar;
  Ref<Label> amount;

  void Show(const CharacterConfig& config, const CharacterResponse& status);  // nothing at the last level
};

TokenBar& AddTokenBar(WidgetParent parent, std::string name);

}  // namespace Gavelon
