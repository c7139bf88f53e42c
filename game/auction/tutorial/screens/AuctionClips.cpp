#include "game/auction/tutorial/screens/AuctionClips.h"

#include "game/auction/room/AuctionSignals.h"
#include "game/auction/tutorial/screens/OfflineAuctionController.h"
#include "game/core/lobby/ILobby.h"

namespace Gavelon {

static OfflineAuctionController& Match() { return *OfflineAuctionController::GetOfflineInstance(); }

void DoleBehaviour::Entered() { Match().RoomOffline().SetLotDole(Dole); }
void EnemyBidBehaviour::Entered() { Match().RoomOffline().SetEnemyBid(enemyIndex); }

void LotStatusBehaviour::Entered() {
  IAuctionOffline& room = Match().RoomOffline();
  room.SetLotStatus(status, lotIndex);
  if (status != LotStatus::FINISHED || lotIndex < Match().Room().GetLotCount() - 1) return;
  room.SetAuctionStatus("FINISHED");  // at which the players' panels leave
  room.SetAuctionStatus("REWARDS_SENT");
}

void LotMoveToNextBehaviour::Entered() {
  GameServices::GetService<SignalDispatcher>().Dispatch(MoveToNextLotSignal{lotIndex});
}

void AuctionControllerBehaviour::Entered() {
  if (actionKind == AuctionControllerActionKind::SET_CAN_GOTO_RESULT_TRUE) Match().SetCanGotoResult(true);
}

void PlayerBidBehaviour::Entered() {
  const IAuctionRoom& room = Match().Room();
  if (std::exchange(alreadyPlayed, true) || room.IsOwnLot(room.GetCurrentLotIndex())) return;
  Match().SetWaitingForPlayerBid();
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
