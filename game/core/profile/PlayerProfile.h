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
// Changes throw what GameApiClient throws. Each sends the whole profile, so they wait for one another, and none is made
// on top of a profile that couldn't be read: the server would lose the rest of it.
class PlayerProfile : public Owner {
 public:
  PlayerProfile(GameApiClient& client, SignalDispatcher& signals);

  // Without a connection, what was known last, or an empty profile.
  Task<ProfileInfo> GetProfile();
  Task<std::string> GetPlayerName();
  Task<std::string> GetUserPhotoUrl();
  ProfileInfo CachedProfileInfo() const;  // without asking

  Task<> SetPlayerName(std::string newName);
  Task<> SetPlayerCharacter(std::string character);

  Event<const RequestFailureException&> OnRequestFailure;  // the profile can't be read

 private:
  GameApiClient& api;
  Cached<ProfileInfo> profile;
  Lock changing;
};

}  // namespace Gavelon
