#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// The root of "LotFinishedUI": who has bought the lot, for how much, and what it has earned them. Nothing shows before
// Init.
class LotFinishedUI final : public Component {
 public:
  Ref<Label> playerName;
  Ref<Label> profit;
  Ref<Label> lastBid;
  Ref<Image> avatarImage;
  Ref<Animator> animator;

  void Init(const PlayerData& playerData, int profitValue, int bidValue, const std::string& avatarId);
};

void BuildLotFinishedUI(Object& root);

}  // namespace Gavelon
