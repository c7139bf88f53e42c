#pragma once

#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/Cached.h"
#include "game/core/items/IInventoryModel.h"

namespace Gavelon {

class GameApiClient;

// The player's items as the server has told them last.
class InventoryModel final : public IInventoryModel, public Owner {
 public:
  InventoryModel(GameApiClient& client, SignalDispatcher& signals);

  Task<std::vector<ItemData>> GetInventoryItems() override;

 private:
  Cached<std::vector<ItemData>> items;
};

}  // namespace Gavelon
