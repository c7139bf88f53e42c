#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/characters/roster/CharacterModel.h"
#include "game/store/StoreDao.h"
#include "game/store/StoreItemConfig.h"

// Which offers the store lists, and how often one may be bought. `now` is UTC; only the weekday follows the device.

namespace Gavelon {

// Copies of the offers that are on sale, by priority, with their new mark and with the end of their time window as end
// date. Listing an offer for the first time starts that window. Without a rank, offers with a rank rule are left out.
std::vector<StoreItemConfig> ListOffers(const StoreRepository& offers, std::optional<int> rank, DateTime now,
                                        StoreDao& rows);

// Whether the player has a use for each of its rewards. They have none for a bidder whom they own, or for tokens that
// no further level needs. Without a roster, an offer of a bidder is of no use.
bool IsUseful(const StoreItemConfig& offer, const Roster* roster, const CharacterRepository& characters);

// The pack of this type that gives the least of the wanted reward above its amount; null when there is none. Offers
// that aren't on sale count too.
const StoreItemConfig* FindBestPack(const StoreRepository& offers, const RewardConfig& wanted, std::string_view type);

// The daily limit, by UTC days.
bool IsAvailableToPurchase(const StoreItemConfig& offer, DateTime now, const StoreDao& rows);
void CountPurchase(const StoreItemConfig& offer, DateTime now, StoreDao& rows);
void ReachLimit(const StoreItemConfig& offer, DateTime now, StoreDao& rows);  // it was reached on another device

}  // namespace Gavelon
