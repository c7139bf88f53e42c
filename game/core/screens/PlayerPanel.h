#pragma once

#include <string_view>

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows the name and the photo of the player's profile, and follows a change of the name.
class PlayerPanel final : public Component {
 public:
  Ref<Label> playerName;          // optional
  Ref<Image> playerPhoto;         // optional
  bool showsGuestPicture = true;  // false: a player without a photo leaves the image empty

  void Started() override;

  Task<> RefreshData();  // doesn't wait for the photo
  void UpdatePlayerName(std::string_view playerNameText);

 private:
  Task<> LoadPhoto();
};

}  // namespace Gavelon
