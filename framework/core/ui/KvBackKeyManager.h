#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/core/ui/KvSingleton.h"

namespace KvKit {

// Decides what the device's back key does. Screens and popups register actions, and a press runs the topmost one: by
// layer, then by the order in which their scenes opened, then by the order of registration. If none is registered, the
// default action runs. One manager serves all screens, from the first frame on.
//
//   KvBackKeyManager::Instance().RegisterBackKeyEvent(*this, [this] { Close(); });   // removed with this component
//
// - An action is removed when its owner or its subscription ends. That never removes another action.
// - An action whose owner is a component has the position of that component. Any other action lies over the screens and
//   panels that are open, and below all popups.
// - Presses are ignored while the topmost action's layer takes no input: see Scenes::TakesInput.
class KvBackKeyManager final : public KvSingleton<KvBackKeyManager> {
 public:
  using Action = std::function<void()>;

  // The action runs at most once. The next press reaches the action below it.
  void RegisterBackKeyEvent(auto& owner, Action action) { owner.Own(Push({std::move(action), true, RankOf(&owner)})); }
  [[nodiscard]] Subscription RegisterBackKeyEvent(Action action) {
    return Push({std::move(action), true, RankWithoutScene()});
  }

  // The action stays registered after it has run.
  void RegisterRecurringBackKeyEvent(auto& owner, Action action) {
    owner.Own(Push({std::move(action), false, RankOf(&owner)}));
  }
  [[nodiscard]] Subscription RegisterRecurringBackKeyEvent(Action action) {
    return Push({std::move(action), false, RankWithoutScene()});
  }

  // Until the subscription ends, no press reaches an action of this component's scene, or of anything below it. The
  // given action runs instead.
  [[nodiscard]] Subscription LockBackKey(const Component& inside, Action instead = [] {}) {
    return Push(
        {.action = std::move(instead), .shouldPopAutomatically = false, .rank = RankOf(&inside), .isLock = true});
  }

  // The default action is removed when its owner ends.
  void SetDefaultAction(Owner& owner, Action action, bool useIt = true);
  void EnableDefaultAction(bool value) { useDefaultAction = value; }

  // Whether the manager reacts to the key at all. Loading screens switch this off while they are shown.
  void EnableHandleBackKey(bool value) { isHandlingBackKey = value; }

  // Acts as if the key had been pressed.
  void HandleBackKey();

  void Update() override;

 private:
  struct Entry {
    Action action;
    bool shouldPopAutomatically;
    SceneRank rank;
    bool isLock = false;  // stays over the actions of its rank that are registered later
  };

  static SceneRank RankOf(const Component* owner);
  static SceneRank RankOf(const void*) { return RankWithoutScene(); }
  static SceneRank RankWithoutScene();
  Subscription Push(Entry added);

  bool useDefaultAction = true;
  bool isHandlingBackKey = true;
  Action defaultBackKeyAction;
  Ref<Owner> ownerOfDefault;
  std::vector<std::shared_ptr<Entry>> contextStack;  // sorted by rank; the last one is the top
};

}  // namespace KvKit
