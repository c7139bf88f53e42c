/*
 * Holds the strings under which screens, league events, their parameters and user properties are
 * reported. There are only constants here, so a change takes effect wherever they are sent. An
 * identifier can be renamed freely, but a new value starts a separate series in the analytics and
 * leaves the data collected so far under the old one.
 */
#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Screen names for the analytics.
struct ScreenAnalyticConstants {
  // The reported name often differs from the identifier: this screen appears as "CitySelection",
  // and CharacterScreen as "ChooseCharacter". Search the analytics for the value.
  static constexpr char ProgressionScreen[] = "CitySelection";
  // "Shop" here and "Store" in StoreScreen are two separate names, so swapping the constants would
  // count visits for the wrong screen.
  static constexpr char ShopScreen[] = "Shop";
  static constexpr char LobbyScreen[] = "Lobby";
  static constexpr char CatalogScreen[] = "Catalog";
  static constexpr char CharacterScreen[] = "ChooseCharacter";
  static constexpr char PawnShopScreen[] = "PawnShop";
  static constexpr char PlayerSettingsScreen[] = "PlayerSettings";
  static constexpr char OnboardingScreen[] = "Onboarding";
  static constexpr char PopupPowerUpsScreen[] = "PowerUpPopup";
  static constexpr char GachaOpenScreen[] = "GachaOpen";
  static constexpr char GachaInfoScreen[] = "GachaInfo";
  static constexpr char GachaPendingScreen[] = "GachaPendingPopup";
  static constexpr char MilestonesScreen[] = "Milestones";
  static constexpr char StoreScreen[] = "Store";
  static constexpr char EventsScreen[] = "Events";
  static constexpr char CharacterOnboardingPopup[] = "CharacterOnboardingPopup";
  static constexpr char HaulScreen[] = "HaulMoveAndSell";
  static constexpr char HaulUpgrade[] = "HaulUpgradeSlots";
  static constexpr char PowerPurchase[] = "PowerPurchase";
  static constexpr char EnergyPurchase[] = "EnergyPurchase";
  static constexpr char PawnShopRoulette[] = "PawnShopRoulette";
  static constexpr char AvatarCustomization[] = "AvatarCustomization";
  static constexpr char AvatarPhotoBooth[] = "AvatarPhotoBooth";
  static constexpr char AvatarPurchase[] = "AvatarPurchase";
  static constexpr char HurryOpenGacha[] = "HurryOpenGacha";
  static constexpr char PendingOpenGacha[] = "PendingOpenGacha";
  static constexpr char NewsPopup[] = "NewsPopup";
};

// Analytics names for leagues and chests.
struct AnalyticsEventParametersConstants {
  static constexpr char LeagueId[] = "league_id";
  static constexpr char PlayerRank[] = "player_rank";
  static constexpr char PlayerScore[] = "player_score";
  static constexpr char LeagueCounter[] = "league_counter";
  static constexpr char LeagueResult[] = "league_result";
  // The value has no "_id" at its end, unlike those of LeagueId and GachaId.
  static constexpr char LastLeaguePrizeId[] = "last_league_prize";
  static constexpr char StartDateTime[] = "start_date_time";
  static constexpr char EndDateTime[] = "end_date_time";
  static constexpr char GachaId[] = "gacha_id";
  static constexpr char RankingResult[] = "ranking_result";
};

// Names of the events themselves; what is sent along with an event is named by the parameter
// constants above.
struct AnalyticsRakingEventNameConstants {
  static constexpr char LeagueFinishedEventName[] = "league_finished";
  static constexpr char LeagueStartedEventName[] = "league_started";
};

// A user property describes the user rather than a single event. The "current_" prefix also keeps
// these names apart from parameters such as "league_id".
struct AnalyticsRakingUserPropertyNameConstants {
  static constexpr char CurrentLeagueId[] = "current_league_id";
  static constexpr char CurrentLeagueTier[] = "current_league_tier";
  static constexpr char CurrentLeaguePosition[] = "current_league_position";
  static constexpr char CurrentLeagueParticipant[] = "current_league_participant";
};

}  // namespace Gavelon
