#include "game/core/profile/PlayerProfile.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/login/IKvLogin.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/profile/ProfileSignals.h"

namespace Gavelon {

bool PlayerProfile::IsFirstTimeInGame() { return KvApp::Login().NeedsLogin(); }

PlayerProfile::PlayerProfile(GameApiClient& client, SignalDispatcher& signals)
    : api(client), profile([&client] { return client.GetProfile(); }) {
  profile.OnRequestFailure.Listen(*this, [this](const auto& failure) { OnRequestFailure(failure); });
  signals.AddListener<GetProfileResponseSignal>(*this, [this](const GetProfileResponseSignal& response) {
    if (const JsonNode node = response.message["profile"]) profile.Put(FromJson<ProfileInfo>(node), response.sentAt);
  });
}

ProfileInfo PlayerProfile::CachedProfileInfo() const {
  return profile.LastKnown() ? *profile.LastKnown() : ProfileInfo();
}

Task<ProfileInfo> PlayerProfile::GetProfile() {
  co_await profile.Get();
  co_return CachedProfileInfo();
}

Task<std::string> PlayerProfile::GetPlayerName() { co_return (co_await GetProfile()).alias; }
Task<std::string> PlayerProfile::GetUserPhotoUrl() { co_return (co_await GetProfile()).picture; }

Task<> PlayerProfile::SetPlayerName(std::string newName) {
  const std::string user = GameApiClient::SignedInUser();
  const Subscription lock = co_await changing;
  const auto current = co_await profile.GetFresh();
  GameApiClient::RequireSameUser(user);
  const Subscription refreshing([this] { profile.Invalidate(); }, *this);  // also after a lost response
  co_await api.PostProfileInfo(newName, current->picture);
  GameServices::GetService<SignalDispatcher>().Dispatch(OnUpdatePlayerNameSignal{newName});
}

Task<> PlayerProfile::SetPlayerCharacter(std::string character) {
  const std::string user = GameApiClient::SignedInUser();
  const Subscription lock = co_await changing;
  ProfileInfo changed = *co_await profile.GetFresh();
  GameApiClient::RequireSameUser(user);
  changed.selectedCharacter = std::move(character);
  const Subscription refreshing([this] { profile.Invalidate(); }, *this);
  co_await api.PostProfile(std::move(changed));
}

}  // namespace Gavelon
