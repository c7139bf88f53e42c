#include <map>

#include "engine/data/Encoding.h"
#include "engine/data/Record.h"
#include "localservices/Features.h"

// Exchanges a social login for a cross-app user, and that user for a player. A player who logs in on a second phone
// finds their game there.

namespace LocalServices {

static std::string FindGame(const Call& call) {
  static constexpr std::string_view name = "fb_ids=";
  if (!call.Query.starts_with(name)) throw Refusal(40000, "The query needs fb_ids");
  const std::string id = PercentDecode(call.Query.substr(name.size()));
  const auto person = call.Accounts.FindByLogin("facebook:" + id);
  if (!person || person->gameId.empty()) return JsonObject();
  return JsonObject(id, std::map<std::string, std::string>{{"gameId", person->gameId}});
}

// An access token reads "{user id}.{anything}"; there is no real provider here that could verify it.
static std::string LogIn(const Call& call) {
  const std::string& provider = call.Parameters[0];
  if (provider != "facebook" && provider != "apple") throw Refusal(40400, "There is no such provider");
  const std::string token = call.Require<std::string>("token");
  const std::size_t dot = token.find('.');
  if (dot == 0 || dot == std::string::npos) throw Refusal(40100, "The access token is wrong");
  const std::string login = provider + ":" + token.substr(0, dot);
  const auto known = call.Accounts.FindByLogin(login);
  const User person = known ? *known : call.Accounts.Create(CrossAppProject, false, login);
  return JsonObject("token", call.Accounts.IssueToken(TokenKind::Custom, person, call.Now));
}

// A guest keeps their game when they log in for the first time, unless another login owns it already.
static User FirstGame(const Call& call) {
  if (call.Header(GameTokenHeader).empty()) return call.Accounts.Create(GameProject, false);
  User guest = call.RequireUser(GameProject);
  if (call.Accounts.FindOwner(guest.id)) return call.Accounts.Create(GameProject, false);
  guest.anonymous = false;
  call.Accounts.Save(guest);
  return guest;
}

static std::string LogIntoGame(const Call& call) {
  User person = call.RequireUser(CrossAppProject);
  if (person.id != call.Parameters[0]) throw Refusal(40300, "The ID token is somebody else's");
  const auto known = call.Accounts.Find(person.gameId);
  const User player = known ? *known : FirstGame(call);
  if (!known) {
    person.gameId = player.id;
    call.Accounts.Save(person);
  }
  const std::string token = call.Accounts.IssueToken(TokenKind::Custom, player, call.Now);
  return JsonObject("save", "", "token", token, "game_user_id", player.id);
}

std::vector<Route> SocialLoginRoutes() {
  return {
      {"GET", "/auth/v3/users", FindGame, {"/auth/v3/users?fb_ids=77"}},
      {"POST",
       "/auth/v3/users/actions/{provider}/login",
       LogIn,
       {"/auth/v3/users/actions/facebook/login", R"({"token":"77.abc"})"}},
      {"POST", "/auth/v3/users/{user}/actions/game-login", LogIntoGame, {"/auth/v3/users/abc/actions/game-login"}},
  };
}

}  // namespace LocalServices
