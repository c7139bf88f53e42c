#pragma once

#include "engine/ui/Widgets.h"
#include "game/characters/avatars/AvatarDraft.h"
#include "game/characters/avatars/screens/CategoryAreaUI.h"
#include "game/characters/avatars/screens/CategoryScrollUI.h"
#include "game/characters/avatars/screens/ColorScrollUI.h"
#include "game/core/screens/BusyFlag.h"

namespace Gavelon {

// The screen in which the player dresses their avatar. It opens over the lobby, and leaves by loading a new one, which
// shows the new pictures. The changes are in an AvatarDraft until they are saved.
class AvatarCustomizationUI final : public Component {
 public:
  Ref<Button> backButton;
  Ref<Button> editNameButton;
  Ref<Button> saveButton;
  Ref<Image> avatarViewer;
  Ref<Spinner> loadingSpinner;
  Ref<Widget> wardrobe;  // all that changes the avatar
  Ref<CategoryScrollUI> categories;
  Ref<ColorScrollUI> colors;
  Ref<CategoryAreaUI> categoryAreaUI;
  Ref<Widget> touchLocked;  // covers the screen while it saves
  Ref<BusyFlag> busy;

  void Started() override;
  void Destroyed() override;

 private:
  Task<> LoadAvatar();
  void ShowCategory(AvatarSlotCategory category);
  void OnSlotChanged();  // shows the avatar, and notes the change for the analytics

  void OnItemClicked(CategorySlotItem& card);
  void SetAvatarColor(Color color);
  Task<> BuyAvatarItem(Ref<CategorySlotItem> card);
  Task<bool> Purchase(AvatarItemConfig item);

  void HandleBack();
  Task<> AskToSave();
  Task<> Save();
  void LeaveForLobby();

  AvatarDraft draft;
  AvatarSlotCategory currentCategory = AvatarSlotCategory::Head;
  bool isClosing = false;
};

void BuildAvatarCustomization(Object& root);

}  // namespace Gavelon
