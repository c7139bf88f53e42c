#pragma once

#include <string>

#include "engine/net/Http.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The analytics events for the two outcomes of a call. An empty name sends no event.
struct GameApiEvents {
  const char* Success = "";
  const char* Failed = "";
};

// The event of a failed call includes the server's response. A required update and maintenance send no event.
class GameApiAnalytics {
 public:
  static constexpr GameApiEvents ConfigsDownload = {"configs_downloaded_success", "configs_download_failed"};
  static constexpr GameApiEvents ClaimItem = {"claim_item_success", "claim_item_failed"};
  static constexpr GameApiEvents GetPawnTimerStatus = {"get_pawn_timer_status_success", "get_pawn_timer_status_failed"};
  static constexpr GameApiEvents ReducePawnTimer = {"reduce_pawn_timers_success", "reduce_pawn_timers_failed"};
  static constexpr GameApiEvents PawnItemRequest = {"pawn_item_request_success", "pawn_item_request_failed"};
  static constexpr GameApiEvents PostProfileInfo = {"post_profile_info_success", "post_profile_info_failed"};
  static constexpr GameApiEvents GetProfileInfo = {"get_profile_info_success", "get_profile_info_failed"};
  static constexpr GameApiEvents ReserveAuctionRoom = {"reserve_auction_room_success", "reserve_auction_room_failed"};
  static constexpr GameApiEvents PostClaimDailyAdReward = {"post_claim_daily_ad_reward_success",
                                                           "post_claim_daily_ad_reward_failed"};

  static void LogSuccess(const GameApiEvents& events);
  static void LogFailure(const GameApiEvents& events, const HttpResponse& response);
};

}  // namespace Gavelon
