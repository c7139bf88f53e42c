#pragma once

#include <string>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The bid button: green while the player can bid, gold while the player leads, grey without the money. A tap only
// dispatches OnBidButtonClicked; the server sets the price. A new button is on whatever the player's money.
class BidButtonUI final : public Component {
 public:
  enum class ButtonStatus { CanBid, AlreadyOwn, NoMoney };

  Ref<Button> button;
  Ref<Animator> auctionUiAnimator;
  Ref<Label> caption;
  Ref<IconLabel> nextBid;
  Ref<Widget> leadingFace;

  void Created() override;
  void Enabled() override;
  void Started() override;

 private:
  void UpdateBidButton(const std::string& bidOwner);
  void OnLotFinished();
  void SetStatus(ButtonStatus status);
  void ShowNextBid();
  void OnPointerDown();
  void OnClick();

  ButtonStatus buttonStatus = ButtonStatus::CanBid;
};

Button& AddBidButton(WidgetParent parent);

}  // namespace Gavelon
