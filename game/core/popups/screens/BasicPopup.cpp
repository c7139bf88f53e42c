#include "game/core/popups/screens/BasicPopup.h"

#include <limits>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/ui/KvBackKeyManager.h"

namespace Gavelon {

// The widget on the root of the object's scene, which all the others descend from. It is added if there is none.
static Widget& WidgetOfScene(Object& inside) {
  if (inside.Parent()) return WidgetOfScene(*inside.Parent());
  return inside.GetWidget() ? *inside.GetWidget() : inside.Add<Widget>().Filling();
}

// Not every tap or drag target checks IsInteractable, so the scene is covered as well.
static void BlockInput(Widget& scene) {
  scene.IsFrozen = true;
  Widget& cover = scene.GetObject().AddChild("ClosingCover").Add<Widget>().Filling();
  cover.IgnoresLayout = cover.CatchesTaps = true;
  cover.Order = std::numeric_limits<int>::max();
}

void BasicPopup::Started() {
  if (okButton) okButton->Clicked.Listen(*this, [this] { ClosePopup(); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] {
    if (!IsClosing()) HandleBackKey();
  });
}

void BasicPopup::ClosePopup() {
  KvApp::Audio().PlaySound("sfx_button_back");
  Close();
}

void BasicPopup::CloseWith(std::any answer) {
  if (IsClosing()) return;
  *givenAnswer = answer.has_value() ? std::move(answer) : PopupClosed{};
  BlockInput(WidgetOfScene(GetObject()));
  DoClose();
}

Task<> BasicPopup::DoClose() {
  co_await Leave();
  RemoveScene();
}

Task<> BasicPopup::Leave(double seconds) {
  if (auto* animator = GetObject().GetInChildren<Animator>()) animator->SetTrigger("Exit");
  co_await Seconds(seconds);
}

void BasicPopup::RemoveScene() { System<Scenes>().UnloadSceneOf(GetObject()); }

void BasicPopup::HandleBackKey() {
  if (ShouldHandleBackKey) ClosePopup();
}

Task<std::any> BasicPopup::Show(std::string sceneName, Scenes::BeforeBuild beforeBuild) {
  const Ref<Object> root = co_await System<Scenes>().LoadAdditive(sceneName, std::move(beforeBuild));
  if (!root) co_return std::any();
  const BasicPopup* popup = root->GetInChildren<BasicPopup>();
  if (!popup) throw std::logic_error("The scene \"" + sceneName + "\" has no BasicPopup");
  const std::shared_ptr<std::any> answer = popup->givenAnswer;
  co_await Until([&] { return !root; });
  co_return *answer;
}

}  // namespace Gavelon
