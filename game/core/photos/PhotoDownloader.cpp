#include "game/core/photos/PhotoDownloader.h"

#include "engine/assets/Assets.h"
#include "engine/assets/PictureFile.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvException.h"

namespace Gavelon {

Task<PicturePtr> PhotoDownloader::Get(std::string photoUrl) {
  if (!photoUrl.contains("http")) co_return System<Assets>().ReadPicture(GuestPictureKey);
  Task<PicturePtr>& photo = photos[photoUrl];
  if (photo.IsFinished() && !photo.HasSucceeded()) photo = Download(photoUrl);
  co_return co_await photo;
}

Task<PicturePtr> PhotoDownloader::Download(std::string photoUrl) {
  const auto picture = co_await DownloadPicture(photoUrl);
  if (!picture) throw KvException("A player's photo can't be shown. " + picture.error(), KvStatusCode::ERROR_OPERATION);
  co_return *picture;
}

}  // namespace Gavelon
