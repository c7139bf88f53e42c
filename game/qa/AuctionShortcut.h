#pragma once

#include <exception>

#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A developer's way from the login straight into a new match in the first city, without the lobby. Nothing in the game
// calls it.
struct AuctionShortcut {
  static constexpr char auctionShortcutKey[] = "goToAuction";

  static void GoToAuction() {}
  // A failure at any step ends it.
  static Task<> OnLoginSuccess();
  static Task<> UpdateProfile();
  static void OnLoginFailed(const std::exception& failure);
};

}  // namespace Gavelon
