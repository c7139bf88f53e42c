#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/core/ui/KvSingleton.h"

namespace KvKit {

// What the device's back key does: the screen or popup that registered last decides; with nothing registered, the
// default action runs. One stack serves all screens, from the first frame on.
//
//   KvBackKeyManager::Instance().RegisterBackKeyEvent(*this, [this] { Close(); });   // ends with this popup
//
// An entry ends with its owner, or with the subscription, wherever it stands in the stack; it never takes another's.
class KvBackKeyManager final : public KvSingleton<KvBackKeyManager> {
 public:
  using Action = std::function<void()>;

  // The action runs once at most, and the next press reaches the entry below it.
  void RegisterBackKeyEvent(auto& owner, Action action) { owner.Own(Push(std::move(action), true)); }
  [[nodiscard]] Subscription RegisterBackKeyEvent(Action action) { return Push(std::move(action), true); }

  // The action stays when it has run.
  void RegisterRecurringBackKeyEvent(auto& owner, Action action) { owner.Own(Push(std::move(action), false)); }
  [[nodiscard]] Subscription RegisterRecurringBackKeyEvent(Action action) { return Push(std::move(action), false); }

  // It ends with its owner, too.
  void SetDefaultAction(Owner& owner, Action action, bool useIt = true);
  void EnableDefaultAction(bool value) { useDefaultAction = value; }

  // Whether presses of the key count at all; scene loads switch this off and on again.
  void EnableHandleBackKey(bool value) { isHandlingBackKey = value; }

  // What a press does.
  void HandleBackKey();

  void Update() override;

 private:
  struct Entry {
    Action action;
    bool shouldPopAutomatically;
  };

  Subscription Push(Action action, bool shouldPopAutomatically);

  bool useDefaultAction = true;
  bool isHandlingBackKey = true;
  Action defaultBackKeyAction;
  Ref<Owner> ownerOfDefault;
  std::vector<std::shared_ptr<Entry>> contextStack;  // the last one is the top
};

}  // namespace KvKit
