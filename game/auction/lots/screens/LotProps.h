#pragma once

#include <string>

#include "engine/motion/Animator.h"
#include "engine/ui/Input.h"
#include "engine/ui/WorldView.h"
#include "game/auction/lots/screens/ScanEffect.h"
#include "game/auction/room/IAuctionRoom.h"

// The things that stand in a lot. A prop is a card of the world, with these widgets:
//
//   card          has the LotItem or LotBox, and the Animator; add what must keep its size here, such as a price tag
//     Shadow
//     Body        what the animations move; its pivot is on the floor
//       Picture   the card's collider
//     ItemType    only in a box: receives the item that the box reveals
//
//   for (Card* hit : view.Raycast(finger))
//     if (auto* item = hit->GetObject().Get<LotItem>()) return Inspect(item->Item);
//
// Triggers of all props: "InspectIn" (leads to the state "InspectIdle") and "InspectOut".

namespace Gavelon {

class LotProp : public Component, public ITapTarget {
 public:
  static constexpr float Size = 330;  // of the card and the picture

  Ref<Card> card;
  Ref<Widget> body;
  Ref<Image> picture;
  Ref<Animator> animator;
  bool collected = false;

  // Shows the angle as a slight narrowing, and darkens the prop by its depth: 0 at the front of the room, 1 at the
  // back.
  void Stand(Vector3 position, float angle, float depth);
  // Shakes with a sound, because the player has to wait. Does nothing while another animation runs.
  void Refuse();

 protected:
  // Plays the sound. Rays and taps no longer hit the prop.
  void Retire(std::string_view sound);
};

class LotItem final : public LotProp {
 public:
  Auction::ItemData Item;
  Event<LotItem&> OnItemClicked;

  void InvokeOnItemClicked() { OnItemClicked(*this); }
  void PointerDown(Vector2) override { InvokeOnItemClicked(); }

  std::string Rarity() const;  // empty for an item that the configuration doesn't have
  // Adds a glow with the colour and the emblem of the rarity, and returns it.
  Object& AddHighlight();
  void Collect();
};

class LotBox final : public LotProp {
 public:
  int BoxIndex = 0;  // among the lot's boxes
  Ref<Widget> itemType;
  Ref<ScanEffect> xRayEffect;
  Event<LotBox&> OnBoxClicked;

  void InvokeOnBoxClicked() { OnBoxClicked(*this); }
  void PointerDown(Vector2) override { InvokeOnBoxClicked(); }

  void ActivateXRay(const std::string& itemId);
  void OpenBox(LotItem* revealed);  // null for an empty box
};

// Both log an error and show a placeholder if the configuration or the picture is missing.
LotItem& AddItemProp(Object& parent, const Auction::ItemData& item);
LotBox& AddBoxProp(Object& parent, const std::string& boxId, int boxIndex);

}  // namespace Gavelon
