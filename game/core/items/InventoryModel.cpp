#include "game/core/items/InventoryModel.h"

#include "framework/core/logging/KvDebug.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"

namespace Gavelon {

// An entry that we can't read, say of a condition that only newer games know, hides no other.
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
  const auto take = [this](const auto& answer) {
    if (const JsonNode storage = answer.message["storage"]) items.Put(ReadItems(storage), answer.asked);
  };
  signals.AddListener<GetProfileResponseSignal>(*this, take);
  signals.AddListener<InventoryAndCurrenciesSignal>(*this, take);
  signals.AddListener<InvalidateInventoryItems>(*this, [this](const auto&) { items.Invalidate(); });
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
