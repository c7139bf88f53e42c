#pragma once

#include <string>

#include "engine/data/Json.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A button for a feature that the game doesn't have yet, to learn how many players want it. It is shown while the
// remote configuration has its `toggleKey` switched on, and until the player has tapped it once.
struct FakeDoor {
  std::string toggleKey;
  std::string pictureKey;
  std::string analyticsKey;  // the event of the tap

  // The popup's two questions, as keys of texts, and the events of a yes.
  std::string descriptionStep1LocalizationKey;
  std::string descriptionStep2LocalizationKey;
  std::string analyticsStep1Key;
  std::string analyticsStep2Key;

  bool IsShown() const;
  void Hide() const;  // for good

  // Any text but "false" switches on, a "yes" for example.
  static bool IsSwitchedOn(JsonNode value);
};

}  // namespace Gavelon
