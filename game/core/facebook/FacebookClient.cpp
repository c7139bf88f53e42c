#include "game/core/facebook/FacebookClient.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/KvException.h"

namespace Gavelon {

static constexpr std::string_view Source = "FacebookClient";

FacebookClient::FacebookClient(SignalDispatcher& signals) {
  KvApp::Login().OnLogout.Listen(*this, [&signals](const KvLoginResult& result) {
    signals.Dispatch(FacebookLogout{result.Success, result.Message, result.Provider});
  });
}

Task<bool> FacebookClient::Login() {
  if (login.IsRunning()) {
    KvDebug::LogError("There is already a login process running", Source, SourceTypes::Game);
    co_return false;
  }
  login = KvApp::Login().Login(Providers::Facebook);
  co_return (co_await login).Success;
}

Task<> FacebookClient::Logout() {
  if (!logout.IsRunning()) logout = KvApp::Login().Logout(Providers::Facebook);
  const KvLoginResult result = co_await logout;
  if (!result.Success) throw KvException(result.Message, KvStatusCode::ERROR_OPERATION);
}

bool FacebookClient::IsLoggedIn() const { return KvApp::Login().IsLoggedIntoSocial(); }

std::string FacebookClient::GetUserName() const {
  const auto& user = KvApp::Login().LoggedUser();
  return user ? user->Name : "";
}

std::string FacebookClient::GetUserPhotoUrl() const {
  const auto& user = KvApp::Login().LoggedUser();
  return user ? user->PictureUrl : "";
}

Task<std::optional<KvSocialUser>> FacebookClient::FetchUserData() {
  const auto& user = KvApp::Login().LoggedUser();
  if (!user) co_return std::nullopt;
  co_return co_await KvApp::Social().FetchUserData(user->UserId);
}

Task<std::optional<SocialUsers>> FacebookClient::GetAllFriends() {
  const auto friends = co_await KvApp::Social().GetFriends();
  KvDebug::Log(Format("Retorno do GetAllFriends: {0}", friends ? friends->size() : 0), Source, SourceTypes::Game);
  co_return friends;
}

void FacebookClient::FetchFriends() {
  if (!IsLoggedIn()) return;
  if (!KvApp::Social().IsAvailable()) {
    KvDebug::LogError("FacebookManager: KvSocial not available! Could not pre-fetch data!", Source, SourceTypes::Game);
    return;
  }
  KvApp::Social().FetchFriends();
  KvApp::Social().FetchSocialRequests();
}

}  // namespace Gavelon
