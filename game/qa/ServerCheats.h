#pragma once

#include <map>
#include <string>

#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What testers would like the server to grant. It has no such calls, so the submissions finish at once and send
// nothing.
struct ServerCheats {
  static std::map<std::string, int> DrawRandomItems(int amount);  // item ids with their counts
  static Task<> WinRandomItems(int amount) { return SubmitItems(DrawRandomItems(amount)); }
  static Task<> ClearMoney();
  static Task<> RankUp();

  static Task<> SubmitItems(std::map<std::string, int>) { return Sent(); }
  static Task<> SubmitTrophies(int) { return Sent(); }
  static Task<> SubmitMoney(int) { return Sent(); }
  static Task<> SubmitGachaTimer() { return Sent(); }
  static Task<> SubmitAllCharacters() { return Sent(); }
  static Task<> SubmitCharactersTokens(int) { return Sent(); }

  // These do what they say.
  static Task<> ForcePawnShopRequestError();
  // Ends the player's login, whichever it is, and starts the game again from its router.
  static Task<> LogoutFromBackend();

 private:
  static Task<> Sent() { co_return; }
};

}  // namespace Gavelon
