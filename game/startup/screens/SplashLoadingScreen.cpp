#include "game/startup/screens/SplashLoadingScreen.h"

#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/app/KvBackend.h"
#include "framework/services/localization/Localize.h"
#include "game/startup/screens/TitleScreen.h"

namespace Gavelon {

void SplashLoadingScreen::Show() {
  KvApp::InitializationProgressEvent().Listen(*this, [this](float progress) {
    Progress->Reached = progress;
    Problem->SetText("");
  });
  KvBackend::DependencyCheckFailed().Listen(*this, [this] { Localize(*Problem, "ConnectionErrorPopupBody"); });
}

static void BuildSplash(Object& root) {
  auto& splash = root.Add<SplashLoadingScreen>();
  AddTitleScreen(root);
  Slider& bar = AddProgressBar(root, "Progress").At(Anchor::Bottom, {0, 290}).Sized(800, 44);
  splash.Progress = bar.GetObject().Add<LoadingBar>();
  splash.Problem = AddParagraph(root, "Problem", "", Theme::Cream).At(Anchor::Bottom, {0, 130}).Sized(900, 120);
}

const Template SplashLoadingScreen::Splash{"Splash", BuildSplash};

}  // namespace Gavelon
