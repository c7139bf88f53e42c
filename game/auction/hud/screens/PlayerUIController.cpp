#include "game/auction/hud/screens/PlayerUIController.h"

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/hud/SoldLot.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/match/screens/PlayerAvatar.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/powers/screens/PowerImage.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/characters/roster/SkillConfig.h"
#include "game/progression/cities/CityConfig.h"

namespace Gavelon {
namespace {

bool ValidateSkill(std::string_view characterId, std::string_view skillType) {
  const CharacterConfig* character = GameServices::GetService<CharacterRepository>().FindConfig(characterId);
  return character && std::ranges::any_of(character->Skills, [&](const std::string& id) {
           const SkillConfig* skill = GameServices::GetService<SkillRepository>().FindConfig(id);
           return skill && skill->Type == skillType;
         });
}

}  // namespace

void PlayerUIController::Connect(const PlayerData& player, bool isLocalPlayer, const std::string& avatarId) {
  playerData = player;
  isLocal = isLocalPlayer;
  ShowPlayerAvatar(avatarImage, avatarId, AvatarImageSize::ZOOM);
  InitCharacter();
  if (!isLocal && !player.Powers.empty()) InitPower(player.Powers.front().id);
  UpdatePlayerData(player);
  PreparePimpMyBidSkill();
  powers->SetPlayerId(player.PlayerId);
  emojiBalloonUi->SetPlayerId(player.PlayerId);

  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnChangeBidOwnerSignal>(*this, [this](auto& bid) { OnChangeBidOwner(bid.BidOwner); });
  signals.AddListener<OnLotFinishedSignal>(*this, [this] { OnLotFinished(); });
  if (Room().GetCurrentLotStatus() == LotStatus::PLAY)
    ShowSkills();
  else
    signals.AddListener<OnLotStartedSignal>(*this, [this] { ShowSkills(); });
}

void PlayerUIController::InitCharacter() {
  const std::string& id = playerData.PlayerCharacter;
  if (const CharacterConfig* character = GameServices::GetService<CharacterRepository>().FindConfig(id))
    characterPortraitImage->Load(character->PortraitPhoto);
  else
    KvDebug::LogError("Invalid Character Id! " + id);
}

Task<> PlayerUIController::InitPower(std::string powerId) {
  const PicturePtr icon = co_await System<Assets>().LoadPicture(PowerIconKey(powerId));
  if (!icon) co_return;
  powerImage->SetPicture(icon);
  powerObject->GetObject().SetActive(true);
}

// ---- bids ----

void PlayerUIController::UpdatePlayerData(const PlayerData& data) {
  playerNameText->SetText(data.PlayerName);
  money->SetValue(data.Money);
  if (JustSoldLot(Room())) return;  // a sold lot has no leader and no bids
  ShowLastBid(data.LastBid);
  if (const auto owner = Room().GetLotOwner(Room().GetCurrentLotIndex()))
    UpdateBidOwner(owner->PlayerId == GetPlayerId());
}

void PlayerUIController::UpdateBidOwner(bool leads) {
  if (std::exchange(isBidOwner, leads) == leads) return;
  // An animator doesn't queue a trigger twice, so of several changes in one frame only the last may stay set.
  animator->ResetTrigger(leads ? "IsNotWinning" : "IsWinning");
  animator->SetTrigger(leads ? "IsWinning" : "IsNotWinning");
  if (leads) KvApp::Audio().PlaySound(isLocal ? "sfx_player_bid" : "loc_storage_NPC_character02_bid");
}

void PlayerUIController::OnChangeBidOwner(const std::string& bidOwner) {
  UpdateBidOwner(bidOwner == GetPlayerId());
  refresh.Add(UpdatePlayerLastBid());
}

Task<> PlayerUIController::UpdatePlayerLastBid() {
  co_await NextFrame();
  UpdatePlayerData(Room().GetPlayerDataById(GetPlayerId()));
}

void PlayerUIController::ShowLastBid(int lastBid) {
  if (lastBid == 0)
    Localize(*lastBidValue, "HudNoBid");
  else
    lastBidValue->SetText(std::to_string(lastBid));
  lastBidObject->SetActive(true);
}

void PlayerUIController::OnLotFinished() {
  refresh.StopAll();
  if (isBidOwner && !isLocal) KvApp::Audio().PlaySound("loc_storage_NPC_character02_celebration");
  UpdateBidOwner(false);
  lastBidObject->SetActive(false);
  money->UpdateValue(Room().GetPlayerDataById(GetPlayerId()).Money);
}

// ---- skills ----

// A skill shows its badge at the first lot, whether or not it has worked.
bool PlayerUIController::ShowsSkill(std::string_view skillType) const {
  return Room().GetCurrentLotIndex() <= 0 && !JustSoldLot(Room()) &&
         ValidateSkill(playerData.PlayerCharacter, skillType);
}

// The money starts at the minimum of the city or event, so that the skill can be seen to raise it.
void PlayerUIController::PreparePimpMyBidSkill() {
  if (!ShowsSkill(SkillTypes::PIMPMYBID)) return;
  const CityConfig* city = GameServices::GetService<CityRepository>().FindCityOrEvent(Room().CityId());
  if (city && playerData.Money > city->MinimumMoney) money->SetValue(city->MinimumMoney);
}

void PlayerUIController::ShowSkills() {
  InitPassiveSkills();
  for (const std::string_view type : {SkillTypes::PIMPMYBID, SkillTypes::XRAY})
    if (ShowsSkill(type)) ShowSkill(std::string(type));
}

void PlayerUIController::InitPassiveSkills() {
  auto& board = GameServices::GetService<SignalBoard>();
  const auto skill = board.Look<OnPlayerPassiveSkillSignal>();
  if (!skill || skill->playerId != GetPlayerId()) return;
  board.Unpublish<OnPlayerPassiveSkillSignal>();
  ShowSkill(skill->skillId);
}

Task<> PlayerUIController::ShowSkill(std::string skillType) {
  co_await Seconds(skillActivationDelay);
  for (const Ref<Animator>& badge : skillAnimators) badge->SetTrigger(skillType);
  if (skillType == SkillTypes::PIMPMYBID) money->UpdateValue(Room().GetPlayerDataById(GetPlayerId()).Money);
}

}  // namespace Gavelon
