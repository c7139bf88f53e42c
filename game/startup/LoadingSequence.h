#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The player's way from the router into the game: who has no account gets one, then the profile and the configuration
// are loaded anew, and at last a scene opens to play in. The steps stand in game/loading.cpp.
//
//   LoadingSequence loading;                                          // a member of the router's screen
//   loading.Changed.Listen(*this, [this] { ShowProgress(loading.Message(), loading.Progress()); });
//   loading.ConnectionFailed.Listen(*this, [](const std::string& code) { OpenConnectionErrorPopup(code); });
//   loading.Run();
//
// - What the game can't do without is tried until it works. Each failure is told, and the pauses grow.
// - It ends with its object, so a router that opens anew has the only one. It also ends when the game services want a
//   newer version or are under maintenance: the router opens for that by itself.
class LoadingSequence final : public Owner {
 public:
  // Nobody has ever played here: neither as a guest, nor with an account.
  static bool IsFirstTimeInGame();

  Task<> Run();

  Event<> Changed;
  const std::string& Message() const { return message; }  // the key of what the player reads meanwhile
  float Progress() const { return (static_cast<float>(step) + part) / static_cast<float>(stepCount); }

  Event<const std::string&> ConnectionFailed;  // with the code that the player reads

  // For the steps:

  // Tells what goes on, and how much of the step is done.
  void Show(std::string messageKey, float partOfStep = 0);

  struct Persistence {
    std::string_view ErrorCode;
    double FirstPause;  // seconds
    std::string_view LogText = {};
  };
  Task<> TryUntilItWorks(std::function<Task<>()> attempt, Persistence persistence);

 private:
  Task<> RunSteps();

  std::string message;
  std::size_t step = 0;
  std::size_t stepCount = 1;
  float part = 0;
};

}  // namespace Gavelon
