#include "game/core/screens/PlayerPanel.h"

#include "framework/core/signals/GameServices.h"
#include "game/core/photos/PhotoDownloader.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/core/screens/PlayerName.h"

namespace Gavelon {

void PlayerPanel::Started() {
  GameServices::GetService<SignalDispatcher>().AddListener<OnUpdatePlayerNameSignal>(
      *this, [this](const OnUpdatePlayerNameSignal& signal) { UpdatePlayerName(signal.PlayerName); });
  RefreshData();
}

Task<> PlayerPanel::RefreshData() {
  if (playerName) UpdatePlayerName(co_await GameServices::GetService<PlayerProfile>().GetPlayerName());
  if (playerPhoto) LoadPhoto();
}

void PlayerPanel::UpdatePlayerName(std::string_view playerNameText) {
  if (!playerName) return;
  FitPlayerName(*playerName);
  playerName->SetText(playerNameText);
}

Task<> PlayerPanel::LoadPhoto() {
  const std::string url = co_await GameServices::GetService<PlayerProfile>().GetUserPhotoUrl();
  const PicturePtr photo = co_await GameServices::GetService<PhotoDownloader>().Get(url);
  if (showsGuestPicture || photo->Key != PhotoDownloader::GuestPictureKey) playerPhoto->SetPicture(photo);
}

}  // namespace Gavelon
