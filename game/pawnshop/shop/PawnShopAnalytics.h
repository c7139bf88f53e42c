#pragma once

#include <boost/describe/enum.hpp>

#include "game/pawnshop/shop/PawnShopRecords.h"

namespace Gavelon {

enum class NegotiationResult { Sold, Refused, Overtax };
BOOST_DESCRIBE_ENUM(NegotiationResult, Sold, Refused, Overtax)

// The analytics of what happens to a stack in the pawn shop. For an item that the configuration doesn't know, an event
// is skipped with a line in the log.
struct PawnShopAnalytics {
  static void LogItemPlaced(const ItemSellingStatus& stack);
  static void LogItemSoldV2(const SellTimerStatus& timer, int trophiesEarned);
  static void LogPawnShopNegotiation(const SellTimerStatus& timer, NegotiationResult result);

  // Of the older sales
  static void LogItemSold(const SellTimerStatus& timer);
  static void LogOfferRefused(const SellTimerStatus& timer);
};

}  // namespace Gavelon
