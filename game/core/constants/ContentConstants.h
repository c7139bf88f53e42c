/*
 * Gives names to the ids and types that the code has to recognise in content. They are compared
 * with text from elsewhere, such as the rewardType that RewardConfig copies unchanged from its
 * JSON, so spelling and letter case both count. The naming styles differ between the groups and
 * sometimes within one.
 */
#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Ids and names of content that the code depends on.
struct HardcodedContent {
  static constexpr char JunkCategory[] = "junk";
  static constexpr char MortonCharacter[] = "Morton";
  static constexpr char MortonPortraitAddressable[] = "Characters/Portrait/Morton_Portrait";
  static constexpr char MortonFullAddressable[] = "Characters/Full/Morton_Full";
  static constexpr char MortonQuillName[] = "Morton Quill";
  // This is the id of the power. The feature that unlocks it has another id, "stop", in
  // UnlockId::BidBoom, and the two can't be exchanged.
  static constexpr char PowerBidBoom[] = "bidboom";
  static constexpr char PowerCalculator[] = "calculator";
};

// Compare whole strings, not beginnings: "character" also begins "characterToken", and "pawnGacha"
// also begins "pawnGachaLevel".
struct RewardTypes {
  static constexpr char CITY[] = "city";
  static constexpr char CHARACTER_TOKEN[] = "characterToken";
  static constexpr char CHARACTER[] = "character";
  static constexpr char ITEM[] = "item";
  static constexpr char GACHA[] = "gacha";
  static constexpr char PAWN_GACHA[] = "pawnGacha";
  static constexpr char PAWN_GACHA_LEVEL[] = "pawnGachaLevel";
  static constexpr char CURRENCY[] = "currency";
  static constexpr char AVATARITEM[] = "avatarItem";
};

// Features that milestones unlock.
struct UnlockId {
  static constexpr char Pawnshop[] = "pawnshop";
  static constexpr char Catalog[] = "catalog";
  static constexpr char BidBoom[] = "stop";
  static constexpr char Calculator[] = "calculator";
  static constexpr char Avatar[] = "editAvatar";
  static constexpr char Haul[] = "haul";
  // Written with a hyphen, whereas the reward type for the same kind of thing is "avatarItem".
  static constexpr char AvatarItem[] = "avatar-item";
  static constexpr char League[] = "league";
};

struct StoreTypes {
  static constexpr char BUNDLE[] = "bundle";
  static constexpr char CHAR_BUNDLE[] = "charBundle";
  static constexpr char SCPACK[] = "scpack";
  static constexpr char HCPACK[] = "hcpack";
  static constexpr char DAILY[] = "daily";
  static constexpr char OTHER[] = "other";
  static constexpr char SURPRISE[] = "surprise";
};

// What an item is paid with: a purchase with real money, a watched ad or one of the two game
// currencies.
struct StorePriceTypes {
  static constexpr char IAP[] = "iap";
  static constexpr char ADS[] = "ads";
  static constexpr char SOFT_CURRENCY[] = "softCurrency";
  static constexpr char HARD_CURRENCY[] = "hardCurrency";
};

// Tags use underscores, unlike the camel case of the store and price types above.
struct StoreTagTypes {
  static constexpr char BEST_OFFER[] = "best_offer";
  static constexpr char MOST_POPULAR[] = "most_popular";
};

}  // namespace Gavelon
