#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/core/items/ItemQualityState.h"

// What the pawn shop's screens work with.

namespace Gavelon {

// A stack on sale, and the customer who would like it.
struct SellTimerStatus {
  std::string TimerId;
  std::string ItemId;
  ItemQualityState ItemState = ItemQualityState::WORN;
  int Quantity = 0;
  DateTime TimerEnd;  // UTC; from then on, the customer may come to the counter
  std::string CustomerId;
  int OfferValue = 0;  // for the whole stack
  int MoreOfferCost = 0;
  int BestOfferCost = 0;
  int NextOfferCount = 0;  // spins of the wheel so far

  // Known only to this device
  int SlotIndex = -1;  // the shelf's code: see SlotCodes.h
  bool FastOffer = false;
  int OffersRefused = 0;
  int RenewEnergySpent = 0;
  int RenewHCSpent = 0;
  DateTime PawnTime;  // this device's local time

  bool IsFinished(DateTime now) const { return now > TimerEnd; }
};

struct SlotTypes {
  static constexpr char Permanent[] = "permanent";
  static constexpr char Temporary[] = "temporary";  // rented for an ad
};

// A stack that goes onto a shelf.
struct ItemSellingStatus {
  std::string Id;
  int Quantity = 0;
  int SlotIndex = 0;
  ItemQualityState State = ItemQualityState::WORN;
  std::string SlotType = SlotTypes::Permanent;
  std::optional<SellTimerStatus> TimerStatus;  // once it is on sale
};

// The customers at the counter.
struct PawnShopStatus {
  std::vector<std::string> itemStatusesQueue;  // the ids of their timers, the first in line first
  std::optional<DateTime> queueExpiration;     // UTC; when the next one comes; none: no countdown
};

struct PawnShopResponse {
  PawnShopStatus pawnshop;
  bool notEnoughSlots = false;
  bool notEnoughItemsOnSale = false;
  bool hasExpired = false;
};

// What a sale has brought besides money.
struct RankProgression {
  int trophiesEarned = 0;
  int ranksEarned = 0;
};
BOOST_DESCRIBE_STRUCT(RankProgression, (), (trophiesEarned, ranksEarned))

struct ClaimResult {
  RankProgression rankProgression;
};

}  // namespace Gavelon
