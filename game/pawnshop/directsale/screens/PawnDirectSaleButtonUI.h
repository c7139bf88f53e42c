#pragma once

#include "engine/ui/Widgets.h"
#include "game/core/screens/CountdownLabel.h"
#include "game/pawnshop/directsale/DirectSaleModel.h"

namespace Gavelon {

// The counter's button for the direct sale. It can be tapped while the player has enough different items in stock.
//
//   AddDirectSaleButton(row).OnClick.Listen(*this, [this] { OpenDirectSale(); });
class PawnDirectSaleButtonUI final : public Component {
 public:
  Ref<Button> button;
  Ref<Widget> picture;
  Ref<Widget> condition;  // in its place while the stock is too small
  Ref<CountdownLabel> countdown;
  Event<> OnClick;

  void Started() override;

  Task<> UpdateButton();  // reads the stock again

  // Closes the direct sale until a date, and shows the time that is left. It opens by itself.
  void SetDisabled(DateTime endTime);
  void SetEnabled();
  void StopTimer();
};

PawnDirectSaleButtonUI& AddDirectSaleButton(WidgetParent row);

}  // namespace Gavelon
