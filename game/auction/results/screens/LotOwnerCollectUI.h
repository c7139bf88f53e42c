#pragma once

#include <vector>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Who has bought the lot that is being collected, and for how much.
class LotOwnerCollectUI final : public Component {
 public:
  Ref<Image> avatarImageFull;
  Ref<Image> avatarImageZoom;
  Ref<Label> playerName;
  Ref<Label> paidValue;

  void UpdateResults(int lotIndex);
};

// A name plate, with the owner's figure standing to its left.
LotOwnerCollectUI& AddLotOwnerPanel(WidgetParent parent, std::string name);

}  // namespace Gavelon
