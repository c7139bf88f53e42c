#pragma once

#include "engine/drawing/Drawings.h"
#include "game/characters/avatars/AvatarDocument.h"
#include "game/characters/avatars/AvatarImageSize.h"

// Draws an avatar document, for the photo booth and for screens that show an avatar while it changes.
//
//   const Picture face = DrawAvatar(avatar, ReferenceCamera(AvatarImageSize::ZOOM));

namespace Gavelon {

// Which part of the figure a picture shows, and in how many pixels.
struct AvatarCamera {
  DrawingView View;
  int Width = 0;
  int Height = 0;
};

// The cameras of the cached pictures. They are small enough to draw and save a picture within one frame.
AvatarCamera ReferenceCamera(AvatarImageSize size);

// Draws on a clear ground. The document may be another player's: a part that the catalogue doesn't have in that slot is
// left out, and a slot that can't be empty then shows the default avatar's part.
Picture DrawAvatar(const AvatarDocument& avatar, const AvatarCamera& camera);

}  // namespace Gavelon
