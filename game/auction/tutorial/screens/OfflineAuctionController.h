#pragma once

#include <memory>
#include <vector>

#include "engine/motion/Timeline.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/auction/tutorial/AuctionRoomOffline.h"

namespace Gavelon {

// Runs the first auction of a new player. The match and its screens are the same as online; the script in
// FirstAuctionScript.cpp plays the server and the opponents.
class OfflineAuctionController final : public AuctionController {
 public:
  static constexpr int FirstAuctionTrophies = 20;
  static constexpr int FirstAuctionRank = 1;

  // Empty while no such match is open.
  static Ref<OfflineAuctionController> GetOfflineInstance() { return instance; }

  // Set them before the scene starts.
  std::vector<OfflineLotConfig> offlineLots;
  Ref<Timeline> playableDirector;

  IAuctionOffline& RoomOffline() const { return *roomOffline; }
  // The next bid is the one that the script waits for. It is reported as such.
  void SetWaitingForPlayerBid() { waitingForPlayerBid = true; }

  bool IsOnboarding() const override { return true; }

  void Created() override;

 private:
  bool ConnectToAuctionRoom(AuctionConnectionService&) override;
  void LogMatchStartedEvent() override {}
  void StoreProgress(const CachedRoom& match) override;
  void LogMatchFinished() override {}

  Task<> Open();
  void ReportBid();

  static inline Ref<OfflineAuctionController> instance;
  std::shared_ptr<AuctionRoomOffline> roomOffline;
  bool waitingForPlayerBid = false;
  int bidCount = 0;  // the player's bids for the current lot
};

}  // namespace Gavelon
