#include "game/auction/lots/screens/StorageDisplay.h"

#include <ranges>
#include <utility>

#include "engine/core/Console.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/lots/LotSignals.h"
#include "game/auction/lots/screens/RarityIndicator.h"

namespace Gavelon {

// ---- the lot's contents ----

void StorageDisplay::Distribute(const IAuctionRoom& itsRoom, int itsLotIndex) {
  room = &itsRoom;
  lotIndex = itsLotIndex;
  DestroyCurrentItems();
  const int seed = room->GetLotRandomSeed(lotIndex);
  LogInfo("Random Seed: " + std::to_string(seed));

  std::vector<LotProp*> props;
  for (const Auction::ItemData& item : room->GetItemIds(lotIndex)) props.push_back(&AddItem(item));
  for (const Auction::BoxData& box : room->GetBoxes(lotIndex)) props.push_back(&AddBox(box.BoxId));
  std::vector<PropSize> sizes(lotItems.size(), floor.item);
  sizes.resize(props.size(), floor.box);
  for (const auto& [prop, position, angle] : CenterRows(LayOutLot(sizes, seed, floor)))
    props[prop]->Stand(position, angle, 0.5f + position.z / floor.depth);
}

LotItem& StorageDisplay::AddItem(const Auction::ItemData& data) {
  LotItem& item = AddItemProp(*propGroup, data);
  item.OnItemClicked.Listen(*this, [this](LotItem& clicked) { OnItemClicked(clicked); });
  return *lotItems.emplace_back(item);
}

LotBox& StorageDisplay::AddBox(const std::string& boxId) {
  LotBox& box = AddBoxProp(*propGroup, boxId, int(lotBoxes.size()));
  box.OnBoxClicked.Listen(*this, [this](LotBox& clicked) { OnBoxClicked(clicked); });
  return *lotBoxes.emplace_back(box);
}

void StorageDisplay::DestroyCurrentItems() {
  propGroup->DestroyChildren();
  lotItems.clear();
  lotBoxes.clear();
}

// ---- the door ----

void StorageDisplay::Open() {
  if (!std::exchange(wasOpened, true)) animator->SetTrigger("open");
}

void StorageDisplay::ShowSale(std::string_view trigger) {
  Localize(*soldText, room->IsOwnLot(lotIndex) ? "LotYours" : room->GetLotOwner(lotIndex) ? "LotSold" : "LotUnsold");
  animator->SetTrigger(trigger);
}

// ---- skills ----

void StorageDisplay::ApplyHighlightEffect(std::span<const std::string> itemIds) {
  LayoutRandom rnd(room->GetLotRandomSeed(lotIndex));
  for (const std::string& id : itemIds) {
    std::vector<Ref<LotItem>> copies = lotItems;
    std::erase_if(copies, [&](const Ref<LotItem>& item) { return item->Item.Id != id; });
    if (copies.empty()) continue;
    const Ref<LotItem> chosen = copies[std::size_t(rnd.Next(0, int(copies.size())))];
    instantiatedEffects.emplace_back(chosen->AddHighlight());
    ShowRarity(chosen);
  }
}

Task<> StorageDisplay::ShowRarity(Ref<LotItem> item) {
  const Ref<RarityIndicator> indicator = AddRarityIndicator(*item->card);
  // It is as large at the back of the room as at the front, and no other thing covers it.
  const float scale = 0.85f * LotProp::Size / item->card->ScreenBounds().width;
  indicator->GetObject().Scale = {scale, scale, 1};
  indicator->GetObject().GetWidget()->Order = 0;
  co_await indicator->ShowRarity(item->Rarity());
  indicator->DestroyComponent();
}

void StorageDisplay::ApplyXRayEffect(std::span<const XRayItem> xrayItems) {
  for (const XRayItem& entry : xrayItems)
    for (const Ref<LotBox>& box : lotBoxes)
      if (box->BoxIndex == entry.index) box->ActivateXRay(entry.itemId);
}

void StorageDisplay::RemoveHighlightEffect() {
  for (const Ref<Object>& effect : std::exchange(instantiatedEffects, {}))
    if (effect) effect->Destroy();
}

// ---- collecting ----

bool StorageDisplay::CanCollect(const LotProp& prop) const {
  return collecting && !prop.collected && room->GetAuctionStatus() == AuctionStatus::REWARDS;
}

void StorageDisplay::OnItemClicked(LotItem& item) {
  LogInfo(item.GetObject().Name + " Clicked!");
  if (!CanCollect(item)) return;
  item.Collect();
  std::erase(lotItems, Ref<LotItem>(item));
  AnnounceCollected(item.Item, item);
}

void StorageDisplay::OnBoxClicked(LotBox& box) {
  LogInfo(box.GetObject().Name + " Clicked!");
  if (CanCollect(box)) OpenBox(box);
}

// The room tells what a box holds only after the sale, so it is read now.
void StorageDisplay::OpenBox(LotBox& box) {
  const std::vector<Auction::BoxData> boxes = room->GetBoxes(lotIndex);
  const auto index = std::size_t(box.BoxIndex);
  const Auction::ItemData content = index < boxes.size() ? boxes[index].Item : Auction::ItemData();
  box.OpenBox(content.Id.empty() ? nullptr : &AddItem(content));
  std::erase(lotBoxes, Ref<LotBox>(box));
  if (IsEmpty()) AnnounceCollected(content, box);
}

void StorageDisplay::AnnounceCollected(const Auction::ItemData& item, const LotProp& prop) const {
  const Vector2 point = prop.card->ScreenPosition();
  GameServices::GetService<SignalDispatcher>().Dispatch(OnCollectItemSignal{item, {point.x, point.y}, IsEmpty()});
}

}  // namespace Gavelon
