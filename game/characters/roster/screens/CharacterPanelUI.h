#pragma once

#include "engine/ui/Widgets.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/characters/roster/screens/TokenBar.h"

namespace Gavelon {

// The card of a character, in the colour of its rarity: an owned one shows its skills, a locked one the tokens that
// unlock it. The selected one has a frame. An arrow marks an owned one whose next level the player can afford; one that
// lacks nothing but the coins shows how many it costs. A tap opens the details.
class CharacterPanelUI final : public Button {
 public:
  CharacterConfig config;

  Ref<Image> characterPortrait;
  Ref<Label> characterName;
  Ref<Label> characterLevel;
  Ref<Label> characterDescription;  // the names of its skills
  Ref<Image> canLevelUp;
  Ref<IconLabel> nextLevelPrice;
  Ref<Image> padlock;
  Ref<TokenBar> tokens;

  void Init(const CharacterResponse& status, int coins);
};

// It is named by the character's id.
CharacterPanelUI& AddCharacterPanel(WidgetParent list, const CharacterConfig& config);

}  // namespace Gavelon
