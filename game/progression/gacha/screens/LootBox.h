#pragma once

#include <string_view>

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A chest in its four parts, which can fall and open. It is as wide as it is high.
//
//   LootBox& chest = AddLootBox(root, "Chest").Sized(680, 680);
//   chest.Show("wooden");
//   chest.Fall();
//   AddImage(*chest.inside, "Card", "cardback");   // stands in the open chest
class LootBox final : public Widget {
 public:
  Ref<Widget> body;    // all but the shadow
  Ref<Widget> inside;  // between the back and the front
  Ref<Image> shadow, back, front, lid, lock;

  Event<float> Landed;  // with the strength of the impact, up to 1

  void Show(std::string_view asset);  // see GachaChestConfig

  static constexpr double FallSeconds = 0.3;
  void Fall();                // from above the screen, with a bounce
  void SetRattling(bool on);  // something wants to get out
  void Open();                // the lock drops, and then the lid swings back
  void Kick();                // something has shot out of it

 private:
  void Land(float strength);
  void Squash(Vector2 scale);
  void DropLock();
  void SwingLid();

  Tween squashing;
};

LootBox& AddLootBox(WidgetParent parent, std::string name);

}  // namespace Gavelon
