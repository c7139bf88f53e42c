#pragma once

#include "game/auction/hud/HudSignals.h"
#include "game/auction/lots/LotSignals.h"
#include "game/auction/results/CollectSignals.h"
#include "game/auction/tutorial/IAuctionOffline.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/onboarding/screens/TutorialClips.h"

// The clips of the first auction. Those that act on the match belong to the script of an OfflineAuctionController.
namespace Gavelon {

// ---- what a server and the opponents would do ----

class DoleBehaviour final : public TimelineClip {
 public:
  explicit DoleBehaviour(int count) : Dole(count) {}
  void Entered() override;

 private:
  int Dole;  // 1: going once, 2: going twice
};

class EnemyBidBehaviour final : public TimelineClip {
 public:
  explicit EnemyBidBehaviour(int index) : enemyIndex(index) {}
  void Entered() override;

 private:
  int enemyIndex;
};

// Ends the match when the last lot is FINISHED, if that lot is named by its index.
class LotStatusBehaviour final : public TimelineClip {
 public:
  explicit LotStatusBehaviour(LotStatus newStatus, int index = IAuctionOffline::CurrentLot)
      : status(newStatus), lotIndex(index) {}
  void Entered() override;

 private:
  LotStatus status;
  int lotIndex;
};

// Moves the camera.
class LotMoveToNextBehaviour final : public TimelineClip {
 public:
  explicit LotMoveToNextBehaviour(int index) : lotIndex(index) {}
  void Entered() override;

 private:
  int lotIndex;
};

enum class AuctionControllerActionKind { SET_CAN_GOTO_RESULT_TRUE };  // a collected lot no longer waits for the script

class AuctionControllerBehaviour final : public TimelineClip {
 public:
  explicit AuctionControllerBehaviour(AuctionControllerActionKind kind) : actionKind(kind) {}
  void Entered() override;

 private:
  AuctionControllerActionKind actionKind;
};

// ---- what the player does ----

// Completed by a bid. Doesn't wait if the player leads already.
class PlayerBidBehaviour final : public SignalStep<OnBidButtonClicked> {
 public:
  using SignalStep::SignalStep;
  void Entered() override;

 private:
  bool alreadyPlayed = false;
};

using WaitLotCollectStartBehaviour = SignalStep<OnLotCollectStart, PlainClip>;
using WaitLotCollectAllBehaviour = SignalStep<OnLotCollectAll>;

// Completed by this item, or by the last one of the lot. No id stands for any item.
class WaitCollectItemBehaviour final : public SignalStep<OnCollectItemSignal> {
 public:
  WaitCollectItemBehaviour(OnboardingPlayableAsset asset, std::string id)
      : SignalStep(std::move(asset)), itemId(std::move(id)) {}

 protected:
  bool IsMet(const OnCollectItemSignal& collected) const override {
    return itemId.empty() || collected.Item.Id == itemId || collected.LastItem;
  }

 private:
  std::string itemId;
};

// ---- in the lobby ----

using GoToAuctionOnlinePlayableBehaviour = SignalStep<OnOpenCitySelect, PlainClip>;

// Turns a button into one that starts the first auction.
class PlayBehaviour final : public PlainClip {
 public:
  explicit PlayBehaviour(Ref<Button> button) : playButton(std::move(button)) {}
  void Entered() override;

 private:
  Ref<Button> playButton;
  bool wasEntered = false;
};

}  // namespace Gavelon
