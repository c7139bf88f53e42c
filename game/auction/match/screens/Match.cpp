#include "game/auction/match/screens/Match.h"

#include <algorithm>

#include "game/characters/avatars/AvatarController.h"
#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

bool Match::IsLocalPlayer(const PlayerData& player) const {
  return player.PlayerId == room->GetLocalPlayerData().PlayerId;
}

std::string Match::GetPlayerAvatarId(const PlayerData& player) const {
  const std::vector<PlayerData> enemies = room->GetEnemiesData();
  const auto enemy = std::ranges::find(enemies, player.PlayerId, &PlayerData::PlayerId);
  if (enemy == enemies.end()) return AvatarController::MySelfId;
  if (enemy == enemies.begin() && IsOnboarding()) return HardcodedContent::MortonCharacter;
  return std::to_string(enemy - enemies.begin() + 1);
}

}  // namespace Gavelon
