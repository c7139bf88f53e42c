#include "game/core/items/InventoryModel.h"

#include "framework/core/logging/KvDebug.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/items/InventoryItemData.h"

namespace Gavelon {

// Skips an unreadable entry, such as one with a condition that only newer versions know, and keeps the others.
static std::vector<ItemData> ReadItems(JsonNode storage) {
  std::vector<ItemData> items;
  items.reserve(storage.Size());
  for (const JsonNode node : storage.Items()) {
    try {
      auto stored = FromJson<InventoryItemData>(node);
      if (stored.quantity > 0)
        items.emplace_back(std::move(stored.itemId), stored.quantity, stored.haulQuantity, stored.state);
    } catch (const JsonError& error) {
      KvDebug::LogError(Format("Left out \"{0}\" of the inventory: {1}", node["itemId"].Text(), error.what()));
    }
  }
  return items;
}

InventoryModel::InventoryModel(GameApiClient& client, SignalDispatcher& signals)
    : items([&client] { return client.GetProfile(); }) {
  signals.AddListener<GetProfileResponseSignal>(*this, [this](const GetProfileResponseSignal& response) {
    // Without "storage" the player owns nothing, but such a response doesn't replace items that are fresh.
    const JsonNode storage = response.message["storage"];
    if (storage || !items.IsFresh()) items.Put(ReadItems(storage), response.sentAt);
  });
  signals.AddListener<InventoryAndCurrenciesSignal>(*this, [this](const InventoryAndCurrenciesSignal& response) {
    if (const JsonNode storage = response.message["storage"]) items.Put(ReadItems(storage), response.sentAt);
  });
  signals.AddListener<InvalidateInventoryItems>(*this, [this] { items.Invalidate(); });
  signals.AddListener<InvalidateInventoryAndCurrenciesSignal>(*this, [this] { items.Invalidate(); });
  items.OnRequestFailure.Listen(*this, [this](const auto& failure) { OnRequestFailure(failure); });
}

Task<std::vector<ItemData>> InventoryModel::GetInventoryItems() {
  try {
    co_return *co_await items.GetFresh();
  } catch (const RequestFailureException&) {
    co_return {};
  }
}

}  // namespace Gavelon
