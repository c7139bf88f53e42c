#pragma once

#include <optional>

#include "engine/ui/Widgets.h"
#include "game/core/screens/CountdownLabel.h"
#include "game/progression/gacha/GachaRecords.h"

namespace Gavelon {

// A place for a chest in the lobby's row. It shows the chest with the time that it takes to unlock, the time that is
// left, or that it can be opened.
class GachaSlot final : public Button {
 public:
  Ref<Box> well;
  Ref<Image> gachaChestImage;
  Ref<IconLabel> unlockTimeText;
  Ref<CountdownLabel> countdown;
  Ref<Widget> hurryPrice;  // in gems, to open it at once
  Ref<Label> readyText;
  Ref<Label> emptyText;   // how to win a chest
  Ref<Widget> startHint;  // a tap starts the clock

  void Created() override;
  void Show(std::optional<GachaTimer> timer);
  void ShowWaiting();  // for the server, until the next Show

  const std::optional<GachaTimer>& Timer() const { return shown; }

 private:
  void ShowState(const char* state);
  void UpdateUnlockTime();
  void UpdatePrice();

  std::optional<GachaTimer> shown;
};

GachaSlot& AddGachaSlot(WidgetParent row, std::string name);

}  // namespace Gavelon
