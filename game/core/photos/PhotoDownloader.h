#pragma once

#include <map>
#include <string>

#include "engine/assets/Picture.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Downloads players' profile photos by URL; a player without one gets the guest picture. Photos are cached until the
// game ends. A failed download throws a KvException and is not cached.
class PhotoDownloader : public Owner {
 public:
  static constexpr char GuestPictureKey[] = "PlayerPhotos/img_guest";

  Task<PicturePtr> Get(std::string photoUrl);

 private:
  Task<PicturePtr> Download(std::string photoUrl);

  std::map<std::string, Task<PicturePtr>> photos;  // including running downloads
};

}  // namespace Gavelon
