#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/Gavelon.h"

namespace Gavelon {

// The text that the remote configuration names by its key. Empty when there is no such text: a reminder without a
// message isn't sent.
std::optional<std::string> NotificationMessage(std::string_view key);

// The same, with the player's name in the place of "{Player_Name}". A warning names the provider when there is no name.
std::optional<std::string> NotificationMessageToPlayer(std::string_view key, std::string_view provider);

}  // namespace Gavelon
