#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// The news page that the remote configuration names, and whether the player has opened its latest version.
struct NewsService {
  static std::string GetNewsUrl();  // empty: there are no news
  static float GetNewsCurrentVersion();
  static bool HaveUnseenNews();
  static void DisplayNews();  // in a popup
};

}  // namespace Gavelon
