#pragma once

#include <string>

#include "engine/data/Random.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

struct PawnShopCustomersConfig;

enum class CustomerFace { Idle, Happy, Angry, Suspicious };
enum class PawnShopCustomerExitReaction { ACCEPT, REJECT, OVERTAX };
enum class PawnShopCustomerSayDialogue { MAKE_OFFER, ACCEPT, REJECT, OVERTAX, AFTER_OVERTAX };

// A customer at the counter: a figure with four faces, and a speech bubble.
class PawnShopCustomerUI final : public Component {
 public:
  Ref<Button> button;
  Ref<Image> mainImage;
  Ref<Animator> faceAnimator;
  Ref<Animator> glow;
  Ref<Widget> dialogueHolder;
  Ref<Label> dialogueTxt;

  void Init(const PawnShopCustomersConfig* config);  // null: somebody whom the configuration doesn't know

  void SetFace(CustomerFace face);
  void SetCurrent(bool isCurrent);  // the current one glows, and can be tapped
  // One of several lines. The bubble then stays until the customer has gone.
  void SayDialogue(PawnShopCustomerSayDialogue kind, const std::string& itemId = {}, int offerValue = 0);

  void Enter();                    // appears at the door
  void UpdatePosition(int index);  // walks to this place in the queue; the first is 0
  Task<> Exit(PawnShopCustomerExitReaction reaction);

 private:
  void MoveTo(Vector2 place, float scale);

  std::string pictures;  // the end of their keys
  Random random;
};

PawnShopCustomerUI& AddCustomer(WidgetParent queue);

}  // namespace Gavelon
