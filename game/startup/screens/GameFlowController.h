#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/router/RouterService.h"
#include "game/startup/LoadingSequence.h"
#include "game/startup/screens/LoadingBar.h"

namespace Gavelon {

// The router's screen. It shows the popup that belongs to the RoutingSource, if there is one, and runs the loading
// sequence with a progress bar. A player without a login chooses one here.
class GameFlowController final : public Component {
 public:
  Ref<Widget> SocialLogin;
  Ref<Button> playButton;
  Ref<Widget> loadingIndicator;
  Ref<Label> loadingDescriptionText;
  Ref<LoadingBar> loadingProgress;

  void Started() override;

 private:
  void Init(RoutingSource source);
  void LoadLoginPopUp();
  void AddLogin();
  void PlayAsGuest();

  RoutingSource routingSource = RoutingSource::Initialization;
  LoadingSequence loading;
};

void BuildGameFlowRouter(Object& root);

}  // namespace Gavelon
