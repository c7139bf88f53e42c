#pragma once

#include <string_view>

#include "game/Gavelon.h"

namespace Gavelon {

// Declares the enumeration, and its names as one text. BOOST_DESCRIBE_ENUM can't: it takes at most 52 values.
#define DEFINE_ONBOARDING_ACTIONS(...)          \
  enum class OnboardingActions { __VA_ARGS__ }; \
  inline constexpr std::string_view OnboardingActionNames = #__VA_ARGS__;

// The steps of the tutorial's funnel. The analytics receive both the name and the number of each, so add new steps at
// the end only.
// clang-format off
DEFINE_ONBOARDING_ACTIONS(
    Unassigned,
    // from 1
    FTUEIntro_AcceptGDPR, FTUEIntro_TapFacebook, FTUEIntro_LogInFacebook, FTUEIntro_TapApple, FTUEIntro_LogInApple,
    FTUEIntro_Play,
    // from 7
    FTUEAuct1_MortonPresent, FTUEAuct1_MortonAnim, FTUEAuct1_AuctionStart, FTUEAuct1_InspectTap,
    FTUEAuct1_InspectSwipe, FTUEAuct1_MissBid1, FTUEAuct1_Bid1, FTUEAuct1_Bid2, FTUEAuct1_MortonLetWin,
    FTUEAuct1_OptionalBid1, FTUEAuct1_OptionalBid2, FTUEAuct1_OptionalBid3, FTUEAuct1_OptionalMissBid,
    FTUEAuct1_MortonTease, FTUEAuct1_CollectItems, FTUEAuct1_GotEpic, FTUEAuct1_MortonLuck, FTUEAuct1_MortonNextTime,
    FTUEAuct1_Results, FTUEAuct1_LevelUpMsg, FTUEAuct1_LevelUp, FTUEAuct1_DialogSell, FTUEAuct1_DialogPawn,
    FTUEAuct1_SellAD,
    // from 31
    FTUEBlocked_Pawn, FTUEBlocked_Catalog,
    // from 33
    FTUEHUB_Welcome, FTUEHUB_Gacha, FTUEHUB_Avatar, FTUEHUB_MissAvatar, FTUEHUB_Assist, FTUEHUB_Store, FTUEHUB_Play,
    FTUEHUB_Goals,
    // from 41
    FTUEPower_BBoom_start, FTUEPower_BBoom_replay, FTUEPower_BBoom_stop,
    // from 44
    FTUEPawn_MikePresent1, FTUEPawn_MikePresent2, FTUEPawn_MikeAnim, FTUEPawn_Sellitems, FTUEPawn_Slot, FTUEPawn_Item,
    FTUEPawn_SellBtn, FTUEPawn_BkBtn, FTUEPawn_MikeWaitClient, FTUEPawn_MikeWaitAD, FTUEPawn_Client,
    FTUEPawn_MikeClient, FTUEPawn_OvertaxBtn, FTUEPawn_WheelSpin, FTUEPawn_WheelResult, FTUEPawn_MikeDeal,
    FTUEPawn_MikeNext,
    // from 61
    FTUECatalog_Catalog,
    // from 62
    FTUEGoals_Fame, FTUEGoals_Narrative,
    // from 64
    FTUERating_Yes, FTUERating_No,
    // from 66
    FTUEHaul_Pawn, FTUEHaul_Sell,
    // from 68
    FTUEPower_Calc_start, FTUEPower_Calc_replay, FTUEPower_Calc_stop)
// clang-format on
#undef DEFINE_ONBOARDING_ACTIONS

// Sends "onboarding_step_finished" for a tutorial step that the player has completed.
class OnboardingAnalytics {
 public:
  static constexpr int ONBOARDING_VERSION = 4;

  static void TriggerAction(OnboardingActions action) { LogAction(action, false); }
  static void TriggerOptionalAction(OnboardingActions action) { LogAction(action, true); }
  static void LogAction(OnboardingActions action, bool optional);  // Unassigned only logs a warning
};

}  // namespace Gavelon
