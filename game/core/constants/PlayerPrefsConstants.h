/*
 * Lists the keys under which the game keeps small pieces of state on the device between runs. The
 * value is what ties a constant to stored data: after a change the game no longer finds what was
 * saved under the old key, and a player could see a finished onboarding again. The keys share one
 * store, so a new one must differ from all those present.
 */
#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// The game's keys in KvPlayerPrefs.
struct PlayerPrefsConstants {
  // The stored key is "SESSION_COUNT", without the "ER" of the identifier.
  static constexpr char SESSION_COUNTER[] = "SESSION_COUNT";
  static constexpr char HAS_SHOWN_TUTORIAL[] = "HAS_SHOWN_TUTORIAL";
  static constexpr char CURRENT_TUTORIAL_STEP[] = "CURRENT_TUTORIAL_STEP";
  // Keys in capitals and keys in camel case stand side by side from here on. Making them uniform
  // would orphan the stored values.
  static constexpr char HAS_SHOWN_CHAR_ONBOARDING[] = "HasShownCharacterOnboarding";
  static constexpr char HAS_SHOWN_BIDBOOM_ONBOARDING[] = "HasShownBidBoomOnboarding";
  static constexpr char HAS_SHOWN_CALCULATOR_ONBOARDING[] = "HasShownCalculatorOnboarding";
  static constexpr char HAS_SHOWN_PAWNSHOP_ONBOARDING[] = "HasShownPawnShopOnboarding";
  static constexpr char HAS_SHOWN_AVATAR_ONBOARDING[] = "HasShownAvatarOnboarding";
  static constexpr char HAS_SHOWN_LEAGUE_ONBOARDING[] = "HasShownLeagueOnboarding";
  static constexpr char HAS_SHOWN_GACHA_INTRO[] = "HasShownGachaIntro";
  // The doubled "Shop" is part of the key, here and in the next one.
  static constexpr char PAWNSHOP_ONBOARDING_VESK_HELP_CASE1[] = "PawnshopShopVeskHelperCase1";
  static constexpr char PAWNSHOP_ONBOARDING_VESK_HELP_CASE2[] = "PawnshopShopVeskHelperCase2";
  static constexpr char HAS_SHOWN_HAUL_TRUCK_ONBOARDING[] = "HasShownHaulTruckOnboarding";
  static constexpr char UNLOCK_LEVEL_DIALOG_ONBOARDING[] = "UnlockLevelDialog";
  static constexpr char RATED_VERSION[] = "RatedVersion";
  static constexpr char HAS_RATED_KEY[] = "HasRated";
  static constexpr char IS_FIRST_TIME_RATING[] = "IsFirstTimeRating";
  // A prefix rather than a whole key: a door with the key "abc" is stored under
  // "HasClickedFakeDoor-abc", so each door has a flag of its own.
  static constexpr char HAS_CLICKED_FAKE_DOOR[] = "HasClickedFakeDoor-";  // followed by the door's key
  static constexpr char LAST_SHOWN_NEWS_VERSION[] = "lastShownNewsVersion";
  static constexpr char CURRENT_AUCTION[] = "CURRENT_AUCTION";
  static constexpr char LAST_ROOM_ID[] = "LAST_ROOM_ID";
  static constexpr char LAST_PAWN_DIRECT_SALE_DATETIME[] = "LAST_PAWN_DIRECT_SALE_DATETIME";
  // The key ends at "AVATAR", though the identifier goes on with "ITEM".
  static constexpr char HAS_NEW_AVATAR_ITEM[] = "HAS_NEW_AVATAR";
  static constexpr char LAST_SHOWN_CITY_UNLOCK[] = "LAST_SHOWN_CITY_UNLOCK";
  static constexpr char USED_SOCIAL_LOGIN_SCREEN[] = "USED_SOCIAL_LOGIN_SCREEN";
  static constexpr char SHOULD_RETRY_CLAIM_AD_REWARD[] = "ShouldRetryClaimAdReward";
  static constexpr char UNSENT_AVATAR[] = "UnsentAvatar";
  static constexpr char EARNED_CLAIMS[] = "EarnedClaims";
  static constexpr char FIRST_SESSION_DATE[] = "localNotification_firstSessionDt";
  static constexpr char LAST_SESSION_DATE[] = "localNotification_lastSessionDt";
  static constexpr char LAST_GAME_USER_ID[] = "LAST_GAME_USER_ID";  // whose data this device holds
  // Describes the same user as the id above, so the two belong together.
  static constexpr char LAST_GAME_USER_IS_GUEST[] = "LAST_GAME_USER_IS_GUEST";
};

// The keys of the league analytics.
struct AnalyticsRakingConstants {
  static constexpr char CountOfPlayedAuction[] = "count_of_played_auction";
  static constexpr char LastCountPlayedAuctionLeagueId[] = "last_count_played_auction_league_id";
  // The identifier says id and the key says date. The constants test pins this spelling.
  static constexpr char LastPrizedId[] = "last_prized_date";
  static constexpr char ShouldLogStartLeague[] = "should_log_start_league";
  static constexpr char EndDateCurrentPlayerLeague[] = "end_date_current_player_league";
};

}  // namespace Gavelon
