#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A small auction between the player and Morton Quill that only looks like one: a script tells it what to show. It
// introduces the powers.
class StagedAuction final : public Component {
 public:
  enum Bidder { Player, Morton };

  Ref<Animator> title;
  Ref<Widget> price;
  std::array<Ref<Widget>, 2> bidders;  // by Bidder
  Ref<Widget> crown;                   // over the leader
  Ref<Image> power;
  Ref<Animator> wreck;  // over Morton, while he can't bid
  std::vector<Ref<Widget>> things;
  std::vector<Ref<Label>> values;  // what each thing is worth
  Ref<Animator> total;
  Ref<Animator> stamp;

  // Hides the title, and what an earlier performance has left.
  void Begin();
  void Bid(Bidder bidder, int value);
  void ThrowBomb();
  void AddUp();
  void Sell();

 private:
  Task<> FlyBomb();
  Task<> ShowValues();
  void SetTrigger(const Ref<Widget>& widget, std::string_view trigger);

  TaskGroup performance;
};

StagedAuction& AddStagedAuction(WidgetParent parent, const std::string& powerId);

}  // namespace Gavelon
