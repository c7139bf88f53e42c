#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "game/characters/avatars/AvatarImageSize.h"

namespace Gavelon {

// Shows the avatar of a player of the running match, as soon as its picture has been drawn. The image stays as it is if
// there is none. FULL is the whole figure, about 2 : 3; MEDIUM and ZOOM are portraits.
//
//   ShowPlayerAvatar(face, Match::GetInstance()->GetPlayerAvatarId(player), AvatarImageSize::ZOOM);
Task<> ShowPlayerAvatar(Ref<Image> image, std::string avatarId, AvatarImageSize size);

}  // namespace Gavelon
