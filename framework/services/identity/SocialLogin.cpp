#include "engine/data/Format.h"
#include "framework/services/identity/AuthApi.h"
#include "framework/services/identity/KvAuth.h"

// A social login signs in two users: first the cross-app user, then the game user that the auth API links to it.

namespace KvKit {

Task<> KvAuth::LoginWithFacebook(std::string facebookToken, std::string facebookUserId) {
  std::optional<std::string> linkedGameUserId = "";  // unknown, which matches no game user
  try {
    linkedGameUserId = co_await FindGameUserOf(facebookUserId);
  } catch (const KvException&) {
    // Without the lookup, a guest could lose their progress.
    if (gameAuth->CurrentUser()) throw;
  }
  co_await LoginWithProvider(Providers::Facebook, facebookToken, linkedGameUserId);
}

Task<> KvAuth::LoginWithApple(std::string appleToken, std::string) {
  // There is no lookup for Apple users, so the guest's token is never sent.
  return LoginWithProvider(Providers::Apple, std::move(appleToken), "");
}

Task<> KvAuth::LoginWithProvider(Providers provider, std::string providerToken,
                                 std::optional<std::string> linkedGameUserId) {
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

  const std::string guestToken = co_await GetGuestToken(provider, linkedGameUserId);
  const std::string gameToken = co_await LoginToGameServer(person.UserId, person.Token, guestToken);
  try {
    co_await gameAuth->SignInWithCustomToken(gameToken);
  } catch (const std::exception& error) {
    throw AuthFailure(Format("Login with Backend Game Project failed\n Error: {0}", error.what()));
  }
  AnnounceLogin();
}

// The current game user's token if the person who logs in has no game user yet, or has this one. Otherwise empty.
Task<std::string> KvAuth::GetGuestToken(Providers provider, std::optional<std::string> linkedGameUserId) {
  if (!gameAuth->CurrentUser() || (linkedGameUserId && *linkedGameUserId != GetGameUserId())) co_return "";
  const KvAuthResult guest = co_await GetGameIdToken(provider);
  if (!guest.Success) throw AuthFailure(Format("Error in get the game user token. Error: {0}", guest.Message));
  co_return guest.Token;
}

}  // namespace KvKit
