#pragma once

#include <string>

#include "engine/ui/Toggle.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Marks the card of a character while that character is the selected one. Add it to the object of the card's Toggle.
class CharacterSelectionIndicator final : public Component {
 public:
  std::string CharacterId;
  Ref<Object> indicator;

  void Enabled() override;

  // Switches the toggle on. Its listeners are called once, even if it was on already.
  void Select();

 private:
  void UpdateCharacter(const std::string& characterId) { indicator->SetActive(characterId == CharacterId); }
};

}  // namespace Gavelon
