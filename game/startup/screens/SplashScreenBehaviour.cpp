#include "game/startup/screens/SplashScreenBehaviour.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/ui/Input.h"
#include "engine/ui/Widgets.h"
#include "game/startup/screens/KvInitialization.h"

namespace Gavelon {

void SplashScreenBehaviour::Started() {
  task = Hold();
  System<Input>().Touched.Listen(*this, [this] { Skip(); });
  if (System<Input>().IsPointerDown()) Skip();
}

Task<> SplashScreenBehaviour::Hold() {
  co_await Seconds(timetoHoldOnTheScreen);
  ChangeScene();
}

void SplashScreenBehaviour::Skip() {
  if (!canSkipScene || !task.IsRunning()) return;
  task.Stop();
  ChangeScene();
}

void SplashScreenBehaviour::ChangeScene() { System<Scenes>().Load(sceneName); }

void BuildPublisherSplash(Object& root) {
  root.Add<SplashScreenBehaviour>().sceneName = KvInitialization::SceneName;
  AddBackground(root);
  AddImage(root, "Logo", "Logo/gavel").At(Anchor::Center, {0, 120}).Sized(320, 320);
  AddTitle(root, "Publisher", "Lotreign", Theme::Cream).At(Anchor::Center, {0, -140}).Sized(900, 120);
}

}  // namespace Gavelon
