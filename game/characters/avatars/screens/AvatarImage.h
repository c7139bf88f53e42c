#pragma once

#include "engine/ui/Widgets.h"
#include "game/characters/avatars/AvatarImageSize.h"

namespace Gavelon {

// Shows the local player's avatar, and has its pictures made if they are missing. Until then it shows nothing.
//
//   AddAvatarImage(root, "Avatar", AvatarImageSize::FULL).At(Anchor::Bottom, {0, 400}).Sized(440, 720);
class AvatarImage final : public Component {
 public:
  AvatarImage(Image& image, AvatarImageSize shown) : characterImage(image), size(shown) {}

  void Enabled() override { whileEnabled.Add(Show()); }

 private:
  Task<> Show();

  Ref<Image> characterImage;
  AvatarImageSize size;
};

Image& AddAvatarImage(WidgetParent parent, std::string name, AvatarImageSize size);

}  // namespace Gavelon
