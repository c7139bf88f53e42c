#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "engine/assets/Picture.h"
#include "game/characters/avatars/AvatarImageSize.h"
#include "game/characters/avatars/AvatarModel.h"

namespace Gavelon {

// The entry to the avatar feature: the model of the player's avatar, and the cached pictures of all avatars.
//
//   if (PicturePtr face = avatars.GetTexture("league_" + userId, AvatarImageSize::ZOOM)) image->SetPicture(face);
//
// - An avatar's id is MySelfId, "1" to "3" for the opponents of a match, or "league_" and a user id.
// - AvatarPhotoBoothView makes the pictures. To show the player's own, use an AvatarImage.
// - Each picture is a PNG file in AvatarCache/. It is decoded once, and then served from memory.
// - The player's own pictures are deleted when another game user logs in.
class AvatarController : public Owner {
 public:
  static constexpr char MySelfId[] = "myself";

  AvatarController(GameApiClient& client, CurrencyModel& balances, SignalDispatcher& signals);

  AvatarModel Model;

  // Null if there is no such picture. A file that can't be decoded is deleted, so that it is drawn again.
  PicturePtr GetTexture(std::string_view id, AvatarImageSize size);
  PicturePtr GetMyselfTexture(AvatarImageSize size) { return GetTexture(MySelfId, size); }
  // Whether the picture has a file.
  bool Exists(std::string_view id, AvatarImageSize size) const;

  // Replaces a picture in memory and on disk. After a failed write, which is logged, the picture is only in memory.
  void Store(std::string_view id, AvatarImageSize size, Picture picture);
  void DeleteFile(std::string_view id, AvatarImageSize size);

  // Both apply to the ids that contain the prefix, and to all without one. The first keeps the files.
  void InvalidateCachedAvatarImages(std::string_view prefix = {});
  void DeleteCachedFiles(std::string_view prefix = {});

  static std::filesystem::path GetImageDirectory();
  // Always a file directly in that directory, whatever characters the id has.
  static std::filesystem::path GetImagePath(std::string_view id, AvatarImageSize size);
  // The asset of a ready-made avatar; the first has the index 1.
  static std::string GetEnemyJsonAssetPath(int index);

 private:
  PicturePtr ReadPicture(std::string_view id, AvatarImageSize size);
  PicturePtr Remember(std::string_view id, AvatarImageSize size, Picture picture);

  std::map<std::string, std::map<AvatarImageSize, PicturePtr>, std::less<>> pictures;
  bool ignoresFiles = false;  // they can't be deleted, and may show the previous user
};

}  // namespace Gavelon
