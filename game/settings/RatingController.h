#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "engine/data/Json.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Decides when the game asks for a rating in the app's store, and keeps the answer. An answer counts for one version of
// the app: after an update, the player may be asked again.
//
//   auto& rating = GameServices::GetService<RatingController>();
//   if (rank >= rating.TriggerRankUp && rating.ShowRatingPopup(false)) co_await rating.Prompt();
class RatingController : public Owner {
 public:
  RatingController();  // reads the remote configuration

  const int TriggerRankUp;       // the lobby asks from this rank on
  const int TriggerCharLevelUp;  // a level-up asks from this level of the character on; 0: every one does

  // Opens the prompt and returns true, unless it is switched off or answered. `force` ignores both.
  bool ShowRatingPopup(bool force);
  // Finishes when the prompt has gone: answered, or taken away by a load such as the router's.
  const Task<>& Prompt() const { return prompt; }
  bool IsOpen() const { return prompt.IsRunning(); }

  // The player's answers.
  void GoToRating();
  void DismissRating();  // later
  void NeverRate();

 private:
  explicit RatingController(const JsonDocument& config);
  Task<> OpenPrompt();

  const bool isEnabled;
  Task<> prompt;
};

}  // namespace Gavelon
