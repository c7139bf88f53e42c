#include "game/auction/tutorial/screens/AuctionClips.h"

#include "game/auction/tutorial/screens/OfflineAuctionController.h"
#include "game/core/lobby/ILobby.h"

namespace Gavelon {

static OfflineAuctionController& Controller() { return *OfflineAuctionController::GetOfflineInstance(); }

void DoleBehaviour::Entered() { Controller().RoomOffline().SetLotDole(Dole); }
void EnemyBidBehaviour::Entered() { Controller().RoomOffline().SetEnemyBid(enemyIndex); }

void LotStatusBehaviour::Entered() {
  IAuctionOffline& room = Controller().RoomOffline();
  room.SetLotStatus(status, lotIndex);
  if (status != LotStatus::FINISHED || lotIndex < Room().GetLotCount() - 1) return;
  room.SetAuctionStatus("FINISHED");  // at which the players' panels leave
  room.SetAuctionStatus("REWARDS_SENT");
}

void LotMoveToNextBehaviour::Entered() {
  GameServices::GetService<SignalDispatcher>().Dispatch(MoveToNextLotSignal{lotIndex});
}

void AuctionControllerBehaviour::Entered() {
  if (actionKind == AuctionControllerActionKind::SET_CAN_GOTO_RESULT_TRUE) Controller().CanGotoResult = true;
}

void PlayerBidBehaviour::Entered() {
  const IAuctionRoom& room = Room();
  if (std::exchange(alreadyPlayed, true) || room.IsOwnLot(room.GetCurrentLotIndex())) return;
  Controller().SetWaitingForPlayerBid();
  SignalStep::Entered();
}

void PlayBehaviour::Entered() {
  if (std::exchange(wasEntered, true)) return;
  Begin();
  playButton->Clicked.Clear();
  playButton->Clicked.Listen(*this, [this] {
    Complete();
    GameServices::GetService<ILobby>().InitAuction("", true, false, "", "");
  });
}

}  // namespace Gavelon
