#pragma once

#include <string>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/ApiRecords.h"
#include "game/core/api/Cached.h"

namespace Gavelon {

class GameApiClient;

// How the player appears to others: name, picture, avatar frame, character.
//
// The setters throw as GameApiClient does. Each sends the whole profile, so they run one at a time, and fail when the
// current profile can't be read: otherwise they would overwrite its other fields.
class PlayerProfile : public Owner {
 public:
  // True when the player has to log in, or to begin as a guest.
  static bool IsFirstTimeInGame();

  PlayerProfile(GameApiClient& client, SignalDispatcher& signals);

  // If the request fails, the last known profile, or an empty one.
  Task<ProfileInfo> GetProfile();
  Task<std::string> GetPlayerName();
  Task<std::string> GetUserPhotoUrl();
  ProfileInfo CachedProfileInfo() const;  // sends no request

  Task<> SetPlayerName(std::string newName);
  Task<> SetPlayerCharacter(std::string character);

  Event<const RequestFailureException&> OnRequestFailure;  // the profile can't be read

 private:
  GameApiClient& api;
  Cached<ProfileInfo> profile;
  Lock changing;
};

}  // namespace Gavelon
