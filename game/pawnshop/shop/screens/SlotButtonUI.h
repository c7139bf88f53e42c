#pragma once

#include <string>

#include "engine/core/Scenes.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/core/screens/RarityBadge.h"
#include "game/pawnshop/shop/PawnShopRecords.h"

namespace Gavelon {

// A place on the pawn shop's shelves. It is free, holds a stack that is on sale, or is locked: a rented place that the
// player doesn't have at the moment is hidden.
class SlotButtonUI final : public Component {
 public:
  Ref<Button> addItemButton;
  Ref<Image> board;
  Ref<Image> thumbnailImage;
  Ref<Label> amountText;
  Ref<RarityBadge> rarityBadge;
  Ref<Animator> animator;

  // Call it once, first.
  void Init(std::string slotType);

  // Shows a stack. An unknown item leaves an anonymous parcel.
  void SetItem(std::string_view itemId, int amount);
  void Lock() { GetObject().SetActive(false); }
  void Unlock() { GetObject().SetActive(true); }

  const std::string& SlotType() const { return type; }
  bool IsTemporary() const { return type == SlotTypes::Temporary; }
  bool IsLocked() const { return !GetObject().IsSelfActive(); }
  bool IsFree() const { return !IsLocked() && !isSelling; }

 private:
  std::string type = SlotTypes::Permanent;
  bool isSelling = false;
};

extern const Template SlotButton;
inline constexpr Vector2 SlotButtonSize{340, 372};

}  // namespace Gavelon
