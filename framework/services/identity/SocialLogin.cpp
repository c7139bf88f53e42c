#include "engine/data/Format.h"
#include "framework/services/identity/AuthApi.h"
#include "framework/services/identity/KvAuth.h"

// A social login signs in two users, one after the other: the person across games, then the game user whom the auth
// API names for that person.

namespace KvKit {

Task<> KvAuth::LoginWithFacebook(std::string facebookToken, std::string facebookUserId) {
  std::optional<std::string> playsAs = "";  // somebody whom we don't know
  try {
    playsAs = co_await FindGameUserOf(facebookUserId);
  } catch (const KvException&) {
    // Without knowing it, a guest could lose their progress.
    if (gameAuth->CurrentUser()) throw;
  }
  co_await LoginWithProvider(Providers::Facebook, facebookToken, playsAs);
}

Task<> KvAuth::LoginWithApple(std::string appleToken, std::string) {
  // Nobody can say with whom an Apple user plays, so no guest is offered to them.
  return LoginWithProvider(Providers::Apple, std::move(appleToken), "");
}

Task<> KvAuth::LoginWithProvider(Providers provider, std::string providerToken, std::optional<std::string> playsAs) {
  const std::string customToken = co_await LoginToAuthServer(provider, providerToken);
  try {
    co_await serverAuth->SignInWithCustomToken(customToken);
  } catch (const std::exception& error) {
    throw AuthFailure(Format("SignInWithCustomTokenAsync encountered an error: {0}", error.what()));
  }
  const KvAuthResult person = co_await GetCrossAppIdToken(provider);
  if (!person.Success)
    throw AuthFailure(
        Format("Get the user token from (Kv-Server ou Kv-Server-Backend-Project) failure. Error: {0}", person.Message));

  const std::string guestToken = co_await GetGuestToken(provider, playsAs);
  const std::string gameToken = co_await LoginToGameServer(person.UserId, person.Token, guestToken);
  try {
    co_await gameAuth->SignInWithCustomToken(gameToken);
  } catch (const std::exception& error) {
    throw AuthFailure(Format("Login with Backend Game Project failed\n Error: {0}", error.what()));
  }
  AnnounceLogin();
}

// The current game user's token, when their progress may go to who logs in: to somebody new, or to its owner.
Task<std::string> KvAuth::GetGuestToken(Providers provider, std::optional<std::string> playsAs) {
  if (!gameAuth->CurrentUser() || (playsAs && *playsAs != GetGameUserId())) co_return "";
  const KvAuthResult guest = co_await GetGameIdToken(provider);
  if (!guest.Success) throw AuthFailure(Format("Error in get the game user token. Error: {0}", guest.Message));
  co_return guest.Token;
}

}  // namespace KvKit
