#pragma once

#include <string>

// Opens an address for the player, outside the game: a page in the browser, a draft in the mail program. Addresses of
// any other kind are refused, because they may come from a server.
void OpenForPlayer(const std::string& address);
