#include "game/pawnshop/haul/screens/HaulPopups.h"

#include "engine/ui/Widgets.h"
#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

void BuildHaulConfirmationPopup(Object& root) {
  const auto signal = GameServices::GetService<SignalBoard>().Consume<OnHaulConfirmationOpenedSignal>();
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("HaulQuestionTitle"));
  AddImage(panel, "Picture", "haul/half-empty").Sized(620, 330).Style.keepsAspect = false;
  AddParagraph(panel, "Description", Localized("HaulQuestionConfirm", signal ? signal->remainingSlots : 0));
  Stack& buttons = AddRow(panel, "Buttons");
  popup.okButton = AddButton(buttons, "No", Localized("ButtonNo"), ButtonKind::Secondary);
  AddButton(buttons, "Yes", Localized("ButtonYes")).Clicked.Listen(popup, [&popup] { popup.CloseWith(true); });
}

void BuildHaulSlotBoughtPopup(Object& root) {
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("HaulSlotBoughtTitle"));
  AddImage(panel, "Picture", "haul/long-truck").Sized(760, 330).Style.keepsAspect = false;
  AddParagraph(panel, "Message", Localized("HaulSlotBought"));
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

}  // namespace Gavelon
