#pragma once

#include <vector>

#include "engine/ui/Widgets.h"
#include "game/core/facebook/FacebookClient.h"
#include "game/core/photos/PhotoDownloader.h"

namespace Gavelon {

// One friend.
struct FacebookUserUI {
  Ref<Label> Username;
  Ref<Image> UserPhoto;
};

// Tries out the Facebook login and the list of friends, without the rest of the game. Developers open its scene by
// hand; nothing in the game does.
class FacebookLoginPopup final : public Component {
 public:
  Ref<Button> loginButton;
  Ref<Label> loginStatus;
  Ref<Image> loginUserPhoto;
  std::vector<FacebookUserUI> facebookUserUi;  // friends beyond these rows aren't shown

  void Created() override;

 private:
  Task<> LoginWithFacebook();
  void OnLoginSuccess();
  void OnLoginFailed(const std::exception& failure);
  Task<> ShowName();
  Task<> ShowPhoto(Ref<Image> image, Task<PicturePtr> photo);
  Task<> ShowFriends();

  SignalDispatcher dispatcher;  // not the game's
  FacebookClient facebookClient{dispatcher};
  PhotoDownloader photoDownloader;
};

void BuildFacebookLoginPopup(Object& root);

}  // namespace Gavelon
