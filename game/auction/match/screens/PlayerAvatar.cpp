#include "game/auction/match/screens/PlayerAvatar.h"

#include "framework/core/signals/GameServices.h"
#include "game/auction/match/screens/Match.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

Task<> ShowPlayerAvatar(Ref<Image> image, std::string avatarId, AvatarImageSize size) {
  if (avatarId == HardcodedContent::MortonCharacter) {
    image->Load(size == AvatarImageSize::FULL ? HardcodedContent::MortonFullAddressable
                                              : HardcodedContent::MortonPortraitAddressable);
    co_return;
  }
  if (avatarId != AvatarController::MySelfId) co_await Match::GetInstance()->OpponentAvatars();
  if (PicturePtr picture = GameServices::GetService<AvatarController>().GetTexture(avatarId, size))
    image->SetPicture(std::move(picture));
}

}  // namespace Gavelon
