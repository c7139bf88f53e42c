#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The balloon on a player's panel. It shows each emoji that the room returns for that player, for the time that the
// configuration names, and at least for a second. A new emoji replaces the old one and starts the time again.
class EmojiBalloonUI final : public Component {
 public:
  Ref<Animator> animator;
  Ref<Image> emojiImg;

  void SetPlayerId(std::string id) { playerId = std::move(id); }

  void Created() override;

 private:
  void DoShow(const std::string& emojiId);
  Task<> ShowAndHide(std::string pictureKey);

  std::string playerId;
  TaskGroup showing;
};

// `centre` is measured from the panel's lower left corner.
EmojiBalloonUI& AddEmojiBalloon(WidgetParent panel, Vector2 centre);

}  // namespace Gavelon
