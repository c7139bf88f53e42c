#include "game/core/screens/BasicPopup.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/ui/KvBackKeyManager.h"

namespace Gavelon {

void BasicPopup::Started() {
  if (okButton) okButton->Clicked.Listen(*this, [this] { ClosePopup(); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] {
    if (!isClosing) HandleBackKey();
  });
}

void BasicPopup::ClosePopup() {
  KvApp::Audio().PlaySound("sfx_button_back");
  Close();
}

void BasicPopup::Close() {
  if (std::exchange(isClosing, true)) return;
  if (auto* popup = GetObject().GetInChildren<Widget>()) popup->Interactable = false;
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

Task<> ShowPopup(std::string sceneName) {
  auto& scenes = System<Scenes>();
  co_await scenes.LoadAdditive(sceneName);
  co_await Until([&] { return !scenes.IsLoaded(sceneName); });
}

}  // namespace Gavelon
