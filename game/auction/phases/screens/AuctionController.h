#pragma once

#include <memory>
#include <string>

#include "engine/core/Object.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

class AuctionConnectionService;
class WaitingForOtherPlayersUI;
struct CachedRoom;

// Runs one match: it holds the room, opens and closes the screens of each phase, and forwards the player's bids and
// emoji. It lives in the match's scene, and every screen of the match finds the room through it.
//
//   IAuctionRoom& room = AuctionController::GetInstance()->Room();
//
//   waiting room, players' cards → for each lot: inspecting, bidding, the sale → collecting → results
//
// - The server sets the pace. A lot that opens cuts the pauses of the previous one short and closes its screens.
// - A lost connection and failed rewards lead to the router.
// - A match without a server derives from this class, and drives its room itself.
class AuctionController : public Component {
 public:
  // Empty while no match scene is open.
  static Ref<AuctionController> GetInstance() { return instance; }

  // In seconds.
  static constexpr double matchmakingTime = 4;        // the players' cards stay
  static constexpr double auctionInspectDelay = 2;    // from a lot's opening to its screens
  static constexpr double AuctioneerFinishDelay = 2;  // from a sale to its panel
  static constexpr double LotFinishedDelay = 4;       // the panel stays

  // The room keeps its last state after the match, for the results.
  IAuctionRoom& Room() const { return *room; }
  bool IsLocalPlayer(const PlayerData& player) const;
  // The id for ShowPlayerAvatar.
  std::string GetPlayerAvatarId(const PlayerData& player) const;
  // Finishes when the opponents' pictures have been drawn.
  const Task<>& OpponentAvatars() const { return opponentAvatars; }

  virtual bool IsOnboarding() const { return false; }
  // While this is false, a collected lot waits.
  virtual bool CanGotoResult() const { return true; }
  virtual void SetCanGotoResult(bool) {}

  // The rest of the scene. It stays inactive if there is no room.
  Ref<Object> content;
  Ref<WaitingForOtherPlayersUI> waitingPanel;
  int currentCollecting = -1;  // the index of the lot that is being collected

  void Created() override;
  void Destroyed() override;

 protected:
  // Sets `room`. Returns true if the online set-up (the intro, readiness, the ways to the router) must not follow.
  virtual bool ConnectToAuctionRoom(AuctionConnectionService& connectionService);
  virtual void LogMatchStartedEvent();
  // What the match has earned, before the player collects it: a kill may come meanwhile.
  virtual void StoreProgress(const CachedRoom& match);
  virtual void LogMatchFinished();

  std::shared_ptr<IAuctionRoom> room;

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

  static inline Ref<AuctionController> instance;
  Task<> opponentAvatars;
  int shownLot = -1;
  TaskGroup lotPauses;  // of the lot that is shown
  bool isAuctionUILoaded = false;
};

// The room of the running match, for all that lives in it.
inline IAuctionRoom& Room() { return AuctionController::GetInstance()->Room(); }

}  // namespace Gavelon
