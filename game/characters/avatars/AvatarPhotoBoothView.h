#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/Lock.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/avatars/CharacterRandomizer.h"

namespace Gavelon {

// The avatars to photograph. The four lists have one entry for each avatar.
struct AvatarRequestPhotoSignal {
  using Sizes = std::set<AvatarImageSize>;
  static inline const Sizes defaultImageSizes = {AvatarImageSize::FULL, AvatarImageSize::MEDIUM, AvatarImageSize::ZOOM};

  AvatarRequestPhotoSignal& Add(std::string id, std::string json, Sizes wanted = defaultImageSizes);
  AvatarRequestPhotoSignal& AddRandom(std::string id, Sizes wanted = defaultImageSizes);

  std::vector<std::string> jsons;  // the documents; not read where `random` is true
  std::vector<std::string> ids;
  std::vector<bool> random;
  std::vector<Sizes> sizes;
};

// The requested ids in their order, each with its document: the requested text, or the generated one.
struct AvatarResultPhotosSignal {
  std::vector<std::string> ids;
  std::vector<std::string> jsons;
};

// The service that turns avatar documents into the pictures of AvatarController.
//
//   co_await booth.TakePhotos(AvatarRequestPhotoSignal().AddRandom("1").Add("league_" + userId, json, {ZOOM}));
//   image->SetPicture(avatars.GetTexture("1", ZOOM));
//
// - Requests are served in order, one picture a frame. They go on when the requester is destroyed.
// - Every request gets its result. A text that is no avatar document gets no pictures.
// - A random avatar never looks like the player.
// - A new picture replaces the old one in memory, so requesters have nothing to invalidate.
// - An avatar's ZOOM file is deleted first and written last: a kill can't leave a full set of old and new files.
class AvatarPhotoBoothView : public Owner {
 public:
  explicit AvatarPhotoBoothView(AvatarController& controller) : avatars(controller) {}

  Task<AvatarResultPhotosSignal> TakePhotos(AvatarRequestPhotoSignal request);

  // Makes the player's own pictures if one of their files is missing. A player without an avatar gets a random one,
  // which is saved on the server. If the avatar can't be loaded, nothing is drawn or saved, and the next call tries
  // again. Callers that overlap share one task.
  Task<> EnsureMyselfPhotos();

  // Saves the player's new avatar on the server, and takes its pictures, also after a failure. If the server has
  // refused it, they show the stored one. A save that takes long goes on meanwhile.
  Task<> SaveMyself(std::string json);

  AvatarRandomSettings RandomSettings;

 private:
  using User = AvatarModel::User;

  bool LooksLikeMyself(const AvatarDocument& avatar) const;
  Task<> Photograph(std::string id, std::string json, AvatarRequestPhotoSignal::Sizes sizes, User user);
  Task<> SendMyself(std::string json);
  Task<> TakeMyselfPhotos(User user);
  Task<std::string> CreateFirstAvatar(User user);
  bool IsCurrent(const User& user) const { return user == avatars.Model.CurrentUser(); }

  AvatarController& avatars;
  Random random;
  Lock working;
  Task<> myselfPhotos;
  User myselfPhotosUser;
};

}  // namespace Gavelon
