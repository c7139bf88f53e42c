#include "game/characters/roster/screens/CharacterSelectionIndicator.h"

#include "framework/core/signals/GameServices.h"
#include "game/characters/roster/CharacterModel.h"

namespace Gavelon {

void CharacterSelectionIndicator::Enabled() {
  GameServices::GetService<SignalDispatcher>().AddListener<OnUpdateCharacterSignal>(
      whileEnabled, [this](const OnUpdateCharacterSignal& signal) { UpdateCharacter(signal.name); });
  UpdateCharacter(GameServices::GetService<CharacterModel>().GetSelectedCharacter());
}

void CharacterSelectionIndicator::Select() {
  const Ref<Toggle> toggle = GetObject().Get<Toggle>();
  if (toggle->IsOn())
    toggle->Changed(true);
  else
    toggle->SetOn(true);
}

}  // namespace Gavelon
