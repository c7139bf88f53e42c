#include "game/lobby/screens/LeaveGame.h"

#include "engine/core/PlatformInfo.h"
#include "engine/ui/Widgets.h"
#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

void BuildLeaveGame(Object& root) {
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("LeaveGameTitle"), 840);
  AddImage(panel, "Picture", "logo/truck").Sized(420, 300);
  AddParagraph(panel, "Message", Localized("LeaveGameMessage"));
  Stack& buttons = AddRow(panel, "Buttons");
  AddButton(buttons, "Yes", Localized("ButtonYes"), ButtonKind::Danger).Clicked.Listen(popup, [] {
    System<PlatformInfo>().WantsToQuit = true;
  });
  popup.okButton = AddButton(buttons, "No", Localized("ButtonNo"));
}

}  // namespace Gavelon
