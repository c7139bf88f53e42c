#pragma once

#include <vector>

#include "game/progression/gacha/screens/GachaSlot.h"

namespace Gavelon {

// The row of chests in the lobby. A tap on a ready chest opens it; on any other, "PopupGachaInfo" offers what to do.
class GachaHolderUI final : public Component {
 public:
  static constexpr int SlotCount = 4;

  std::vector<Ref<GachaSlot>> gachaCells;

  void Started() override;

  // A new player's first chest falls into the lobby, and then into its slot.
  Task<> ShowFirstChest();

 private:
  Task<> RefreshCells();
  void OnSlotClicked(GachaSlot& slot);
  Task<> Open(Ref<GachaSlot> slot);

  Task<> opening;
};

Widget& AddGachaHolder(WidgetParent parent);

}  // namespace Gavelon
