#include "game/startup/screens/SplashLoadingScreen.h"

#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/app/KvBackend.h"
#include "framework/services/localization/Localize.h"
#include "game/core/screens/TitleScreen.h"

namespace Gavelon {

void SplashLoadingScreen::Show() {
  KvApp::InitializationProgressEvent().Listen(*this, [this](float progress) {
    Progress->Reached = progress;
    Localize(*Progress->Message, "LoadingMessageSplash");
  });
  KvBackend::DependencyCheckFailed().Listen(*this,
                                            [this] { Localize(*Progress->Message, "ConnectionErrorPopupBody"); });
  KvApp::DatabaseFailedEvent().Listen(*this, [this] { Localize(*Progress->Message, "LoadingMessageDatabaseError"); });
}

static void BuildSplash(Object& root) {
  auto& splash = root.Add<SplashLoadingScreen>();
  AddTitleScreen(root);
  splash.Progress = AddLoadingBar(root, LoadingBar::Phase::AppStart);
}

const Template SplashLoadingScreen::Splash{"Splash", BuildSplash};

}  // namespace Gavelon
