#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <string_view>

#include "engine/data/DateTime.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The client's own data about a stack that is on sale in the pawn shop. A row of the client database.
struct PawnShopTimersDAO {
  std::string TimerId;
  int SlotIndex = 0;  // the shelf's index, plus 1000 for a rented one
  bool IsFastOffer = false;
  int OffersRefused = 0;
  int RenewEnergySpent = 0;  // on the roulette
  int RenewHCSpent = 0;
  DateTime PawnTime;  // local time

  static constexpr std::string_view PrimaryKey = "TimerId";
};
BOOST_DESCRIBE_STRUCT(PawnShopTimersDAO, (),
                      (TimerId, SlotIndex, IsFastOffer, OffersRefused, RenewEnergySpent, RenewHCSpent, PawnTime))

}  // namespace Gavelon
