#include "game/core/screens/SplashLoadingScreen.h"

#include "engine/ui/Shapes.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/app/KvBackend.h"
#include "framework/services/localization/Localize.h"
#include "game/core/screens/TitleScreen.h"

namespace Gavelon {

void SplashLoadingScreen::Show() {
  KvApp::InitializationProgressEvent().Listen(*this, [this](float progress) {
    Progress->SetValue(progress);
    Problem->SetText("");
  });
  KvBackend::DependencyCheckFailed().Listen(*this, [this] { Localize(*Problem, "ConnectionErrorPopupBody"); });
}

static void BuildSplash(Object& root) {
  auto& splash = root.Add<SplashLoadingScreen>();
  AddTitleScreen(root);
  splash.Progress = AddProgressBar(root, "Progress").At(Anchor::Bottom, {0, 290}).Sized(800, 44);
  splash.Problem = AddParagraph(root, "Problem", "", Theme::Cream).At(Anchor::Bottom, {0, 130}).Sized(900, 120);
}

const Template SplashLoadingScreen::Splash{"Splash", BuildSplash};

}  // namespace Gavelon
