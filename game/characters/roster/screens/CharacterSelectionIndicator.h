#pragma once

#include <string>
#include <utility>

#include "engine/ui/Toggle.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows an object, the mark of a character's card, while that character is the selected one.
class CharacterSelectionIndicator final : public Component {
 public:
  CharacterSelectionIndicator(std::string characterId, Object& mark)
      : CharacterId(std::move(characterId)), indicator(mark) {}

  void Enabled() override;

  // For a card that is a Toggle: switches it on. Its listeners are called once, even if it was on already.
  void Select();

 private:
  void UpdateCharacter(const std::string& characterId) { indicator->SetActive(characterId == CharacterId); }

  std::string CharacterId;
  Ref<Object> indicator;
};

}  // namespace Gavelon
