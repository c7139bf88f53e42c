#pragma once

#include <vector>

#include "game/auction/lots/screens/CameraMover.h"
#include "game/auction/lots/screens/StorageDisplay.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {

// The row of lots in the scene "AuctionWorld". It builds a display for each lot, opens the current one, shows the
// effects of skills on it, and after its sale moves the camera on and reports that the player is ready.
//
//   sale → 6 s → the camera travels for 1.5 s → 1.5 s → "AUCTION_LOT_READY"
//
// A lot that opens earlier than that cuts these pauses short. In the tutorial, only MoveToNextLotSignal moves on.
class LotController final : public Component {
 public:
  static constexpr float lotWidth = 401;             // metres from one lot to the next
  static constexpr double cameraMoveDuration = 1.5;  // seconds for each lotWidth

  Ref<WorldView> view;
  Ref<CameraMover> cameraMover;
  int currentCollecting = -1;  // the lot whose things the player collects, after the match

  // Logs an error and returns null if the lot has none.
  StorageDisplay* DisplayOf(int lotIndex) const;
  Tween MoveCameraToLotAtIndex(int lotIndex);

  void Started() override;

 private:
  struct PostponedEffect {
    int lotIndex;
    OnLotEffectSignal signal;
  };

  void Subscribe();
  void CreateStorageDisplays();
  void Resume();

  void OpenLot(int lotIndex);
  void OnLotInspect(int lotIndex);
  Task<> HoldZoom();
  void OnLotStarted(int lotIndex);
  void OnLotFinished(int lotIndex, double pause);
  Task<> DoMoveToNextLot(double initialDelay, int lotIndex);

  void OnLotEffect(const OnLotEffectSignal& signal);
  void ApplyLotEffectSignal(int lotIndex, const OnLotEffectSignal& signal);
  void DoPostponedEffectSignal(int lotIndex);

  std::vector<Ref<StorageDisplay>> storageDisplays;
  std::vector<PostponedEffect> postponedEffects;
  TaskGroup pauses;  // of the current phase
  Tween travel;
  int cameraLot = 0;  // where the camera is, or is going
};

}  // namespace Gavelon
