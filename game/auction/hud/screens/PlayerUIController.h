#pragma once

#include <vector>

#include "engine/motion/Animator.h"
#include "game/auction/hud/screens/EmojiBalloonUI.h"
#include "game/auction/powers/screens/PlayerUIPowersController.h"
#include "game/auction/room/IAuctionRoom.h"
#include "game/core/screens/AnimatedUICounter.h"

namespace Gavelon {

// One player's panel: name, face, character, money, last bid, an opponent's power, and the badges of skills. The
// leader's panel turns gold and raises a paddle. It only displays; PlayerPanels connects it to its player.
class PlayerUIController final : public Component {
 public:
  Ref<Animator> animator;
  std::vector<Ref<Animator>> skillAnimators;  // one for each badge; its trigger is the skill's type
  Ref<Label> playerNameText;
  Ref<Image> avatarImage;
  Ref<AnimatedUICounter> money;
  Ref<Label> lastBidValue;
  Ref<Object> lastBidObject;
  Ref<Image> characterPortraitImage;
  Ref<Image> powerImage;
  Ref<Widget> powerObject;  // holds the power's icon; inactive without one
  Ref<PlayerUIPowersController> powers;
  Ref<EmojiBalloonUI> emojiBalloonUi;
  double skillActivationDelay = 0.3;

  // Call it once.
  void Connect(const PlayerData& player, bool isLocalPlayer, const std::string& avatarId);
  // The session id; empty before Connect.
  const std::string& GetPlayerId() const { return playerData.PlayerId; }

 private:
  void InitCharacter();
  Task<> InitPower(std::string powerId);
  void UpdatePlayerData(const PlayerData& data);
  void UpdateBidOwner(bool leads);
  void OnChangeBidOwner(const std::string& bidOwner);
  Task<> UpdatePlayerLastBid();
  void ShowLastBid(int lastBid);
  void OnLotFinished();

  bool ShowsSkill(std::string_view skillType) const;
  void PreparePimpMyBidSkill();
  void ShowSkills();
  void InitPassiveSkills();
  Task<> ShowSkill(std::string skillType);

  PlayerData playerData;  // as it was at Connect
  bool isLocal = false;
  bool isBidOwner = false;
  TaskGroup refresh;
};

}  // namespace Gavelon
