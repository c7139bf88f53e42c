/*
 * Signs users in to one of the two identity projects and hands out their tokens. Each route checks
 * the project in its path, finds or creates a user and ends in SignInResponse, which issues a new
 * ID token. The two sign-ins go there through SignIn and get a new refresh token as well, while
 * Renew returns the one it was sent.
 */
#include "engine/data/Record.h"
#include "localservices/Features.h"

// The hosted identity service, as far as the game needs it. README.md describes its routes.

namespace LocalServices {

static const std::string& RequireProject(const Call& call) {
  const std::string& project = call.Parameters[0];
  if (project != GameProject && project != CrossAppProject) throw Refusal(40400, "There is no such project");
  return project;
}

static std::string SignInResponse(const Call& call, const User& user, const std::string& refreshToken) {
  return JsonObject("userId", user.id, "isAnonymous", user.anonymous, "idToken",
                    call.Accounts.IssueToken(TokenKind::Id, user, call.Now), "refreshToken", refreshToken, "expiresIn",
                    Accounts::TokenSeconds);
}

static std::string SignIn(const Call& call, const User& user) {
  return SignInResponse(call, user, call.Accounts.IssueToken(TokenKind::Refresh, user, call.Now));
}

static std::string SignInAnonymously(const Call& call) {
  return SignIn(call, call.Accounts.Create(RequireProject(call), true));
}

// The lookup asks for the Custom kind, so an ID or refresh token is refused here even while it is
// valid.
static std::string SignInWithCustomToken(const Call& call) {
  const auto user =
      call.Accounts.FindByToken(TokenKind::Custom, call.Require<std::string>("token"), RequireProject(call), call.Now);
  if (!user) throw Refusal(40100, "The token is wrong or expired");
  return SignIn(call, *user);
}

// The refresh token stays the same, so a client can go on using it. One that finds nobody is
// answered with 410 here, unlike the 401 for a custom token.
static std::string Renew(const Call& call) {
  const std::string token = call.Require<std::string>("refreshToken");
  const auto user = call.Accounts.FindByToken(TokenKind::Refresh, token, RequireProject(call), call.Now);
  if (!user) throw Refusal(41000, "Nobody here has this token any more");
  return SignInResponse(call, *user, token);
}

std::vector<Route> IdentityRoutes() {
  return {
      {"POST", "/identity/{project}/anonymous", SignInAnonymously, {"/identity/default/anonymous"}},
      {"POST", "/identity/{project}/custom", SignInWithCustomToken, {"/identity/default/custom", R"({"token":"abc"})"}},
      {"POST", "/identity/{project}/renew", Renew, {"/identity/default/renew", R"({"refreshToken":"abc"})"}},
  };
}

}  // namespace LocalServices
