/*
 * Draws avatar documents into pictures, one request at a time, and makes the player's own pictures
 * from the avatar that the model loads. TakePhotos does the drawing; EnsureMyselfPhotos and
 * SaveMyself reach it through TakeMyselfPhotos. The user can change while a task waits, so the
 * tasks remember the user they began with and compare before they save or draw for the player.
 */
#include "game/characters/avatars/AvatarPhotoBoothView.h"

#include <algorithm>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/async/Patience.h"
#include "framework/core/logging/KvDebug.h"
#include "game/characters/avatars/AvatarViewer.h"

namespace Gavelon {

using Request = AvatarRequestPhotoSignal;
static constexpr const char* MySelfId = AvatarController::MySelfId;

Request& Request::Add(std::string id, std::string json, Sizes wanted) {
  jsons.push_back(std::move(json));
  ids.push_back(std::move(id));
  random.push_back(false);
  sizes.push_back(std::move(wanted));
  return *this;
}

Request& Request::AddRandom(std::string id, Sizes wanted) {
  // Add has just appended the entry with `random` false, so back() is the flag of that entry.
  Add(std::move(id), "", std::move(wanted)).random.back() = true;
  return *this;
}

Task<AvatarResultPhotosSignal> AvatarPhotoBoothView::TakePhotos(Request request) {
  // Taken before the wait for the lock: a request that is still queued when the user changes must
  // not pass for one of the new user.
  const User user = avatars.Model.CurrentUser();
  // Held until the coroutine ends, so the next request starts after the last picture of this one.
  const Subscription held = co_await working;
  CharacterRandomizer randomizer(avatars.Model, RandomSettings, random);
  AvatarResultPhotosSignal result{.ids = request.ids};
  for (std::size_t i = 0; i < request.ids.size(); ++i) {
    std::string json = request.jsons.at(i);
    if (request.random.at(i)) {
      const bool isPlayer = request.ids[i] == MySelfId;
      AvatarDocument avatar = co_await randomizer.Randomize(isPlayer);
      if (!isPlayer && LooksLikeMyself(avatar)) avatar = co_await randomizer.Randomize(isPlayer);
      json = avatar.ToJson(JsonLayout::Indented);
    }
    result.jsons.push_back(std::move(json));
    co_await Photograph(request.ids[i], result.jsons[i], request.sizes.at(i), user);
  }
  co_return result;
}

// Compares pictures, because the player's document needn't be loaded.
bool AvatarPhotoBoothView::LooksLikeMyself(const AvatarDocument& avatar) const {
  const PicturePtr myself = avatars.GetTexture(MySelfId, AvatarImageSize::ZOOM);
  return myself && myself->Rgba == DrawAvatar(avatar, ReferenceCamera(AvatarImageSize::ZOOM)).Rgba;
}

Task<> AvatarPhotoBoothView::Photograph(std::string id, std::string json, Request::Sizes sizes, User user) {
  const std::optional<AvatarDocument> avatar = AvatarDocument::Parse(json);
  if (!avatar) co_return KvDebug::LogWarning(Format("The avatar {0} can't be read", id), "AvatarPhotoBooth");
  // The set iterates in the order of the enum, which has to put ZOOM last, because its file marks
  // a complete set.
  for (const AvatarImageSize size : sizes) {
    co_await NextFrame();
    // Checked after the wait for the frame. Nothing waits between here and Store, so the user
    // can't change unnoticed.
    if (id == MySelfId && !IsCurrent(user)) co_return;
    if (sizes.contains(AvatarImageSize::ZOOM)) avatars.DeleteFile(id, AvatarImageSize::ZOOM);
    avatars.Store(id, size, DrawAvatar(*avatar, ReferenceCamera(size)));
  }
}

Task<> AvatarPhotoBoothView::EnsureMyselfPhotos() {
  const auto exists = [this](AvatarImageSize size) { return avatars.Exists(MySelfId, size); };
  if (std::ranges::all_of(Request::defaultImageSizes, exists)) return {};
  // A task of an earlier user isn't shared, since it ends without pictures for the new one.
  if (myselfPhotos.IsRunning() && IsCurrent(myselfPhotosUser)) return myselfPhotos;
  myselfPhotosUser = avatars.Model.CurrentUser();
  return myselfPhotos = TakeMyselfPhotos(myselfPhotosUser);
}

Task<> AvatarPhotoBoothView::TakeMyselfPhotos(User user) {
  std::optional<std::string> json = co_await avatars.Model.LoadAvatarData();
  if (!json) co_return;
  if (json->empty()) json = co_await CreateFirstAvatar(user);
  if (IsCurrent(user)) co_await TakePhotos(Request().Add(MySelfId, *json));
}

// The avatar is saved before it has pictures. Once they exist nothing loads or saves it, so a kill in between would
// leave the server without one.
Task<std::string> AvatarPhotoBoothView::CreateFirstAvatar(User user) {
  // Without sizes only the document is generated: the loop in Photograph has nothing to do.
  const AvatarResultPhotosSignal generated = co_await TakePhotos(Request().AddRandom(MySelfId, {}));
  if (IsCurrent(user)) co_await avatars.Model.SaveAvatarData(generated.jsons.front());
  co_return generated.jsons.front();
}

// Without its ZOOM file, the next start takes the pictures again. So a kill can't leave those of the old avatar.
Task<> AvatarPhotoBoothView::SaveMyself(std::string json) {
  const User user = avatars.Model.CurrentUser();
  avatars.DeleteFile(MySelfId, AvatarImageSize::ZOOM);
  Patience patience;
  co_await patience.Await(SendMyself(json));
  if (IsCurrent(user)) co_await TakeMyselfPhotos(user);
}

Task<> AvatarPhotoBoothView::SendMyself(std::string json) {
  if (!co_await avatars.Model.SaveAvatarData(json)) KvDebug::LogError("Could not save avatar data to server.");
}

}  // namespace Gavelon
