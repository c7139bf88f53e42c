#pragma once

#include "engine/data/Json.h"
#include "localservices/Transaction.h"

namespace LocalServices {

// Takes the gems for one pack of this power of the content, and adds its uses to the player's.
void BuyPowerPack(Player& player, JsonNode power, const Transaction& transaction);

}  // namespace LocalServices
