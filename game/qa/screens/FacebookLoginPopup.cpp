#include "game/qa/screens/FacebookLoginPopup.h"

#include <algorithm>

#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"

namespace Gavelon {

void FacebookLoginPopup::Created() {
  loginButton->Clicked.Listen(*this, [this] { LoginWithFacebook(); });
  if (facebookClient.IsLoggedIn()) OnLoginSuccess();
}

// A cancelled login fetches everything too: there is just nothing to show.
Task<> FacebookLoginPopup::LoginWithFacebook() {
  if (facebookClient.IsLoggedIn()) co_return;
  try {
    co_await facebookClient.Login();
    OnLoginSuccess();
  } catch (const std::exception& failure) {
    OnLoginFailed(failure);
  }
}

void FacebookLoginPopup::OnLoginFailed(const std::exception& failure) {
  loginStatus->SetText(std::string("Login Failed!") + failure.what());
}

void FacebookLoginPopup::OnLoginSuccess() {
  ShowName();
  ShowPhoto(loginUserPhoto, photoDownloader.Get(facebookClient.GetUserPhotoUrl()));
  ShowFriends();
}

Task<> FacebookLoginPopup::ShowName() {
  if (const auto user = co_await facebookClient.FetchUserData()) loginStatus->SetText(user->Name);
}

Task<> FacebookLoginPopup::ShowPhoto(Ref<Image> image, Task<PicturePtr> photo) { image->SetPicture(co_await photo); }

// The log can be sent away, so it gets the number of friends and nothing else about them.
Task<> FacebookLoginPopup::ShowFriends() {
  const SocialUsers friends = (co_await facebookClient.GetAllFriends()).value_or(SocialUsers());
  KvDebug::Log("Chamou ozamigo.");
  KvDebug::Log(Format("Lista de migos: {0}", friends.size()));
  auto& photos = GameServices::GetService<PhotoDownloader>();
  for (std::size_t i = 0; i < std::min(friends.size(), facebookUserUi.size()); ++i) {
    facebookUserUi[i].Username->SetText(friends[i].Name);
    ShowPhoto(facebookUserUi[i].UserPhoto, photos.Get(friends[i].PictureUrl));
  }
}

static FacebookUserUI AddUser(WidgetParent column, std::string name) {
  Stack& row = AddRow(column, std::move(name), 120);
  FacebookUserUI user;
  user.UserPhoto = AddImage(row, "UserPhoto").Sized(110, 110);
  user.Username = AddText(row, "Username", "").Filling();
  user.Username->Style.horizontal = Align::Start;
  user.Username->Style.hasTags = false;
  return user;
}

// Only developers see the scene, so its texts are not translated.
void BuildFacebookLoginPopup(Object& root) {
  constexpr int friendRows = 5;
  auto& popup = root.Add<FacebookLoginPopup>();
  AddBackground(root);
  Stack& panel = AddPanel(root).At(Anchor::Center).Sized(920, 0);
  panel.FitsContent = true;
  const FacebookUserUI player = AddUser(panel, "Player");
  popup.loginStatus = player.Username;
  popup.loginStatus->SetText("Not logged in");
  popup.loginUserPhoto = player.UserPhoto;
  popup.loginButton = AddButton(panel, "Login", "Log in with Facebook");
  for (int i = 0; i < friendRows; ++i) popup.facebookUserUi.push_back(AddUser(panel, Format("Friend{0}", i)));
}

}  // namespace Gavelon
