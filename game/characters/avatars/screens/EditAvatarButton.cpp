#include "game/characters/avatars/screens/EditAvatarButton.h"

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/lobby/screens/LobbyWidgets.h"

namespace Gavelon {

void EditAvatarButton::Started() {
  constexpr auto key = PlayerPrefsConstants::HAS_NEW_AVATAR_ITEM;
  button->Clicked.Listen(*this, [] { KvPlayerPrefs::Set(key, false); });
  badge->GetObject().SetActive(KvPlayerPrefs::GetOrDefault(key, false));
}

EditAvatarButton& AddEditAvatarButton(WidgetParent column) {
  Button& button = AddRoundButton(column, "EditAvatar", "avatar_item_icon");
  auto& edit = button.GetObject().Add<EditAvatarButton>();
  edit.button = button;
  edit.badge = *AddBadge(button, "NewItem", "!").GetObject().Parent()->GetWidget();
  return edit;
}

}  // namespace Gavelon
