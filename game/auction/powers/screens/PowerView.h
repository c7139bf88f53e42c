#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

class PlayerUIPowersController;
class PowerView;

// On the SignalBoard for as long as the view exists.
struct PowerViewSignal {
  Ref<PowerView> self;
};

// What everybody sees when a power fires: its icon flies from the player's panel to the middle, and a bomb on to its
// target. One line says who did what; a second one asks for a target, or shows the calculator's value to its user.
// PowerController calls it, and cancels the tasks at the end of the lot. A player without a panel gets no feedback.
class PowerView final : public Component {
 public:
  struct MessageLine {
    Ref<Animator> animator;
    Ref<Label> text;

    void SetShown(bool isShown) const;
  };

  Ref<Widget> feedback;  // the parent of the icons and lines
  Ref<Animator> FXIntroAnimation;
  Ref<Widget> Center;
  MessageLine powerInfo, priceInfo;
  Ref<Button> StopPowerSelectionTouchArea;
  Ref<Animator> auctionUIAnimator;
  Ref<Animator> bidButtonEffectAnimator;

  void PlayPowerFeedback(const std::string& playerId, const std::string& powerId, int cooldownDurationMs);
  Task<> PlayerEffectFeedback(const std::string& sourcePlayerId, const std::string& targetPlayerId,
                              const std::string& powerId, int durationMs, std::int64_t valueInt);
  void RemoveEffectFeedback(const std::string& sourcePlayerId, const std::string& targetPlayerId,
                            const std::string& powerId);

  void ShowSelectBidBoomEnemyMessage();
  void EnableEnemySelection(std::span<const std::string> affectedEnemiesIds);
  void DisableEnemySelection();
  Task<> EnemyAffectedByPowerMessage();

  void Started() override;
  void Destroyed() override;

 private:
  using Slot = PlayerUIPowersController;

  void FindSlots();
  Slot* SlotOf(std::string_view playerId) const;
  bool IsLocal(std::string_view playerId) const { return playerId == localPlayerId; }

  Task<> CalculatorFeedback(Ref<Slot> source, Ref<Slot> target, std::int64_t value);
  Task<> StopFeedback(Ref<Slot> source, Ref<Slot> target, int durationMs);
  void SayWhoStopsWhom(const std::string& sourceId, const std::string& targetId);
  Image& Launch(const std::string& powerId, const Slot& source, std::string_view introTrigger);
  void Land(Image& icon);

  std::string localPlayerId;
  std::vector<Ref<Slot>> playerUiPowerControllers;
  int iconsInFlight = 0;
  std::shared_ptr<const PowerViewSignal> published;
};

}  // namespace Gavelon
