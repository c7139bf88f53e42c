#pragma once

#include <vector>

#include "game/characters/roster/screens/CharacterPanelUI.h"

namespace Gavelon {

// The character screen, a sub-screen of the lobby: a card for each character, the owned ones first and the rarer ones
// higher. It opens where somebody can be unlocked or can reach the next level. The cards follow each change of levels
// and tokens, and keep their places until the screen is opened again.
class CharacterUI final : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<Spinner> spinner;  // until the cards are there

  void Started() override;

 private:
  Task<> InitCharacterPanels();
  void BuildPanels(const Roster& roster);
  void ScrollToReadyCharacter(const Roster& roster, int coins);

  std::vector<Ref<CharacterPanelUI>> panels;
};

void BuildCharacterScreen(Object& root);

}  // namespace Gavelon
