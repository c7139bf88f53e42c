#pragma once

#include <string>

#include "engine/ui/Image.h"
#include "game/Gavelon.h"

// Which storage room and which sky a match has: those of its city. The tutorial, a city without a record and a missing
// picture get the defaults.

namespace Gavelon {

std::string StorageKey();

// Puts the sky into its image, the first time that it is enabled.
class AuctionSkyboxController final : public Component {
 public:
  Ref<Image> skybox;

  void Enabled() override;

 private:
  bool skyboxLoaded = false;
};

}  // namespace Gavelon
