#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/async/Patience.h"
#include "game/Gavelon.h"
#include "game/core/router/RouterService.h"

namespace Gavelon {

// Takes the player from the router into the game: reloads the profile and the configuration, and opens a playable
// scene. game/loading.cpp lists the steps.
//
//   LoadingSequence loading;                                          // a member of the router's screen
//   loading.Changed.Listen(*this, [this] { ShowProgress(loading.Message(), loading.Progress()); });
//   loading.ConnectionFailed.Listen(*this, [](const std::string& code) { OpenConnectionErrorPopup(code); });
//   loading.LoginNeeded.Listen(*this, [this] { ShowLoginScreen(); });
//   loading.Run(RoutingSource::Initialization);
//
// - It ends with LoginNeeded when there is no game user. Only RunAsGuest() creates one, so nobody gets a new account
//   without having asked for it.
// - Essential steps are retried until they succeed, with growing pauses. Each failure raises ConnectionFailed.
// - What isn't needed to play runs in the background. It may take until the playable scene opens, and then a few
//   seconds.
// - A step that throws raises ConnectionFailed too, and the sequence starts over.
// - The sequence is cancelled with this object, so a reopened router never runs two. It also ends on a required update
//   or maintenance, for which the router reopens by itself.
class LoadingSequence final : public Owner {
 public:
  Task<> Run(RoutingSource source);
  Task<> RunAsGuest(RoutingSource source);  // for a player who has chosen that on the login screen

  Event<> Changed;
  const std::string& Message() const { return message; }  // the text key of the loading message
  float Progress() const { return (static_cast<float>(step) + part) / static_cast<float>(stepCount); }

  Event<const std::string&> ConnectionFailed;  // with the error code to show
  Event<> LoginNeeded;

  // For the steps:

  // Why the router was opened.
  RoutingSource Source() const { return routingSource; }

  // Throws, and so ends the sequence with LoginNeeded, unless the player has asked to begin as a guest.
  void RequireGuest() const;

  // The remaining steps load the current game user's data. If that user is logged out or replaced, the sequence starts
  // over.
  void BindToCurrentUser();

  // Sets the loading message, and the fraction of the current step that is done.
  void Show(std::string messageKey, float partOfStep = 0);

  // Goes on after the sequence, if need be. A failure is logged.
  void RunInBackground(Task<> work);
  Task<> WaitForBackground();

  struct RetryPolicy {
    std::string_view ErrorCode;
    double FirstPause;  // seconds
    std::string_view LogText = {};
  };
  Task<> RetryUntilSuccess(std::function<Task<>()> attempt, RetryPolicy policy);

 private:
  Task<> RunSteps();

  std::vector<Task<>> background;
  Patience patience;
  RoutingSource routingSource = RoutingSource::Initialization;
  bool isGuestWanted = false;
  std::string user;  // empty until BindToCurrentUser()
  std::string message;
  std::size_t step = 0;
  std::size_t stepCount = 1;
  float part = 0;
};

}  // namespace Gavelon
