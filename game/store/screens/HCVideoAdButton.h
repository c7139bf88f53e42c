#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The lobby's round button that buys one offer of the store with a tap: gems for a video. The remote configuration
// names the offer, and may switch the button off.
class HCVideoAdButton final : public Component {
 public:
  Ref<Button> button;
  Ref<Label> rewardAmountText;

  void Started() override;
  void Enabled() override { Refresh(); }  // the lobby shows its main view again

 private:
  void Refresh();
  Task<> RefreshDaily();
  Task<> Buy();

  std::string productId;
  Task<> purchase;
};

HCVideoAdButton& AddHCVideoAdButton(WidgetParent column);

}  // namespace Gavelon
