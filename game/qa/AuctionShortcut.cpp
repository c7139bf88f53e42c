/*
 * Leads from a finished login to the auction scene in one chain of awaited steps: profile,
 * character, configuration, room, scene. Each step relies on those before it, and an exception in
 * one keeps the later ones from running.
 */
#include "game/qa/AuctionShortcut.h"

#include "engine/core/Scenes.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/config.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/config/ConfigDownloader.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/profile/PlayerProfile.h"

namespace Gavelon {

static constexpr char TestPicture[] = "https://pictures.lotreign.example/test-player.png";

// All sections: a match needs more of them than the items.
static Task<> LoadConfiguration() {
  auto& downloader = GameServices::GetService<ConfigDownloader>();
  // The download has to finish first, since the loop reads the sections from what the downloader
  // has fetched.
  co_await downloader.DownloadCurrentConfig();
  for (const ConfigSection& section : ConfigSections()) downloader.Read(section);
}

Task<> AuctionShortcut::OnLoginSuccess() {
  // Done before the profile is fetched, so that the fetch comes after the new name and picture
  // have been posted.
  co_await UpdateProfile();
  const ProfileInfo profile = co_await GameServices::GetService<PlayerProfile>().GetProfile();
  GameServices::GetService<CharacterModel>().SetSelectedCharacter(profile.selectedCharacter);  // who takes the seat
  co_await LoadConfiguration();
  co_await GameServices::GetService<AuctionConnectionService>().ConnectToNewRoom("City01", "", "");
  // Loaded only once the connection to the room has been awaited.
  System<Scenes>().Load(SceneNameConstants::GameMain);
}

Task<> AuctionShortcut::UpdateProfile() {
  // An id "abcdef123" gives "Playerabcdef". An id shorter than six characters is used whole.
  const std::string name = "Player" + KvApp::Auth().GetGameUserId().substr(0, 6);
  return GameServices::GetService<GameApiClient>().PostProfileInfo(name, TestPicture);
}

void AuctionShortcut::OnLoginFailed(const std::exception& failure) {
  KvDebug::LogError(Format("Login failed with exception: {0} Trying again...", failure.what()));
}

}  // namespace Gavelon
