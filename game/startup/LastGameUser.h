#pragma once

#include "engine/core/Owner.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Remembers whose data the device holds, also across restarts.
class LastGameUser final : public Owner {
 public:
  explicit LastGameUser(SignalDispatcher& signals);

  // Whether the game user is a guest who has begun after a logout, since the last call of Check().
  bool IsNewGuest() const;
  // Dispatches GameUserChangedSignal when the game user is another one than at the last call.
  void Check();

 private:
  SignalDispatcher& dispatcher;
};

}  // namespace Gavelon
