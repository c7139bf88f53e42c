/*
 * Keys for looking up values in the remote configuration. They have to match the remote side
 * exactly, and the endings vary between "RemoteConfig", "Config" and none, so a key can't be
 * derived from its identifier.
 */
#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

struct RemoteConfigKeys {
  static constexpr char GameServerGroup[] = "GameServerGroup";
  static constexpr char LobbyHCAd[] = "LobbyHCAdRemoteConfig";
  static constexpr char PopupRating[] = "PopupRatingConfig";
  static constexpr char FakeDoor[] = "FakeDoorRemoteConfig";
  static constexpr char CurrentNews[] = "CurrentNews";
  static constexpr char Survey[] = "SurveyRemoteConfig";
  // Here identifier and key differ more: the key speaks of the social screen, not the login
  // screen.
  static constexpr char PrivacyOnLoginScreen[] = "EnabledPrivacyTermsOnSocialScreen";
  static constexpr char RetentionDaysNotification[] = "RetentionDaysLocalNotification";
  static constexpr char PawnShopNotification[] = "PawnShopLocalNotification";
  static constexpr char ProgressionNotification[] = "ProgressionLocalNotification";
};

}  // namespace Gavelon
