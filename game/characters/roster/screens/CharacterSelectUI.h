#pragma once

#include "engine/motion/Animator.h"
#include "game/characters/roster/screens/TokenBar.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/BusyFlag.h"
#include "game/core/screens/PriceButton.h"

namespace Gavelon {

// The details of a character, and the buttons that unlock it, raise its level and select it:
//
//   ShowPopup(SceneNameConstants::CharSelect, characterConfig);
class CharacterSelectUI final : public BasicPopup {
 public:
  CharacterConfig config;

  Ref<Image> imgCharFull;
  Ref<Animator> charLevelUp;  // its trigger: "CharLevelUp"
  Ref<Label> txtLevel;
  Ref<Stack> skillsUpgradeRoot;
  Ref<Label> txtLevelUp;
  Ref<Widget> upgradeRoot;  // the price of the next level
  Ref<TokenBar> tokens;
  Ref<PriceButton> btnLevelUp;  // also unlocks
  Ref<Button> btnSelect;
  Ref<BusyFlag> busy;

  void Started() override;

 private:
  Task<> InitCharacterData();
  void ShowSkills();
  void ShowNextLevel();
  void ShowSelection();
  Task<> LevelUp();
  Task<> Celebrate();
  void Select();

  CharacterResponse status;
};

void BuildCharacterPopup(Object& root);

}  // namespace Gavelon
