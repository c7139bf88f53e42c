#pragma once

#include <map>
#include <string>

#include "engine/assets/Picture.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The photos that players show of themselves, by address; a guest's picture for whoever has none. Each is fetched once
// and kept until the game ends. One that can't be fetched throws a KvException, and may be asked for again.
class PhotoDownloader : public Owner {
 public:
  Task<PicturePtr> Get(std::string photoUrl);

 private:
  Task<PicturePtr> Download(std::string photoUrl);

  std::map<std::string, Task<PicturePtr>> photos;  // also those on their way
};

}  // namespace Gavelon
