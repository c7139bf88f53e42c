#pragma once

#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/Cached.h"
#include "game/core/items/IInventoryModel.h"

namespace Gavelon {

class GameApiClient;

// Caches the player's items on the server.
class InventoryModel final : public IInventoryModel, public Owner {
 public:
  InventoryModel(GameApiClient& client, SignalDispatcher& signals);

  Task<std::vector<ItemData>> GetInventoryItems() override;

 private:
  Cached<std::vector<ItemData>> items;
};

}  // namespace Gavelon
