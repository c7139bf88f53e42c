#include "game/characters/avatars/screens/AvatarImage.h"

#include "engine/data/Enum.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"

namespace Gavelon {

Task<> AvatarImage::Show() {
  auto& avatars = GameServices::GetService<AvatarController>();
  characterImage->SetPicture(avatars.GetMyselfTexture(size));
  if (characterImage->Style.picture) co_return;
  KvDebug::LogWarning(
      Format("[AvatarImage] Could not load myself avatar size={0}. Should call avatar photo booth.", EnumName(size)));
  co_await GameServices::GetService<AvatarPhotoBoothView>().EnsureMyselfPhotos();
  characterImage->SetPicture(avatars.GetMyselfTexture(size));
}

Image& AddAvatarImage(WidgetParent parent, std::string name, AvatarImageSize size) {
  Image& image = AddImage(parent, std::move(name));
  image.GetObject().Add<AvatarImage>(image, size);
  return image;
}

}  // namespace Gavelon
