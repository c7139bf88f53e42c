#include "game/pawnshop/tutorial/screens/PawnshopOnboardingUI.h"

#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/PagedPopup.h"

namespace Gavelon {

void BuildPawnshopOnboarding(Object& root) {
  PagedPopup& popup = AddPagedPopup(root, Localized("LobbyPawnShop"), 700);
  popup.playsBackSound = true;
  int number = 0;
  for (const char* picture : {"Pawnshop/stocked-shelf", "Customers/Happy/c02", "Pawnshop/wheel"}) {
    const std::string name = "PawnShopIntroduction" + std::to_string(++number);
    Stack& page = popup.AddPage(name);
    AddImage(page, "Picture", picture).Sized(420, 420);
    AddText(page, "Text", Localized(name), Theme::Heading).Size.y = 230;
  }
}

}  // namespace Gavelon
