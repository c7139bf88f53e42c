#pragma once

#include <memory>
#include <string>

#include "engine/core/Object.h"
#include "game/auction/match/screens/Match.h"

namespace Gavelon {

class AuctionConnectionService;
class WaitingForOtherPlayersUI;
struct CachedRoom;

// Runs one match: it takes the room, opens and closes the screens of each phase, and forwards the player's bids and
// emoji. It lives in the match's scene.
//
//   waiting room, players' cards → for each lot: inspecting, bidding, the sale → collecting → results
//
// - The server sets the pace. A lot that opens cuts the pauses of the previous one short and closes its screens.
// - A lost connection and failed rewards lead to the router.
// - A match without a server derives from this class, and drives its room itself.
class AuctionController : public Match {
 public:
  static constexpr double matchmakingTime = 4;  // seconds for which the players' cards stay

  // The rest of the scene. It stays inactive if there is no room.
  Ref<Object> content;
  Ref<WaitingForOtherPlayersUI> waitingPanel;

  void Created() override;
  void Destroyed() override;

 protected:
  // Sets `room`. Returns true if the online set-up (the intro, readiness, the ways to the router) must not follow.
  virtual bool ConnectToAuctionRoom(AuctionConnectionService& connectionService);
  virtual void LogMatchStartedEvent();
  // What the match has earned, before the player collects it: a kill may come meanwhile.
  virtual void StoreProgress(const CachedRoom& match);
  virtual void LogMatchFinished();

 private:
  void StartOnlineMatch();
  void Subscribe();
  void ResumeCurrentLot();
  Task<> RequestOpponentAvatars();
  Task<> PlayIntro();

  void OnBidButtonClicked();
  void OnLotInspect(int lotIndex);
  void OnLotStarted(int lotIndex);
  void OnLotFinished(int lotIndex);
  void EnterLot(int lotIndex);
  void UnloadLotScreens();
  bool IsLotIn(int lotIndex, LotStatus status) const;
  Task<> LoadInspectUI(int lotIndex);
  void LoadAuctionUI();
  Task<> ShowSale(int lotIndex);
  Task<> RunEndgameFlow();

  int shownLot = -1;
  TaskGroup lotPauses;  // of the lot that is shown
  bool isAuctionUILoaded = false;
};

}  // namespace Gavelon
