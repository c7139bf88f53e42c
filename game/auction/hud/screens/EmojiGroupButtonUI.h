#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The emoji picker: a toggle that opens a tray with the emojis of the configuration. A choice only dispatches
// OnSelectEmojiSignal; the emoji appears when the room returns it (see EmojiBalloonUI). A choice, a bid, the zoom and
// the back key close the tray.
class EmojiGroupButtonUI final : public Component {
 public:
  Ref<Toggle> button;
  Ref<Stack> emojisRoot;
  Ref<Animator> animator;

  void Created() override;
  void Enabled() override;

 private:
  void AddEmojiButtons();
  void OnButtonClicked(bool isOn);
  void SelectEmoji(const std::string& emojiId);
  void Release() { button->SetOn(false); }
};

EmojiGroupButtonUI& AddEmojiPicker(WidgetParent parent);

}  // namespace Gavelon
