#include "game/characters/avatars/screens/AvatarPopups.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/PagedPopup.h"

namespace Gavelon {

void BuildAvatarQuitConfirmation(Object& root) {
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("AvatarTitle"));
  AddCloseButton(panel).Clicked.Listen(popup, [&popup] { popup.ClosePopup(); });
  AddImage(panel, "Picture", "avatars/new-look").Sized(360, 360);
  AddParagraph(panel, "Question", Localized("AvatarUnsavedQuestion"));
  Stack& buttons = AddRow(panel, "Buttons");
  const auto answer = [&popup](AvatarQuitAnswer given) {
    return [&popup, given] {
      KvApp::Audio().PlaySound("sfx_button_select");
      popup.CloseWith(given);
    };
  };
  AddButton(buttons, "No", Localized("ButtonNo"), ButtonKind::Secondary)
      .Clicked.Listen(popup, answer(AvatarQuitAnswer::Discard));
  AddButton(buttons, "Yes", Localized("ButtonYes")).Clicked.Listen(popup, answer(AvatarQuitAnswer::Save));
}

static void AddPage(PagedPopup& popup, std::string name, std::string_view pictureKey) {
  Stack& page = popup.AddPage(name);
  Image& glow = AddImage(page, "Glow", "Popups/glow").Sized(480, 480);
  AddImage(glow, "Picture", pictureKey).Filling(Theme::Margin);
  AddParagraph(page, "Text", Localized("AvatarOnboarding" + name));
}

void BuildAvatarOnboarding(Object& root) {
  PagedPopup& popup = AddPagedPopup(root, Localized("AvatarTitle"), 680);
  AddPage(popup, "TryOn", "avatar_item_icon");
  AddPage(popup, "Save", "avatars/new-look");
}

}  // namespace Gavelon
