#pragma once

#include <span>
#include <vector>

#include "engine/ui/Label.h"
#include "game/auction/lots/LotLayout.h"
#include "game/auction/lots/screens/LotProps.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {

// The storage unit of one lot, with the lot's items and boxes on its floor. During the match it shows the effects of
// skills. Afterwards, while `collecting` is set, a tap opens a box or picks up an item and sends OnCollectItemSignal.
//
// The triggers of its animator:
//   "open"             the padlock jumps off and the door rises; ends in the state "Open"
//   "sold"             the door falls and gets its sign
//   "reconnectWinner"  the same at once, for a lot that the player won before a restart
//   "collect"          opens the door, whatever its state
class StorageDisplay final : public Component {
 public:
  // Set by AddStorageRoom.
  Floor floor;
  Ref<Object> interior;
  Ref<Object> propGroup;  // its origin is the middle of the floor
  Ref<Label> soldText;
  Ref<Animator> animator;

  bool collecting = false;

  // Builds the props of the lot and lays them out. The room must outlive the display.
  void Distribute(const IAuctionRoom& itsRoom, int itsLotIndex);

  // What is still on the floor, in the room's order. Items that came out of boxes are last.
  const std::vector<Ref<LotItem>>& Items() const { return lotItems; }
  const std::vector<Ref<LotBox>>& Boxes() const { return lotBoxes; }
  bool IsEmpty() const { return lotItems.empty() && lotBoxes.empty(); }

  // The room behind a closed door isn't drawn. This draws it anyway, so that its pictures are ready when the door
  // opens.
  void DrawAhead() { interior->Motion.Opacity = 1; }
  void Open();  // only the first call counts
  void ShowSale(std::string_view trigger = "sold");

  // Marks one item for each id; of several copies, the same one on every client.
  void ApplyHighlightEffect(std::span<const std::string> itemIds);
  void ApplyXRayEffect(std::span<const XRayItem> xrayItems);
  void RemoveHighlightEffect();

 private:
  LotItem& AddItem(const Auction::ItemData& data);
  LotBox& AddBox(const std::string& boxId);
  void DestroyCurrentItems();
  Task<> ShowRarity(Ref<LotItem> item);

  bool CanCollect(const LotProp& prop) const;
  void OnItemClicked(LotItem& item);
  void OnBoxClicked(LotBox& box);
  void OpenBox(LotBox& box);
  void AnnounceCollected(const Auction::ItemData& item, const LotProp& prop) const;

  const IAuctionRoom* room = nullptr;
  int lotIndex = 0;
  bool wasOpened = false;
  std::vector<Ref<LotItem>> lotItems;
  std::vector<Ref<LotBox>> lotBoxes;
  std::vector<Ref<Object>> instantiatedEffects;
};

}  // namespace Gavelon
